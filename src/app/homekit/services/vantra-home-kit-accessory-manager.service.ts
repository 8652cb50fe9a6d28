import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { delayWhen, filter, firstValueFrom, Subject, timeout } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';
import { launchApp } from '../../core/platform/plugins/app-launcher';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless, sleep } from '../../core/util/async';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { jsonStringifySafe } from '../../core/util/values';
import type { FirmwareUpdateContext } from '../../firmware/models/firmware-update';
import { DeviceFirmwareMetadataService } from '../../firmware/services/device-firmware-metadata.service';
import { AppSessionService } from '../../session/app-session.service';
import { HcsAppManagerService } from '../../session/hcs-app-manager.service';
import { isAnnouncementOf } from '../models/announcement-match';
import { HarlundHomeKitAccessory } from '../models/harlund-homekit-accessory';
import type { HMAccessory } from '../models/hm-accessory';
import { changesOf, HMSerializedModelName, HomeKitPluginApiStateChangeEvent } from '../models/hm-change-events';
import type { HMHome } from '../models/hm-home';
import { HMDataPermissionStatus } from '../models/hm-states';
import { HomeKitCustomAccessoryManager } from '../models/homekit-custom-accessory-manager';
import type { PermissionReply } from '../models/homekit-plugin-api';
import { AccessoryFollower } from './accessory-follower';
import { HomeKitFlowService } from './homekit-flow.service';
import { MockableHomeKitApiDriver } from './mockable-homekit-api-driver';
import { NetworkApiDiscoveryService } from './network-api-discovery.service';

const logger = getLoggerForName('VantraHomeKitAccessoryManagerService');

const homeAppUrl = 'com.apple.home://';
/** Gives a person some seconds to answer the phone's question. */
const permissionAttempts = { max: 5, delay: 2000 };
/** The accessories work without the cloud, so a silent one holds them up no longer than this. */
const FEATURES_WAIT_MS = 3000;

/** The phone's HomeKit homes and their accessories, kept live, and the permission to see them. */
@Injectable({ providedIn: 'root' })
export class VantraHomeKitAccessoryManagerService extends HomeKitCustomAccessoryManager<HarlundHomeKitAccessory> {
  static readonly ERR_ACCESSORY_DOES_NOT_EXIST = 'ERR_ACCESSORY_DOES_NOT_EXIST';

  private readonly driver = inject(MockableHomeKitApiDriver);
  private readonly session = inject(AppSessionService);
  private readonly flow = inject(HomeKitFlowService);
  private readonly features = inject(HcsAppManagerService);
  private readonly discovery = inject(NetworkApiDiscoveryService);
  private readonly firmware = inject(DeviceFirmwareMetadataService);
  private readonly storage = inject(NativeStorageService).serializationContext.createSubContext('homekit$');
  private readonly hasPermission = this.storage.createEntry('hasHomeKitDataPermission').createTransform<boolean>();
  private readonly preferredHome = this.storage.createEntry('preferredHomeId');
  private readonly follower = new AccessoryFollower();
  private readonly currentHomeReplaced = new Subject<void>();
  private readonly isInitialized = signal(false);
  private readonly loadedHomes = new WeakSet<HMHome>();
  private start?: Promise<boolean>;
  /** The remembered home, if it was there at the phone's last event. */
  private lastPreferred?: HMHome;

  protected override onCreate = (record: HMAccessory) => new HarlundHomeKitAccessory(record);

  /**
   * Another home has become the current one without the person's choice, and may not be loaded yet. For the list of a
   * home, as long as it is shown: while nobody listens, no home makes way for another.
   */
  readonly onCurrentHomeReplaced = this.currentHomeReplaced.asObservable();

  constructor() {
    super(inject(MockableHomeKitApiDriver));
    this.homeManager.changes.subscribe((event) => this.onStateChange(event));
    inject(DestroyRef).onDestroy(() => this.destroy());
  }

  // The mode and its start

  get isMocked(): boolean {
    return this.homeManager.driver.isMocked;
  }

  get didInitialize(): boolean {
    return this.isInitialized();
  }

  get isHomeKitFlowActive(): boolean {
    return this.flow.isHomeKitFlowActive;
  }

  async enableHomeKitFlow(): Promise<boolean> {
    await this.flow.enableHomeKitFlow();
    if (!buildEnvironment.production && !AppPlatform.isNativeShell) await this.driver.useMock();
    await this.loadPreferredHomeId();
    return true;
  }

  disableHomeKitFlow(): Promise<boolean> {
    return this.flow.disableHomeKitFlow();
  }

  /** Turns HomeKit mode on and loads the homes, once unless forced. After a failure the permission is asked anew. */
  async initialize(forceReload = false): Promise<boolean> {
    await this.enableHomeKitFlow();
    if (this.didInitialize && !forceReload && !this.start) return true;
    this.start ??= this.startUp().finally(() => (this.start = undefined));
    this.isInitialized.set(await this.start);
    // The phone may have told of its homes meanwhile.
    if (this.didInitialize) this.chooseHome();
    return this.didInitialize;
  }

  /** For a page that may have been opened by its address. Rejects unless the current home's accessories are known. */
  async waitForCurrentHome(): Promise<void> {
    await this.session.waitForBootstrap();
    if (!(await this.initialize())) throw new Error('no access to the homes');
    if (!this.currentHome || !this.loadedHomes.has(this.currentHome)) await this.getAccessoriesForCurrentHome();
  }

  override reset(): void {
    this.follower.reset();
    super.reset();
  }

  openHomeApp(): Promise<void> {
    return launchApp(homeAppUrl);
  }

  // The permission

  async loadCachedPermissionStatus(): Promise<boolean> {
    return (await this.hasPermission.lazyLoad()) === true;
  }

  async markPermissionStatusActive(): Promise<void> {
    await this.hasPermission.save(true);
  }

  async markPermissionStatusDisabled(): Promise<void> {
    await this.hasPermission.save(false);
  }

  /** Asks the phone unless the permission was given before. A refusal gives false. */
  async requireAccess(): Promise<boolean> {
    if (await this.loadCachedPermissionStatus()) return true;
    const isGranted = await this.waitForUserToGrantAccessIfNecessary();
    if (isGranted) await this.markPermissionStatusActive();
    else logger.warn('failed to obtain home data permissions!');
    return isGranted;
  }

  async waitForUserToGrantAccessIfNecessary(): Promise<boolean> {
    const attempts = retryLoop(() => this.assertHasDiagnosableHomeDataPermission(), permissionAttempts);
    const isGranted = (await regardless(attempts))?.hasPermission === true;
    if (isGranted) await this.homeManager.registerStateChangeListener();
    return isGranted;
  }

  /** Rejects while the phone's question is open. */
  async assertHasDiagnosableHomeDataPermission(): Promise<PermissionReply> {
    const answer = await this.homeManager.requestHomeDataPermission();
    if (!answer || answer.status === HMDataPermissionStatus.unauthorized) throw answer;
    return answer;
  }

  // Homes

  get preferredHomeId(): string | undefined {
    return this.preferredHome.value;
  }

  set preferredHomeId(id: string) {
    this.preferredHome.save(id).catch((error) => logger.error('failed to update preferred home id: ', error));
  }

  loadPreferredHomeId(): Promise<string | undefined> {
    return this.preferredHome.lazyLoad();
  }

  override async loadHomes(): Promise<HMHome[]> {
    const homes = await super.loadHomes();
    this.chooseHome();
    return homes;
  }

  /** Unlike setting `currentHome`, this remembers the choice. */
  updateCurrentHome(home: HMHome | undefined): void {
    if (!home) return;
    this.preferredHomeId = home.id;
    this.currentHome = home;
  }

  // Accessories

  /** Of the current home alone: a device is added to the home on screen. */
  get iotBridges(): HarlundHomeKitAccessory[] {
    return this.accessoriesOf(this.currentHome).filter((accessory) => accessory.isIotBridgeModelType);
  }

  get hasEnrolledIotBridge(): boolean {
    return this.iotBridges.length > 0;
  }

  /** Those known now, without asking the phone. */
  accessoriesOf(home: HMHome | undefined): HarlundHomeKitAccessory[] {
    return home ? this.accessories.filter(({ source }) => source.homeId === home.id) : [];
  }

  /** Ends with the list. The accessories' values follow in the background. */
  override async getAccessoriesForHome(home: HMHome | undefined): Promise<HarlundHomeKitAccessory[]> {
    const accessories = await super.getAccessoriesForHome(home);
    this.loadedHomes.add(home!);
    this.follower.follow(accessories);
    return accessories;
  }

  async getHarlundAccessoriesForHome(home: HMHome | undefined): Promise<HarlundHomeKitAccessory[]> {
    return (await this.getAccessoriesForHome(home)).filter((accessory) => accessory.isHarlundAccessory);
  }

  getAllHarlundAccessoriesInCurrentHome(): Promise<HarlundHomeKitAccessory[]> {
    return this.getHarlundAccessoriesForHome(this.currentHome);
  }

  async getReachableHarlundDevicesInCurrentHome(): Promise<HarlundHomeKitAccessory[]> {
    return (await this.getAllHarlundAccessoriesInCurrentHome()).filter((accessory) => accessory.isReachable);
  }

  /** Where the cloud has no firmware for the first generation, that has no update. */
  async getUpdatableHarlundDevicesInCurrentHome(): Promise<FirmwareUpdateContext[]> {
    const accessories = (await this.getReachableHarlundDevicesInCurrentHome()).filter(({ isUpdatable }) => isUpdatable);
    const firmware = await this.firmware.getFirmwareMetadataForHomeKit();
    return accessories.map((accessory) => accessory.toUpdateContext(firmware?.version ?? ''));
  }

  /** Waits for the accessory to announce itself, after which its `localIP` is known. The limit is one for all of it. */
  async loadLocalNetworkInfoForAccessoryById(id: string, timeoutMs = 30_000): Promise<HarlundHomeKitAccessory> {
    const accessory = this.require(id, VantraHomeKitAccessoryManagerService.ERR_ACCESSORY_DOES_NOT_EXIST);
    // By these it is told from others. Where it keeps them to itself, the name that the phone knows has to do.
    const identity = Promise.race([this.readIdentity(accessory), sleep(timeoutMs / 2)]);
    const others = this.accessories.filter((other) => other.id !== id);
    const sightings = this.discovery.scanForHomeKitAccessoryServices().pipe(
      filter(({ action, service }) => action !== 'removed' && !!service?.ipv4Addresses?.length),
      delayWhen(() => identity),
      filter(({ service }) => isAnnouncementOf(service.name, accessory, others)),
      timeout(timeoutMs),
    );
    accessory.networkServiceInfo = (await firstValueFrom(sightings)).service;
    return accessory;
  }

  /** A bridged one is removed by its bridge: false when that reports a failure. */
  async removeAccessoryById(id: string, timeoutMs = 30_000): Promise<boolean> {
    const accessory = this.require(id, 'invalid_accessory_id');
    if (accessory.isBridged) {
      const bridge = this.getParentBridgeAccessoryOf(accessory);
      if (!bridge) {
        logger.warn('no bridge for accessory: ', id);
        throw new Error('parent_accessory_not_found');
      }
      if (!(await bridge.removePeripheralAccessory(accessory, timeoutMs))) return false;
    } else {
      await accessory.removeFromHome();
    }
    this.accessories.delete(id);
    return true;
  }

  /** One that was renamed in its home announces its own name still. */
  private async readIdentity(accessory: HarlundHomeKitAccessory): Promise<void> {
    if (accessory.customName === undefined) await regardless(accessory.nameProperty.read());
    if (accessory.isHarlundAccessory) await regardless(accessory.requireSerial());
  }

  private require(id: string, failure: string): HarlundHomeKitAccessory {
    const accessory = this.accessories.get(id);
    if (accessory) return accessory;
    logger.warn('no such accessory for id: ', id);
    throw codedError(failure);
  }

  private async startUp(): Promise<boolean> {
    try {
      // Without the permission the phone lists no homes, which is not to say that it has none.
      if (!(await this.requireAccess())) return false;
      this.reset();
      await this.homeManager.registerStateChangeListener();
      const homes = await this.loadHomes();
      if (!homes.length) await this.assertPermissionStillHolds();
      await Promise.race([
        this.features.initialize().catch((error) => logger.warn('could not load the feature records: ', error)),
        sleep(FEATURES_WAIT_MS),
      ]);
      return true;
    } catch (error) {
      logger.error('could not load the homes: ', error);
      await regardless(this.markPermissionStatusDisabled());
      return false;
    }
  }

  /** It can be withdrawn in the phone's settings. */
  private async assertPermissionStillHolds(): Promise<void> {
    const answer = await this.homeManager.hasHomeDataPermission();
    if (answer?.hasPermission === false) throw answer;
  }

  /** The remembered home, else the one that is current, else the primary one. */
  private chooseHome(): void {
    this.currentHome = this.homeManager.getHomeById(this.preferredHomeId) ?? this.currentHome;
    this.homeManager.offerDefaultHome();
  }

  /** The database has applied the event already. */
  private onStateChange(event: HomeKitPluginApiStateChangeEvent): void {
    logger.info('HomeKit state change: ', jsonStringifySafe(event, null, 2));
    for (const change of changesOf(event)) {
      if (change?.modelName !== HMSerializedModelName.accessory) continue;
      const record = this.homeManager.database.accessories.getEntry(change.value);
      if (!record?.homeId) continue;
      const isKnown = this.accessories.get(record.id)?.source === record;
      const accessory = this.findOrCreate(record);
      if (isKnown) this.follower.onChanged(accessory);
      else this.follower.follow([accessory]);
    }
    this.purgeOrphanAccessoryReferences();
    const preferred = this.homeManager.getHomeById(this.preferredHomeId);
    const hasPreferredCome = preferred !== this.lastPreferred;
    this.lastPreferred = preferred;
    if (!this.didInitialize || this.start) return;
    const former = this.currentHome?.id;
    // Homes may come one by one, and the remembered one last. Whoever has left the list by then, perhaps to add an
    // accessory, stays in the home that it showed.
    if (!former || (hasPreferredCome && this.currentHomeReplaced.observed)) this.chooseHome();
    if (this.currentHome && this.currentHome.id !== former) this.currentHomeReplaced.next();
  }
}
