import { sleep } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import type { HomeKitCustomAccessory } from '../models/homekit-custom-accessory';

const logger = getLoggerForName('AccessoryFollower');
/** One accessory's failure is no concern of the others. */
const report = (error: unknown) => logger.warn('could not follow an accessory: ', error);

/** An accessory that takes longer to answer no longer holds up the next one. */
const PATIENCE_MS = 1000;

/**
 * Configures, follows and reads accessories in the background, one after another. What the phone knows by itself comes
 * first for all of them: the accessories can be slow.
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

  private async work(): Promise<void> {
    this.isWorking = true;
    while (this.toConfigure.length || this.toRead.length) {
      const unconfigured = this.toConfigure.shift();
      const accessory = unconfigured ?? this.toRead.shift()!;
      if (accessory.source.isOrphanReference) continue;
      await Promise.race([unconfigured ? this.configure(accessory) : this.read(accessory), sleep(PATIENCE_MS)]);
    }
    this.isWorking = false;
  }

  private configure(accessory: HomeKitCustomAccessory): Promise<void> {
    return accessory.loadConfiguration().catch(report);
  }

  private async read(accessory: HomeKitCustomAccessory): Promise<void> {
    await accessory.enableLiveUpdates().catch(report);
    if (accessory.isReachable) await accessory.readAllCharacteristics().catch(report);
  }
}
