import { getLoggerForName } from '../../core/util/logging';
import type { HomeKitCustomAccessory } from '../models/homekit-custom-accessory';

const logger = getLoggerForName('AccessoryFollower');

/**
 * Configures, follows and reads accessories in the background. It makes one call at a time, so that a tap waits for one
 * at most. What the phone knows by itself comes first for all of them: the accessories can be slow.
 */
export class AccessoryFollower {
  private toConfigure: HomeKitCustomAccessory[] = [];
  private toRead: HomeKitCustomAccessory[] = [];
  private readonly inReach = new Set<string>();
  private isWorking = false;

  /** These go ahead of those that still wait. */
  follow(accessories: readonly HomeKitCustomAccessory[]): void {
    for (const accessory of accessories) this.noteReach(accessory);
    this.toConfigure = [...new Set([...accessories, ...this.toConfigure])];
    this.toRead = [...new Set([...accessories, ...this.toRead])];
    if (!this.isWorking) void this.work();
  }

  /** One that is back in reach may have been switched meanwhile. */
  onChanged(accessory: HomeKitCustomAccessory): void {
    if (accessory.isReachable && !this.inReach.has(accessory.id)) this.follow([accessory]);
    else this.noteReach(accessory);
  }

  reset(): void {
    this.toConfigure = [];
    this.toRead = [];
    this.inReach.clear();
  }

  private noteReach({ id, isReachable }: HomeKitCustomAccessory): void {
    this.inReach[isReachable ? 'add' : 'delete'](id);
  }

  /** One accessory's failure is no concern of the others. */
  private async work(): Promise<void> {
    const report = (error: unknown) => logger.warn('could not follow an accessory: ', error);
    this.isWorking = true;
    while (this.toConfigure.length || this.toRead.length) {
      const unconfigured = this.toConfigure.shift();
      const accessory = unconfigured ?? this.toRead.shift()!;
      if (accessory.source.isOrphanReference) continue;
      if (unconfigured) {
        await accessory.loadConfiguration().catch(report);
      } else {
        await accessory.enableLiveUpdates().catch(report);
        if (accessory.isReachable) await accessory.readAllCharacteristics().catch(report);
      }
    }
    this.isWorking = false;
  }
}
