import { KeepAwake } from '@capacitor-community/keep-awake';
import { getLoggerForName } from '../../util/logging';

const logger = getLoggerForName('KeepAwake');

/** Never fails: where the screen can't be kept on, work goes on without. */
export async function keepScreenAwake(isWanted: boolean): Promise<void> {
  try {
    await (isWanted ? KeepAwake.keepAwake() : KeepAwake.allowSleep());
  } catch (error) {
    logger.warn('the screen is not under control here: ', error);
  }
}
