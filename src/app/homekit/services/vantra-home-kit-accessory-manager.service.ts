import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { mapAsync, regardless } from '../../core/util/async';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { StringPivotMap } from '../../core/util/pivot-map';
import { retryLoopObservable } from '../../core/util/retry';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import type { HMAccessory, HMHome, HomeKitModelStateChange } from '../models/homekit-records';
import { HarlundHomeKitAccessory } from './harlund-homekit-accessory';
import { HomeKitApiDriver } from './homekit-api-driver';
import { HomeKitFlowService } from './homekit-flow.service';

const logger = getLoggerForName('VantraHomeKitAccessoryManagerService');

const homeAppUrl = 'com.apple.home://';
/** Gives a person some seconds to answer the phone's question. */
const permissionAttempts = { max: 5, delay: 2000 };

/** The phone's HomeKit homes and their accessories, kept live, and the permission to see them. */
@Injectable({ providedIn: 'root' })
export class VantraHomeKitAccessoryManagerService {
  private readonly driver = inject(HomeKitApiDriver);
  private readonly flow = inject(HomeKitFlowService);
  private readonly features = inject(HcsAppManagerService);
  private readonly storage = inject(NativeStorageService).serializationContext.createSubContext('homekit$');
  private readonly hasPermission = this.storage.createEntry('hasHomeKitDataPermission').createTransform<boolean>();
  private readonly preferredHomeId = this.storage.createEntry('preferredHomeId');
  private readonly homeTable = new StringPivotMap<HMHome>();
  private readonly currentHomeReplaced = new Subject<void>();
  private didInitialize = false;
  private isListening = false;
  private start?: Promise<boolean>;

  /** Of all the homes that were loaded. */
  readonly accessories = new StringPivotMap<HarlundHomeKitAccessory>();
  /** Another home has become the current one without the person's choice, and may not be loaded yet. */
  readonly onCurrentHomeReplaced = this.currentHomeReplaced.asObservable();

  get homes(): HMHome[] {
    return this.homeTable.values();
  }

  /** The home that the person chose last, else the phone's primary home, else the first. */
  get currentHome(): HMHome | undefined {
    const homes = this.homeTable;
    return homes.get(this.preferredHomeId.value) ?? homes.find((home) => home.isPrimary) ?? homes.head();
  }

  updateCurrentHome(home: HMHome): void {
    this.preferredHomeId.save(home.id).catch((error) => logger.error('failed to update preferred home id: ', error));
  }

  async loadCachedPermissionStatus(): Promise<boolean> {
    return (await this.hasPermission.lazyLoad()) === true;
  }

  /** Asks the phone unless the permission was given before. A refusal gives false. */
  async requireAccess(): Promise<boolean> {
    if (await this.loadCachedPermissionStatus()) return true;
    const attempts = retryLoopObservable(() => this.requestPermission(), permissionAttempts);
    const isGranted = await regardless(firstValueFrom(attempts), false);
    if (isGranted) await this.hasPermission.save(true);
    else logger.warn('failed to obtain home data permissions!');
    return isGranted;
  }

  /** Turns HomeKit mode on and loads the homes, once unless forced. After a failure the permission is asked anew. */
  async initialize(forceReload = false): Promise<boolean> {
    await this.flow.enableHomeKitFlow();
    if (this.didInitialize && !forceReload) return true;
    this.start ??= this.startUp().finally(() => (this.start = undefined));
    return (this.didInitialize = await this.start);
  }

  accessoriesOf(home: HMHome | undefined): HarlundHomeKitAccessory[] {
    return home ? this.accessories.filter(({ source }) => source.homeId === home.id) : [];
  }

  /** Ends with what the phone knows of them. The accessories themselves can be slow, and are asked afterwards. */
  async getAccessoriesForHome(home: HMHome): Promise<HarlundHomeKitAccessory[]> {
    const reply = await this.driver.getHomeConfiguration({ homeId: home.id });
    Object.assign(home, reply.home);
    const listed = (reply.accessories ?? []).map((record) => this.takeAccessory({ ...record, homeId: home.id }));
    this.accessories.removeMany(this.accessoriesOf(home).filter((accessory) => !listed.includes(accessory)));
    await this.follow(listed);
    return listed;
  }

  openHomeApp(): void {
    window.open(homeAppUrl, '_blank', 'noopener');
  }

  private async requestPermission(): Promise<boolean> {
    const answer = await this.driver.requestHomeDataPermission();
    if (!answer || answer.status === 'unauthorized') throw answer;
    return answer.hasPermission;
  }

  private async startUp(): Promise<boolean> {
    try {
      // Without the permission the phone lists no homes, which is not to say that it has none.
      if (!(await this.requireAccess())) return false;
      await this.preferredHomeId.lazyLoad();
      await this.listen();
      const { homes } = await this.driver.getHomes();
      this.accessories.clear();
      this.homeTable.resetMany(homes);
      await this.features.initialize().catch((error) => logger.warn('could not load the feature records: ', error));
      return true;
    } catch (error) {
      logger.error('could not load the homes: ', error);
      await regardless(this.hasPermission.save(false));
      return false;
    }
  }

  private async listen(): Promise<void> {
    if (this.isListening) return;
    await this.driver.addListener('stateChange', ({ changes }) => {
      const formerHome = this.currentHome;
      changes?.forEach((change) => change?.value && this.apply(change));
      if (this.currentHome !== formerHome) this.currentHomeReplaced.next();
    });
    this.isListening = true;
  }

  private apply({ modelName, action, value }: HomeKitModelStateChange): void {
    if (action === 'saved') {
      if (modelName === 'home') this.homeTable.upsertByKey(value.id, value);
      if (modelName === 'accessory') this.applyAccessory(value as HMAccessory);
      if (modelName === 'characteristic') this.ownerOf(value.id)?.characteristics.upsertByKey(value.id, value);
    } else if (action === 'deleted') {
      if (modelName === 'home') this.removeHome(value.id);
      if (modelName === 'accessory') this.accessories.delete(value.id);
      if (modelName === 'characteristic') this.ownerOf(value.id)?.characteristics.delete(value.id);
    }
  }

  /** One that is new or back in reach may have been switched meanwhile. */
  private applyAccessory(record: HMAccessory): void {
    const known = this.accessories.get(record.id);
    const homeId = record.homeId ?? known?.source.homeId;
    if (!homeId) return;
    const isDue = !known || (record.isReachable && !known.connected);
    const accessory = this.takeAccessory({ ...record, homeId });
    if (isDue) void this.follow([accessory]);
  }

  private removeHome(id: string): void {
    this.accessories.removeMany(this.accessoriesOf(this.homeTable.get(id)));
    this.homeTable.delete(id);
  }

  private ownerOf(characteristicId: string): HarlundHomeKitAccessory | undefined {
    return this.accessories.find(({ characteristics }) => characteristics.has(characteristicId));
  }

  private takeAccessory(record: HMAccessory): HarlundHomeKitAccessory {
    const known = this.accessories.get(record.id);
    if (!known) return this.accessories.insert(new HarlundHomeKitAccessory(liveRecord(record), this.driver));
    Object.assign(known.source, record);
    return known;
  }

  /** One accessory's failure is no concern of the others. Asked in turn, so that a tap waits for one call at most. */
  private async follow(accessories: HarlundHomeKitAccessory[]): Promise<void> {
    const report = (error: unknown) => logger.warn('could not follow an accessory: ', error);
    await mapAsync(accessories, (accessory) => accessory.loadConfiguration().catch(report));
    void mapAsync(accessories, async (accessory) => {
      await accessory.enableLiveUpdates().catch(report);
      if (accessory.connected) await accessory.readAllCharacteristics().catch(report);
    });
  }
}
