/*
 * Puts the driver, which talks to the phone, and the database, which holds what the phone said,
 * behind one object. A call that changes a home asks the driver first and touches the tables only
 * after its answer, so a call that fails leaves them as they were. Events take another path: once
 * a listener is registered, the database applies them by itself. The getters read the database
 * alone and ask the phone nothing.
 */
import type { Observable } from 'rxjs';
import type { HomeKitPluginApiStateChangeEvent } from './hm-change-events';
import { HMDatabase } from './hm-database';
import type { HMHome } from './hm-home';
import type { HomeKitApiDriver } from './homekit-api-driver';
import type { PermissionReply } from './homekit-plugin-api';

/** The way to the phone's HomeKit data: its homes, the permission to see them, and the events that keep them current. */
export class HMHomeManager {
  /**
   * Takes a function and not the driver itself, so a driver assigned later serves the next call.
   * The event stream stays with the earlier driver until a listener is registered again.
   */
  readonly database = new HMDatabase(() => this.driver);

  constructor(public driver: HomeKitApiDriver) {}

  get currentHome(): HMHome | undefined {
    return this.database.homes.focus;
  }

  set currentHome(home: HMHome | undefined) {
    this.database.homes.focus = home;
  }

  get primaryHome(): HMHome | undefined {
    return this.database.homes.find((home) => home.isPrimary);
  }

  get homes(): HMHome[] {
    return this.database.homes.values();
  }

  get changes(): Observable<HomeKitPluginApiStateChangeEvent> {
    return this.database.changes;
  }

  getHomeById(id: string | undefined): HMHome | undefined {
    return this.database.homes.get(id);
  }

  destroy(): void {
    this.database.destroy();
  }

  resetDatabase(): void {
    this.database.reset();
  }

  hasHomeDataPermission(): Promise<PermissionReply | undefined> {
    return this.driver.hasHomeDataPermission();
  }

  requestHomeDataPermission(): Promise<PermissionReply | undefined> {
    return this.driver.requestHomeDataPermission();
  }

  /** Registering again replaces the earlier listener. */
  async registerStateChangeListener(): Promise<void> {
    this.database.stateChangeEvents.setSource(this.driver.onStateChange());
  }

  async removeStateChangeListener(): Promise<void> {
    // Detached first, so the database has let go of the stream even if the driver's call then
    // fails.
    this.database.stateChangeEvents.clearSource();
    await this.driver.removeStateChangeListener();
  }

  removeHome(home: HMHome): Promise<void> {
    return this.removeHomeById(home.id);
  }

  async removeHomeById(id: string): Promise<void> {
    await this.driver.removeHome(id);
    // Looked up after the wait, since an event may have removed the home meanwhile.
    this.getHomeById(id)?.onRemoveFromDatabase();
  }

  async addHome(name: string): Promise<HMHome> {
    return this.database.homes.upsertState((await this.driver.addHome(name)).home);
  }

  updatePrimaryHome(home: HMHome): Promise<HMHome> {
    return this.updatePrimaryHomeById(home.id);
  }

  async updatePrimaryHomeById(id: string): Promise<HMHome> {
    return this.database.homes.upsertState((await this.driver.updatePrimaryHome(id)).home);
  }

  /** The homes alone: what is in them comes with each one's `loadConfiguration`. */
  async loadHomes(): Promise<HMHome[]> {
    const reply = await this.driver.getHomes();
    // Every home counts as owned here, so one that the reply does not list is removed: with A and
    // B held and only B listed, A goes.
    const homes = this.database.normalizeRelationships(this.database.homes, reply.homes, () => true);
    this.offerDefaultHome();
    return homes;
  }

  /** Where no home is current, the primary one becomes so, else the first. */
  offerDefaultHome(): void {
    this.database.homes.setDefaultFocus(this.primaryHome ?? this.homes[0]);
  }
}
