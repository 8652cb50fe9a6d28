import { effect, inject, untracked } from '@angular/core';
import { defer, filter, Observable, ObservableInput, Subject } from 'rxjs';
import { ChangeQueue } from '../../cloud/change-queue';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall } from '../../cloud/cloud-call';
import { AugustAction, AugustIntegration, AugustLock } from '../../cloud/models/august';
import { IotBridge } from '../../cloud/models/iot-bridge';
import { IotButton } from '../../cloud/models/iot-button';
import { IotMma } from '../../cloud/models/iot-mma';
import { IotSwitch } from '../../cloud/models/iot-switch';
import { RecordClass } from '../../cloud/models/record-class';
import { Residence } from '../../cloud/models/residence';
import { ResidentialAccount } from '../../cloud/models/residential-account';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { ResidentialActivity } from '../../cloud/models/residential-activity';
import { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { ResidentialFeedItem } from '../../cloud/models/residential-feed-item';
import { ResidentialOrganization } from '../../cloud/models/residential-organization';
import { ResidentialOrganizationPermission } from '../../cloud/models/residential-organization-permission';
import { ResidentialPermission } from '../../cloud/models/residential-permission';
import { ResidentialRoom } from '../../cloud/models/residential-room';
import { ResidentialScene } from '../../cloud/models/residential-scene';
import { ResidentialSchedule } from '../../cloud/models/residential-schedule';
import { SchlageAction, SchlageIntegration, SchlageLock } from '../../cloud/models/schlage';
import { VexaNotifier } from '../../cloud/models/vexa-notifier';
import { getLoggerForName, LevelFilter } from '../../core/util/logging';
import { AnyTable, PivotMap, PivotMapBase, StringPivotMap } from '../../core/util/pivot-map';
import { jsonStringifySafe } from '../../core/util/values';
import { HardbRealTime } from '../real-time/hardb-real-time';
import { CatchUp } from './catch-up';

export const sessionLogger = getLoggerForName('AppSessionService');

export enum AppSessionStateEventType {
  BOOTSTRAP_COMPLETED = 'BOOTSTRAP_COMPLETED',
  RESIDENCE_CHANGE = 'RESIDENCE_CHANGE',
  RESIDENCE_BASE_MODELS_LOADED = 'RESIDENCE_BASE_MODELS_LOADED',
  RESIDENCE_COMPONENTS_LOADED = 'RESIDENCE_COMPONENTS_LOADED',
}

export interface AppSessionStateEvent {
  type: AppSessionStateEventType;
  data: unknown;
}

/** What the cloud tells live about a panel: its own attributes, and under the model's name those of its breakers. */
export type PanelUpdate = Partial<ResidentialBreakerPanel> & { ResidentialBreaker?: Partial<ResidentialBreaker>[] };

export interface ReceiveOptions {
  /** Time limit; null waits as long as it takes. */
  ms?: number | null;
  /** The residence that the request is about; null for what belongs to the person. */
  home?: number | null;
  /** Nothing is stored once a later load has filled this table. */
  table?: AnyTable;
}

export interface TableLoadOptions extends Omit<ReceiveOptions, 'table'> {
  /** The first row becomes the focus when no row has it. */
  focusFirst?: boolean;
}

/**
 * The signed-in person's records, one live table a model. `receive` is the way in for a reply that may come late: it keeps
 * out what was asked for another home.
 */
export abstract class SessionTables {
  private readonly realTime = inject(HardbRealTime);
  private readonly cloudAuth = inject(CloudAuth);
  private readonly changes = inject(ChangeQueue);
  /** By the name of the model. */
  private readonly tables = new Map<string, AnyTable>();

  readonly residentialPermissions = this.newTable(ResidentialPermission);
  /** The focus owns the residences that are loaded and made. */
  readonly residentialAccounts = this.newTable(ResidentialAccount);
  readonly residentialOrganizationPermissions = this.newTable(ResidentialOrganizationPermission);
  /** The focus is the organization that an installer works for. */
  readonly residentialOrganizations = this.newTable(ResidentialOrganization);
  /** The focus is the chosen residence. */
  readonly residences = this.newTable(Residence);
  readonly residentialRooms = this.newTable(ResidentialRoom);
  readonly residentialActivities = this.newTable(ResidentialActivity);
  /** Those of the activity or scene loaded last. */
  readonly residentialActions = this.newTable(ResidentialAction);
  readonly residentialSchedules = this.newTable(ResidentialSchedule);
  readonly residentialScenes = this.newTable(ResidentialScene);
  readonly iotSwitches = this.newTable(IotSwitch);
  readonly iotButtons = this.newTable(IotButton);
  readonly iotBridges = this.newTable(IotBridge);
  readonly iotMmas = this.newTable(IotMma);
  readonly residentialBreakerPanels = this.registerTable(
    ResidentialBreakerPanel,
    new StringPivotMap<ResidentialBreakerPanel>(),
  );
  readonly residentialBreakers = this.registerTable(ResidentialBreaker, new StringPivotMap<ResidentialBreaker>());
  readonly residentialFeedItems = this.newTable(ResidentialFeedItem);
  readonly augustIntegrations = this.newTable(AugustIntegration);
  readonly augustLocks = this.newTable(AugustLock);
  readonly augustActions = this.newTable(AugustAction);
  readonly vexaNotifiers = this.newTable(VexaNotifier);
  readonly schlageIntegrations = this.newTable(SchlageIntegration);
  readonly schlageActions = this.newTable(SchlageAction);
  readonly schlageLocks = this.newTable(SchlageLock);

  private readonly stateEvents = new Subject<AppSessionStateEvent>();
  /** Nothing is replayed to those who come later. */
  readonly stateChangeEvents = this.stateEvents.asObservable();

  /** Whose records the tables hold. */
  private ownerId?: number;
  protected readonly catchUp = new CatchUp(this.realTime, () => this.checkHome());
  /** When the load was asked for that last filled each table, and for which home. */
  private readonly fillings = new Map<AnyTable, { moment: number; home: number | null }>();

  constructor() {
    const { residentialRooms, residentialActivities, residentialSchedules } = this;
    const devices = [this.iotSwitches, this.iotBridges, this.iotMmas, this.residentialBreakerPanels];
    for (const table of [residentialRooms, residentialActivities, residentialSchedules, ...devices] as AnyTable[])
      table.isListed = ({ residenceId }) => !residenceId || residenceId === this.residenceId;

    // Not every way to sign in loads the tables anew.
    effect(() => {
      if (this.personId !== null) untracked(() => this.claimTables());
    });
    const panels = this.realTime.forModel(ResidentialBreakerPanel);
    panels.updates.subscribe((update) => this.upsertLoadCenterRealTimeChanges(update as PanelUpdate));
    panels.deletions.subscribe(({ modelId }) => this.forgetPanel(`${modelId}`));
  }

  /** Who is signed in; null after a sign-out. */
  get personId(): number | null {
    return this.cloudAuth.getCurrentUserId();
  }

  get residence(): Residence | undefined {
    return this.residences.focus;
  }

  get residenceId(): number | undefined {
    return this.residences.focusKey;
  }

  onStateChanges(...types: AppSessionStateEventType[]): Observable<AppSessionStateEvent> {
    return this.stateEvents.pipe(filter(({ type }) => types.includes(type)));
  }

  /** Lets the table follow the cloud's live changes of the model. Those of panels bring their breakers along. */
  registerTable<T extends AnyTable>(model: RecordClass, table: T): T {
    this.changes.guard(model.getModelName(), table);
    if (model !== ResidentialBreakerPanel) this.realTime.forModel(model).bindMap(table);
    this.tables.set(model.getModelName(), table);
    return table;
  }

  private newTable<T extends object>(model: RecordClass<T>): PivotMap<T> {
    return this.registerTable(model, new PivotMap<T>());
  }

  /** Applies a panel's live change to the panel and to those of its breakers that it names. */
  upsertLoadCenterRealTimeChanges(update: PanelUpdate, setFocus = false): void {
    const { ResidentialBreaker: breakers, ...panel } = update;
    this.residentialBreakerPanels.upsertWithFocusOption(panel as ResidentialBreakerPanel, setFocus);
    this.residentialBreakers.upsertMany(this.sanitizeLoadCenterBreakerUpdates(breakers));
  }

  /** A panel takes its breakers along. */
  forgetPanel(panelId: string): void {
    const isOfPanel = (breaker: ResidentialBreaker) => breaker.residentialBreakerPanelId === panelId;
    this.residentialBreakers.removeMany(this.residentialBreakers.filter(isOfPanel));
    this.residentialBreakerPanels.removeWithFocusCheck(panelId);
    this.residentialBreakerPanels.setDefaultFocusToHead();
  }

  /** Copies without the panel's id: an update never moves a breaker to another panel. */
  sanitizeLoadCenterBreakerUpdates(breakers?: Partial<ResidentialBreaker>[] | null): ResidentialBreaker[] {
    return (breakers ?? []).map((breaker) => {
      const copy = { ...breaker };
      delete copy.residentialBreakerPanelId;
      return copy as ResidentialBreaker;
    });
  }

  /**
   * Replaces the rows of a table by what `fetch` gives, and resolves with the rows. A row that stays is the same
   * object as before. Of overlapping loads the one that was started last decides. A failure leaves the table as it is.
   */
  loadTableValues<T extends object>(
    model: RecordClass<T>,
    table: PivotMapBase<T, any>,
    fetch: () => ObservableInput<T[]>,
    { ms = 5000, home = null, focusFirst = false }: TableLoadOptions = {},
  ): Promise<T[]> {
    const store = (records: T[]) => {
      if (this.isOvertaken(table)) return records.map((record) => table.getEntry(record) ?? record);
      const kept = this.fillings.get(table)?.home === home ? this.rowsElsewhere(table) : [];
      this.fillings.set(table, { moment: this.changes.timeline.moment, home });
      const rows = table.replaceRows([...records, ...kept], focusFirst);
      logRows(model.getModelName(), rows);
      return rows;
    };
    return this.receive(defer(fetch), store, { ms, home });
  }

  /**
   * Waits for a reply and gives it to `store`. When the person has left the home that the request was about, it
   * resolves with the reply as it came and stores nothing.
   */
  protected receive<T>(
    request: Observable<T>,
    store: (reply: T) => T,
    { ms = 5000, home = this.residenceId ?? null, table }: ReceiveOptions = {},
  ): Promise<T> {
    const isAboutChosenHome = home !== null && home === this.residenceId;
    const hasMoved = () => isAboutChosenHome && (this.residenceId ?? home) !== home;
    return this.changes.timeline.read(
      () => cloudCall(request, ms),
      (reply) => (hasMoved() || (isAboutChosenHome && this.isOvertaken(table)) ? reply : store(reply)),
    );
  }

  /** While another home is looked at, a new load of the chosen one leaves its rows alone. */
  private rowsElsewhere(table: AnyTable) {
    return table.all().filter((row) => !table.isListed(row));
  }

  /** Whether a load that was started later than the one that is being stored has filled the table. */
  private isOvertaken(table?: AnyTable): boolean {
    return !!table && (this.fillings.get(table)?.moment ?? 0) > this.changes.timeline.moment;
  }

  /** Asks once more, in one request, for what the tables hold of the home. */
  protected abstract checkHome(): Promise<unknown>;

  /** Empties every table when it holds the records of somebody who was signed in before. */
  protected claimTables(): void {
    if (this.personId === null) return;
    if (this.ownerId !== undefined && this.ownerId !== this.personId) {
      this.changes.forgetChanges();
      this.tables.forEach((table) => table.clear());
      this.catchUp.clear();
    }
    this.ownerId = this.personId;
  }

  protected emitStateEvent(type: AppSessionStateEventType, data: unknown = null): void {
    this.stateEvents.next({ type, data });
  }
}

function logRows(modelName: string, rows: object[]): void {
  if (!sessionLogger.isLevelEnabled(LevelFilter.DEBUG)) return;
  const marker = `***** ${modelName} table load result`;
  sessionLogger.debug(`${marker} START: [`);
  rows.forEach((row) => sessionLogger.debug(`${jsonStringifySafe(row)},`));
  sessionLogger.debug(']');
  sessionLogger.debug(`${marker} END`);
}
