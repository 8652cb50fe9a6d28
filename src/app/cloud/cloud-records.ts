/*
 * Describes, for the compiler alone, what goes to the cloud and what comes back, so nothing here
 * exists at run time. Both tables are keyed by model name: one gives the type of a model's
 * records, the other the signatures of its extra remote methods, built from the short reply and
 * method types above it. CloudModelApi.call takes values by position, so the parameters here have
 * to stand in the order that the model table gives. A reply that differs from its type isn't
 * noticed.
 */
import type { Observable } from 'rxjs';
import type { RecordId } from './cloud-model-api';
import { type HeaderHook } from './cloud-model-api';
import type { AppLog } from './models/app-log';
import type { AugustAction, AugustIntegration, AugustLock } from './models/august';
import type { Firmware } from './models/firmware';
import type { HcsApp } from './models/hcs-app';
import type { Invitation } from './models/invitation';
import type { BridgeNode, IotBridge } from './models/iot-bridge';
import type { IotButton } from './models/iot-button';
import type { IotMma } from './models/iot-mma';
import type { IotSwitch } from './models/iot-switch';
import type { NotificationSubscription } from './models/notification-subscription';
import type { NotificationTrigger } from './models/notification-trigger';
import type { PartnerRequest } from './models/partner-request';
import type { HcsRoleMapping, Person, RoleMapping } from './models/person';
import type { Preference } from './models/preference';
import type { ProRewardsTransaction } from './models/pro-rewards-transaction';
import type { PermissionEntry, Residence } from './models/residence';
import type { ResidentialAccount } from './models/residential-account';
import type { ResidentialAction } from './models/residential-action';
import type { ResidentialActivity } from './models/residential-activity';
import type { ResidentialBreaker } from './models/residential-breaker';
import type { EnergyPoint } from './models/residential-breaker-energy';
import type { ResidentialBreakerPanel } from './models/residential-breaker-panel';
import type { ResidentialBreakerSnapshot } from './models/residential-breaker-snapshot';
import type { ResidentialFeedItem } from './models/residential-feed-item';
import type { InstallerApplication, ResidentialOrganization } from './models/residential-organization';
import type { ResidentialOrganizationPermission } from './models/residential-organization-permission';
import type { ResidentialPermission } from './models/residential-permission';
import type { ResidentialRoom } from './models/residential-room';
import type { ResidentialScene } from './models/residential-scene';
import type { ResidentialSchedule } from './models/residential-schedule';
import type { SchlageAction, SchlageIntegration, SchlageLock } from './models/schlage';
import type { UserFeedback } from './models/user-feedback';
import type { VexaNotifier } from './models/vexa-notifier';

/** The record type of each model that the app works with. The services of all others take and give any record. */
export interface CloudModelRecords {
  /**
   * A name added here changes types and nothing else: CloudModelRegistry.get gives undefined until
   * the model table has it too.
   */
  AppLog: AppLog;
  AugustAction: AugustAction;
  AugustIntegration: AugustIntegration;
  AugustLock: AugustLock;
  HcsApp: HcsApp;
  HcsRoleMapping: HcsRoleMapping;
  InstallerApplication: InstallerApplication;
  Invitation: Invitation;
  IotBridge: IotBridge;
  IotButton: IotButton;
  IotMma: IotMma;
  IotSwitch: IotSwitch;
  NotificationSubscription: NotificationSubscription;
  NotificationTrigger: NotificationTrigger;
  PartnerRequest: PartnerRequest;
  Person: Person;
  Preference: Preference;
  ProRewardsTransaction: ProRewardsTransaction;
  Residence: Residence;
  ResidentialAccount: ResidentialAccount;
  ResidentialAction: ResidentialAction;
  ResidentialActivity: ResidentialActivity;
  ResidentialBreaker: ResidentialBreaker;
  ResidentialBreakerPanel: ResidentialBreakerPanel;
  ResidentialBreakerSnapshot: ResidentialBreakerSnapshot;
  ResidentialFeedItem: ResidentialFeedItem;
  ResidentialOrganization: ResidentialOrganization;
  ResidentialOrganizationPermission: ResidentialOrganizationPermission;
  ResidentialPermission: ResidentialPermission;
  ResidentialRoom: ResidentialRoom;
  ResidentialScene: ResidentialScene;
  ResidentialSchedule: ResidentialSchedule;
  RoleMapping: RoleMapping;
  SchlageAction: SchlageAction;
  SchlageIntegration: SchlageIntegration;
  SchlageLock: SchlageLock;
  UserFeedback: UserFeedback;
  VexaNotifier: VexaNotifier;
}

/** A refusal that the cloud wraps into a successful reply. */
interface Refusable {
  /**
   * The request itself succeeds, so the error handler of CloudModelApi isn't asked and the stream
   * doesn't fail. The caller has to look at this before using the rest.
   */
  error?: { message?: string };
}
/**
 * Both parts are optional, so a missing device has to be expected even without an error.
 */
type DeviceReply<T> = Observable<Refusable & { device?: T }>;
/**
 * The registered record itself comes under messages, as one record and no list.
 */
type RegistrationReply<T> = Observable<Refusable & { messages?: T }>;
type Energy = Observable<EnergyPoint[]>;
type Execute = (id: number) => Observable<unknown>;
/**
 * Without seconds, call puts in the fallback of the operation, if it has one.
 */
type Identify<T> = (id: RecordId, seconds?: number) => DeviceReply<T>;
/**
 * The first id is that of the residence. deviceId and regKey can both be strings, so the compiler
 * doesn't notice when they are swapped.
 */
type Register<T> = (id: number, deviceId: RecordId, regKey: string) => RegistrationReply<T>;

/** The remote methods that the app calls. The services know the others of the model table by name alone. */
export interface CloudOperations {
  Person: {
    resetPassword(options: { email: string; registeredVia?: string; viaApp?: string }): Observable<unknown>;
    /**
     * The hook may change the token header, as request runs it after authenticate. tokenId is an
     * ordinary argument and doesn't replace that header by itself.
     */
    applyPassword(password: string, confirmation: string, tokenId: string, hook?: HeaderHook): Observable<unknown>;
    verifyEmail(id: number): Observable<unknown>;
  };
  Geocoder: {
    /**
     * The address is a partial residence, so any of its fields may be missing.
     */
    reverse(lat: number, lng: number): Observable<{ normalized: Partial<Residence> }>;
    /**
     * The list may be empty, so its first place has to be checked before lat is read.
     */
    geocode(street: string): Observable<{ lat: number; lng: number }[]>;
  };
  Residence: {
    registerDevice: Register<IotSwitch>;
    registerBridge: Register<IotBridge>;
    registerHsmma: Register<IotMma>;
    registerResidentialBreakerPanel(id: number, residentialBreakerPanelId: string): Observable<ResidentialBreakerPanel>;
    addPerson(id: number, email: string): Observable<unknown>;
    removePerson(id: number, email: string): Observable<unknown>;
    /**
     * The entries are wrapped in result, unlike the bare arrays of the energy calls.
     */
    listPermissions(id: number): Observable<{ result: PermissionEntry[] }>;
    transferToOwner(id: number, email: string, name: string): Observable<unknown>;
    /**
     * A missing total is not the same as zero points, and the caller has to tell them apart.
     */
    getRewardPointsTotal(id: number): Observable<{ total?: number }>;
    /**
     * Day and week take no time zone here and month does, while year has options in that position.
     * The methods of panels and breakers want the zone for all four periods, so argument lists
     * can't be carried over from one model to the other.
     */
    energyConsumptionForDay(id: number, theDay: string): Energy;
    energyConsumptionForWeek(id: number, theWeek: string): Energy;
    energyConsumptionForMonth(id: number, theMonth: string, localTimezone: string, options?: object): Energy;
    energyConsumptionForYear(id: number, theYear: string, options?: object): Energy;
  };
  ResidentialRoom: {
    turnOn(id: number): Observable<{ result?: string }>;
    turnOff(id: number): Observable<{ result?: string }>;
  };
  ResidentialBreakerPanel: {
    /**
     * connected is given in either case, the panel perhaps not, so each needs its own check.
     */
    discover(id: string): Observable<{ connected: boolean; residentialBreakerPanel?: ResidentialBreakerPanel }>;
    discoverBreakersStart(id: string, options: { timeout: number }): Observable<unknown>;
    discoverBreakersStop(id: string): Observable<unknown>;
    removePanel(id: string): Observable<unknown>;
    /** `id` is the new panel's. */
    replaceQHB(id: string, oldId: string): Observable<ResidentialBreakerPanel>;
    energyConsumptionForDay(id: string, theDay: string, localTimezone: string): Energy;
    energyConsumptionForWeek(id: string, theWeek: string, localTimezone: string): Energy;
    energyConsumptionForMonth(id: string, theMonth: string, localTimezone: string, options?: object): Energy;
    energyConsumptionForYear(id: string, theYear: string, localTimezone: string, options?: object): Energy;
  };
  ResidentialBreaker: {
    removeBreaker(id: string): Observable<unknown>;
    /**
     * The panel's id comes before the breaker's own. Both are strings, as are day and zone, so a
     * swap compiles and asks for the wrong thing.
     */
    energyConsumptionForDay(panelId: string, id: string, day: string, timezone: string, position: number): Energy;
    energyConsumptionForWeek(panelId: string, id: string, week: string, timezone: string, position: number): Energy;
    /**
     * A labelled tuple as rest parameter is checked like separate parameters; options can be left
     * out because it stands last.
     */
    energyConsumptionForMonth(
      ...values: [panelId: string, id: string, month: string, timezone: string, position: number, options?: object]
    ): Energy;
    energyConsumptionForYear(
      ...values: [panelId: string, id: string, year: string, timezone: string, position: number, options?: object]
    ): Energy;
  };
  IotSwitch: {
    removeIotSwitch(id: number): Observable<unknown>;
    /**
     * Takes the serial, whereas the other methods of this model want the record's id.
     */
    discover(serial: string): DeviceReply<IotSwitch>;
    identify: Identify<IotSwitch>;
  };
  IotBridge: {
    removeIotBridge(id: number): Observable<unknown>;
    discover(serial: string): DeviceReply<IotBridge>;
    identify: Identify<IotBridge>;
    getNodeScanList(id: number, enrolled: boolean): Observable<{ nodeScanList: BridgeNode[] }>;
  };
  IotMma: { identify: Identify<IotMma> };
  ResidentialScene: { execute: Execute };
  ResidentialActivity: { execute: Execute };
  ResidentialOrganization: {
    /**
     * Takes the access as a third value, which addPerson of Residence doesn't have.
     */
    addPerson(id: number, email: string, access: string): Observable<unknown>;
    removePerson(id: number, email: string): Observable<unknown>;
    redeemPoints(id: number, points: number): Observable<unknown>;
    getAvailableRewardPointsTotal(id: number): Observable<{ total?: number }>;
    listPermissions(id: number): Observable<{ result: ResidentialOrganizationPermission[] }>;
  };
  HcsApp: {
    /** Null leaves a value out; one that isn't given is sent as an empty record. */
    _getFirmware(
      appId: string,
      model?: string | null,
      serial?: string | null,
      modelType?: string | null,
      data?: object | null,
    ): Observable<Firmware | Firmware[]>;
  };
}
