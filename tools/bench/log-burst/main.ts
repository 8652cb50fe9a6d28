import '../../../src/main';
import { getLoggerForName } from '../../../src/app/core/util/logging';

/** The whole app, and a way to make it log much in one go. */
function logBurst(lines: number): void {
  const logger = getLoggerForName('Burst');
  for (let id = 1; id <= lines; id++) logger.info(`line ${id};`, { id, power: 'ON', name: 'Light' });
}

Object.assign(globalThis, { logBurst });
