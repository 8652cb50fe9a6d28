/*
 * Turns the accessory records of a home into device objects and keeps those across reloads.
 * Loading a home first brings the database up to date, then finds or makes a device for each
 * record, and last drops the devices whose records have become orphans. The homes, the current
 * home and the driver are the business of the home manager that it owns.
 */
import { StringPivotMap } from '../../core/util/pivot-map';
import type { HMAccessory } from './hm-accessory';
import type { HMHome } from './hm-home';
import { HMHomeManager } from './hm-home-manager';
import type { HomeKitApiDriver } from './homekit-api-driver';
import { HomeKitCustomAccessory } from './homekit-custom-accessory';

/** Keeps one device object for each accessory of the homes that it has loaded. */
export class HomeKitCustomAccessoryManager<Accessory extends HomeKitCustomAccessory = HomeKitCustomAccessory> {
  readonly accessories = new StringPivotMap<Accessory>();
  readonly homeManager: HMHomeManager;

  /** A subclass with a class of accessories of its own replaces it. */
  protected onCreate = (record: HMAccessory) => new HomeKitCustomAccessory(record) as Accessory;

  /**
   * The device factory is a field, which a subclass sets only after this constructor has ended, so
   * no device should be made in here.
   */
  constructor(driver: HomeKitApiDriver) {
    this.homeManager = new HMHomeManager(driver);
  }

  get currentHome(): HMHome | undefined {
    return this.homeManager.currentHome;
  }

  set currentHome(home: HMHome | undefined) {
    this.homeManager.currentHome = home;
  }

  get homes(): HMHome[] {
    return this.homeManager.homes;
  }

  getParentBridgeAccessoryOf(accessory: HomeKitCustomAccessory): Accessory | undefined {
    // Goes from device to record, finds the bridge among the records, and comes back to the device
    // held for it, if there is one.
    return this.accessories.getEntry(accessory.source.findParentBridgeAccessory());
  }

  reset(): void {
    this.accessories.clear();
    this.homeManager.resetDatabase();
  }

  destroy(): void {
    this.accessories.destroy();
    this.homeManager.destroy();
  }

  loadHomes(): Promise<HMHome[]> {
    return this.homeManager.loadHomes();
  }

  getAccessoriesForCurrentHome(): Promise<Accessory[]> {
    return this.getAccessoriesForHome(this.currentHome);
  }

  async getAccessoriesForHome(home: HMHome | undefined): Promise<Accessory[]> {
    if (!home) throw new Error('no home to load');
    // Has to be awaited first, because `accessories` only filters what the tables already hold.
    await home.loadConfiguration();
    const accessories = home.accessories.map((record) => this.findOrCreate(record));
    // Comes after the devices have received their new records. Purged earlier, a device would be
    // judged by its old record and could lose its identity.
    this.purgeOrphanAccessoryReferences();
    return accessories;
  }

  getOrphanAccessoryReferences(): Accessory[] {
    return this.accessories.filter(({ source }) => source.isOrphanReference);
  }

  purgeOrphanAccessoryReferences(): Accessory[] {
    const orphans = this.getOrphanAccessoryReferences();
    // Takes a list gathered beforehand, which is also returned, so a caller learns which devices
    // went.
    this.accessories.removeMany(orphans);
    return orphans;
  }

  /** A device object keeps its identity across reloads, and always stands on the record given last. */
  findOrCreate(record: HMAccessory): Accessory;
  findOrCreate(record: HMAccessory | undefined): Accessory | undefined;
  findOrCreate(record: HMAccessory | undefined): Accessory | undefined {
    if (!record) return undefined;
    const held = this.accessories.get(record.id);
    // For id 'a1' the first load inserts a new device; a second load returns that same device with
    // its source replaced.
    if (!held) return this.accessories.insert(this.onCreate(record));
    held.source = record;
    return held;
  }
}
