/*
 * Models the parts of an accessory as records that refer to each other by id. Links are looked up
 * in the shared database at each access, so one is undefined while its target is absent. Parents
 * list their children's ids and children name their parent; `normalizeLocalForeignIds` rebuilds
 * the first from the second. Actions on a characteristic go through the driver, and the record in
 * its reply is stored before the promise resolves.
 */
import type { HMAccessory } from './hm-accessory';
import { HMSerializedModelName as Name } from './hm-change-events';
import type { HMHome } from './hm-home';
import { createHMAccessoryProfileState, createHMCharacteristicState, createHMServiceState } from './hm-states';
import { entityOfKind, idsOf } from './homekit-entity';
import type { CharacteristicPath, CharacteristicReply } from './homekit-plugin-api';

export class HMAccessoryProfile extends entityOfKind(Name.accessoryProfile, createHMAccessoryProfileState) {
  get accessory(): HMAccessory | undefined {
    return this.database.accessories.get(this.accessoryId);
  }
}

export class HMService extends entityOfKind(Name.service, createHMServiceState) {
  get accessory(): HMAccessory | undefined {
    return this.database.accessories.get(this.accessoryId);
  }

  /**
   * Goes by the stored id list, which can differ from what the characteristics themselves say;
   * `characteristicsByOwnId` asks them instead.
   */
  get characteristics(): HMCharacteristic[] {
    return this.database.characteristics.listed(this.characteristicIds);
  }

  get characteristicsByOwnId(): HMCharacteristic[] {
    return this.database.characteristics.filter(({ serviceId }) => serviceId === this.id);
  }

  get linkedServices(): HMService[] {
    return this.database.services.listed(this.linkedServiceIds);
  }

  /** Makes its list of ids agree with the characteristics that name it. */
  normalizeLocalForeignIds(): void {
    this.updateState({ characteristicIds: idsOf(this.characteristicsByOwnId) });
  }

  override onRemoveFromDatabase(): void {
    // Also goes by the id list, so the list has to be current for the removal to reach each
    // characteristic.
    this.removeChildEntities(this.characteristics);
    super.onRemoveFromDatabase();
  }
}

/** One value of an accessory. It finds its accessory and its home through its service alone. */
export class HMCharacteristic extends entityOfKind(Name.characteristic, createHMCharacteristicState) {
  get service(): HMService | undefined {
    return this.database.services.get(this.serviceId);
  }

  /**
   * Any link on the way may be absent; the result is then undefined, and `home`, `accessoryId` and
   * `homeId` follow suit.
   */
  get accessory(): HMAccessory | undefined {
    return this.service?.accessory;
  }

  get home(): HMHome | undefined {
    return this.accessory?.home;
  }

  get accessoryId(): string | undefined {
    return this.accessory?.id;
  }

  get homeId(): string | undefined {
    return this.home?.id;
  }

  read(): Promise<HMCharacteristic> {
    return this.performAction((path) => this.driver.readCharacteristic(...path));
  }

  write(value: unknown): Promise<HMCharacteristic> {
    return this.performAction((path) => this.driver.writeCharacteristic(...path, value));
  }

  setNotificationsEnabled(enabled: boolean): Promise<HMCharacteristic> {
    return this.performAction((path) => this.driver.setCharacteristicNotificationsEnabled(...path, enabled));
  }

  /** Where a link is missing the ids are absent, and the driver's answer decides. */
  private async performAction(
    action: (path: CharacteristicPath) => Promise<CharacteristicReply>,
  ): Promise<HMCharacteristic> {
    // Home, accessory, service, characteristic: the driver methods take the ids in this order as
    // their leading arguments.
    const path = [this.accessory?.homeId, this.accessoryId, this.serviceId, this.id] as CharacteristicPath;
    // The caller gets the database's entity and not the raw reply. When the action rejects,
    // nothing is stored.
    return this.database.characteristics.upsertState((await action(path)).characteristic);
  }
}
