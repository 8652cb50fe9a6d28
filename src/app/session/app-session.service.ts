import { inject, Injectable, Injector, runInInjectionContext, signal } from '@angular/core';
import { filter, firstValueFrom, from, Subject, timeout } from 'rxjs';
import { cloudCall, replyOrFound } from '../cloud/cloud-call';
import { Residence } from '../cloud/models/residence';
import { ResidentialAccount } from '../cloud/models/residential-account';
import type { ResidentialBreakerPanel } from '../cloud/models/residential-breaker-panel';
import { ResidentialOrganization } from '../cloud/models/residential-organization';
import { ResidentialOrganizationPermission } from '../cloud/models/residential-organization-permission';
import { ResidentialPermission } from '../cloud/models/residential-permission';
import type { ResidentialRoom } from '../cloud/models/residential-room';
import { regardless } from '../core/util/async';
import { assert, isRefusal } from '../core/util/errors';
import { AnyTable } from '../core/util/pivot-map';
import { isPopulatedString } from '../core/util/values';
import {
  ResidenceOccupancyStatus,
  sanitizeResidenceOccupancyStatus,
} from '../residences/models/residence-occupancy-status';
import { ResidencePreferencesStore } from './account/residence-preferences-store';
import { HardbRealTime } from './real-time/hardb-real-time';
import { ModelId } from './real-time/real-time-message';
import { BaseModelRequests, isApproved, isId } from './tables/base-model-requests';
import { ResidenceComponentLoads } from './tables/residence-component-loads';
import { AppSessionStateEventType, sessionLogger as logger } from './tables/session-tables';

const DEFAULT_KWH_RATE = 0.05;

/** Records that the cloud can give along with their residence. */
interface HomeContent {
  relation: string;
  table: AnyTable;
  /** What comes with each of them. */
  part?: string;
  /** For parts that have a table of their own. */
  takeParts?(record: object): void;
}

/** What the signed-in person has: live tables of the cloud's records, the chosen residence, and news about both. */
@Injectable({ providedIn: 'root' })
export class AppSessionService extends ResidenceComponentLoads {
  static debug = logger.toReadOnly();

  private readonly preferences = inject(ResidencePreferencesStore);
  private readonly injector = inject(Injector);

  /** Nothing until start-up has ended, then whether it found somebody signed in. */
  private readonly bootstrap = signal<{ didLoadUserInfo: boolean } | undefined>(undefined);
  /** For whom the base models were loaded to the end. */
  private baseModelsOwner?: number | null;
  /** Who had no residence then. */
  private readonly withoutResidence = signal<number | null>(null);
  private readonly losses = new Subject<void>();
  private replacement?: Promise<void>;

  readonly onAppBootstrap = this.onStateChanges(AppSessionStateEventType.BOOTSTRAP_COMPLETED);
  readonly onResidenceChange = this.onStateChanges(AppSessionStateEventType.RESIDENCE_CHANGE);
  /** Without the choice that the start makes: a page's first load waits for that. */
  readonly onOtherResidence = this.onResidenceChange.pipe(filter(() => this.didBootstrap));
  readonly onResidenceBaseModels = this.onStateChanges(AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED);
  readonly onResidenceComponents = this.onStateChanges(AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED);
  readonly onAnyResidenceStateChange = this.onStateChanges(
    AppSessionStateEventType.RESIDENCE_CHANGE,
    AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED,
    AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED,
  );

  /** The chosen residence has gone, or one that is looked at. By now another one is chosen, or the person is without any. */
  readonly onResidenceLost = this.losses.asObservable();

  constructor() {
    super();
    inject(HardbRealTime)
      .forModel(Residence)
      .deletions.pipe(filter(({ modelId }) => modelId === this.preferredResidenceId))
      .subscribe(({ modelId }) => void regardless(this.replaceLostResidence(modelId)));
  }

  // Start-up

  get didBootstrap(): boolean {
    return !!this.bootstrap();
  }

  get didLoadUserInfoOnBootstrap(): boolean {
    return !!this.bootstrap()?.didLoadUserInfo;
  }

  emitAppBootstrap(didLoadUserInfo: boolean): void {
    if (this.didBootstrap) {
      logger.warn('WARNING: emitAppBootstrap() has already been called!!!');
      return;
    }
    const result = { didLoadUserInfo: !!didLoadUserInfo };
    this.bootstrap.set(result);
    this.emitStateEvent(AppSessionStateEventType.BOOTSTRAP_COMPLETED, result);
  }

  /** Wait for this before reading the tables. */
  async waitForBootstrap(ms = 60000): Promise<unknown> {
    return this.didBootstrap || firstValueFrom(this.onAppBootstrap.pipe(timeout(ms)));
  }

  // The chosen residence

  get preferredResidenceId(): number | undefined {
    return this.preferences.lastSelectedResidenceId;
  }

  /** Chooses a residence: focuses it, remembers it for the next start and announces it. */
  set preferredResidenceId(id: number | undefined) {
    this.choose(id, true);
  }

  /** The cloud has said so; a failed load doesn't count. */
  get isWithoutResidence(): boolean {
    return this.personId !== null && this.withoutResidence() === this.personId && this.residences.isEmpty();
  }

  get fallbackResidenceId(): number | undefined {
    return this.residences.head()?.id;
  }

  async setResidenceFocus(id: number | undefined): Promise<number | undefined> {
    this.preferredResidenceId = id;
    return this.preferredResidenceId;
  }

  /**
   * For a page by its address: whoever opens something of another residence chooses that one, unless they have chosen
   * or gone elsewhere before it is there.
   */
  async chooseResidenceOf<T extends { residenceId?: number | null } | undefined>(load: () => Promise<T>): Promise<T> {
    const { pathname } = location;
    await this.waitForBootstrap();
    const chosen = this.preferredResidenceId;
    const record = await load();
    if (location.pathname === pathname && this.preferredResidenceId === chosen)
      this.preferredResidenceId = record?.residenceId ?? undefined;
    return record;
  }

  /** Chooses the first residence when the chosen one has gone. */
  async normalizeResidenceFocus(): Promise<void> {
    this.residences.setDefaultFocusToHead();
    await this.setResidenceFocus(this.residences.focusKey);
  }

  /** Together with some of its contents. Chooses another residence when the cloud no longer gives this one. */
  async reloadChosenResidence(contents: readonly HomeContent[] = []): Promise<void> {
    const id = this.residenceId;
    if (id === undefined) return;
    const include = contents.map(({ relation, part }) => (part ? { relation, scope: { include: [part] } } : relation));
    const store = (reply: Residence) => {
      const residence: Residence & Record<string, unknown> = { ...reply };
      for (const { relation, table, takeParts } of contents) {
        const records = residence[relation] as object[] | undefined;
        records?.forEach((record) => takeParts?.(record));
        const others = table.all().filter(({ residenceId }) => residenceId !== id);
        if (records) table.resetMany([...table.upsertMany(records), ...others]);
        delete residence[relation];
      }
      return this.residences.has(id) ? this.residences.upsert(residence) : reply;
    };
    try {
      await this.receive(this.residenceApi.findById(id, { include }), store);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      await this.replaceLostResidence(id);
    }
  }

  protected checkHome(): Promise<void> {
    return this.reloadChosenResidence(this.heldContents);
  }

  /** What the tables hold of the chosen residence, by whatever page. */
  private get heldContents(): HomeContent[] {
    const contents: HomeContent[] = [
      { relation: 'iotSwitches', table: this.iotSwitches },
      {
        relation: 'residentialRooms',
        table: this.residentialRooms,
        part: 'residentialScenes',
        takeParts: (room: ResidentialRoom) => this.takeScenes([room]),
      },
      { relation: 'iotBridges', table: this.iotBridges },
      { relation: 'iotMmas', table: this.iotMmas },
      {
        relation: 'residentialBreakerPanels',
        table: this.residentialBreakerPanels,
        part: 'residentialBreakers',
        takeParts: (panel: ResidentialBreakerPanel) => this.takeBreakers(panel),
      },
      { relation: 'residentialActivities', table: this.residentialActivities, part: 'residentialActions' },
      { relation: 'residentialSchedules', table: this.residentialSchedules, part: 'residentialActions' },
    ];
    const isHeld = (table: AnyTable) => this.catchUp.has(table) || !table.isEmpty();
    return contents.filter(
      ({ table }) => isHeld(table) || (table === this.residentialRooms && isHeld(this.residentialScenes)),
    );
  }

  /** For a residence that is chosen or looked at, and was deleted or is no longer shared with this person. */
  replaceLostResidence(id: ModelId): Promise<void> {
    this.replacement ??= this.chooseInsteadOf(id).finally(() => (this.replacement = undefined));
    return this.replacement;
  }

  /** Focuses the residence chosen last, or the first one when that has gone or isn't among those that could be loaded. */
  async loadPreferredResidenceId(preference = this.preferences.load(), isWhole = true): Promise<number | undefined> {
    const { personId } = this;
    const choice = replyOrFound(cloudCall(from(preference)), () => this.preferences.load());
    const hasGone = !!(await regardless(choice.then(() => isWhole)));
    assert(this.personId === personId, 'another person has signed in');
    let id = this.preferredResidenceId;
    if (!this.residences.has(id)) this.choose((id = this.fallbackResidenceId), hasGone);
    if (id !== undefined) this.residences.setFocusByKey(id);
    return id;
  }

  get residenceStatus(): ResidenceOccupancyStatus {
    return sanitizeResidenceOccupancyStatus(this.residence?.status);
  }

  /** Changes the row only, not the cloud. */
  set residenceStatus(status: ResidenceOccupancyStatus) {
    if (this.residence) this.residence.status = sanitizeResidenceOccupancyStatus(status);
    else logger.warn('no residence is chosen, its status stays as it is');
  }

  get residenceTimeZone(): string | undefined {
    return this.residence?.timezone?.id;
  }

  get residenceHasTimeZone(): boolean {
    return isPopulatedString(this.residenceTimeZone);
  }

  get targetTimeZone(): string {
    return this.residenceTimeZone || Intl.DateTimeFormat().resolvedOptions().timeZone;
  }

  get targetKwhRate(): number {
    return this.residence?.energyCost ?? DEFAULT_KWH_RATE;
  }

  get hasMultipleLoadCenterPanels(): boolean {
    return this.residentialBreakerPanels.size() > 1;
  }

  // The person's accounts, residences and organizations

  async initialize(signIn?: Promise<unknown>): Promise<void> {
    logger.debug('initialize()');
    await this.loadResidentialBaseModels(signIn);
  }

  /** For pages that would take a person whose residences could not be loaded for one without any. */
  async ensureBaseModels(): Promise<void> {
    await this.waitForBootstrap();
    if (this.baseModelsOwner !== this.personId) await this.loadResidentialBaseModels();
  }

  /** For pages about the chosen residence. One that is known can be loaded, whatever became of the other base models. */
  async ensureResidence(): Promise<void> {
    await this.ensureBaseModels().catch((error) => {
      if (!this.residence) throw error;
    });
  }

  /**
   * Loads all that decides which residences the person sees, and chooses one. The requests leave at once; the tables
   * are filled one after the other, and only once `signIn` has succeeded.
   */
  async loadResidentialBaseModels(signIn?: Promise<unknown>): Promise<void> {
    this.claimTables();
    const { personId } = this;
    const requests = this.newRequests();
    requests.sendAll(this.residentialAccounts.focusKey);
    const preference = this.preferences.load();
    void regardless(preference);
    await signIn;
    let isWhole = false;
    try {
      await this.loadResidentialPermissions(requests);
      await this.loadResidentialAccounts(requests);
      await this.loadResidences(requests);
      await this.loadOrganizationBaseModels(requests);
      isWhole = true;
    } finally {
      // What is known can be used, whatever became of the rest.
      const isUsable = this.personId === personId && !this.residences.isEmpty();
      if (isUsable) await this.loadPreferredResidenceId(preference, isWhole);
      this.baseModelsOwner = isWhole ? personId : undefined;
    }
    this.withoutResidence.set(this.residences.isEmpty() ? personId : null);
    if (this.residences.isEmpty()) return;
    this.catchUp.add(this.residences, () =>
      // The others have a load of their own.
      this.reloadChosenResidence(this.heldContents.filter(({ table }) => !this.catchUp.has(table))),
    );
    this.emitStateEvent(AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED);
  }

  loadResidentialPermissions(requests = this.newRequests()): Promise<ResidentialPermission[]> {
    return this.loadTableValues(ResidentialPermission, this.residentialPermissions, requests.permissions);
  }

  loadResidentialAccounts(requests = this.newRequests()): Promise<ResidentialAccount[]> {
    const fetch = () => this.loadResidentialAccountsFromPermissions(requests);
    return this.loadTableValues(ResidentialAccount, this.residentialAccounts, fetch, { focusFirst: true });
  }

  async loadResidentialAccountsFromPermissions(requests = this.newRequests()): Promise<ResidentialAccount[]> {
    const load = (permission: ResidentialPermission) => this.loadResidentialAccountFromPermission(permission, requests);
    return present(await Promise.all(this.residentialPermissions.map(load)));
  }

  async loadResidentialAccountFromPermission(
    permission?: ResidentialPermission,
    requests = this.newRequests(),
  ): Promise<ResidentialAccount | undefined> {
    const id = permission?.residentialAccountId;
    return id ? requests.account(id) : undefined;
  }

  /** The account's own residences and those that others share. Organizations' jobs wait for the load of their own. */
  loadResidences(requests = this.newRequests()): Promise<Residence[]> {
    return this.loadTableValues(Residence, this.residences, async () => {
      const own = await this.fetchOwnAndSharedResidences(requests);
      return [...own, ...this.residences.filter(({ residentialOrganizationId: id }) => !!id)];
    });
  }

  async loadOrganizationBaseModels(requests = this.newRequests()): Promise<void> {
    await this.loadResidentialOrganizationPermissions(requests);
    await this.loadResidentialOrganizations(requests);
    await this.loadOrganizationResidences(requests);
  }

  loadResidentialOrganizationPermissions(requests = this.newRequests()): Promise<ResidentialOrganizationPermission[]> {
    const table = this.residentialOrganizationPermissions;
    return this.loadTableValues(ResidentialOrganizationPermission, table, requests.organizationPermissions);
  }

  async loadResidentialOrganizations(requests = this.newRequests()): Promise<ResidentialOrganization[]> {
    logger.debug('loadResidentialOrganizations(): ', this.residentialOrganizationPermissions.values());
    return this.loadResidentialOrganizationsFromPermissions(requests);
  }

  /** Keeps the organizations that the maker has accepted as installers. */
  loadResidentialOrganizationsFromPermissions(requests = this.newRequests()): Promise<ResidentialOrganization[]> {
    const load = (permission: ResidentialOrganizationPermission) =>
      this.loadResidentialOrganizationFromPermission(permission, requests);
    const fetch = async () =>
      present(await Promise.all(this.residentialOrganizationPermissions.map(load))).filter(isApproved);
    return this.loadTableValues(ResidentialOrganization, this.residentialOrganizations, fetch, { focusFirst: true });
  }

  async loadResidentialOrganizationFromPermission(
    permission?: ResidentialOrganizationPermission,
    requests = this.newRequests(),
  ): Promise<ResidentialOrganization | undefined> {
    const id = permission?.residentialOrganizationId;
    return isId(id) ? requests.organization(id) : undefined;
  }

  /** Adds the organizations' jobs to the person's residences, and takes away those that they no longer look after. */
  async loadOrganizationResidences(requests = this.newRequests()): Promise<Residence[]> {
    const chosenId = this.residenceId;
    const rows = await this.loadTableValues(Residence, this.residences, async () => {
      const lists = this.residentialOrganizations.map(({ id }) => requests.residencesOfOrganization(id));
      const jobs = (await Promise.all(lists)).flat();
      const listed = new Set(jobs.map(({ id }) => id));
      const isFormerJob = (row: Residence) => !!row.residentialOrganizationId && !listed.has(row.id);
      // The row of a job that was handed over still names its maker's account: only the cloud knows whose it is now.
      const own = this.residences.some(isFormerJob) ? await this.fetchOwnAndSharedResidences(requests) : [];
      return [...this.residences.filter((row) => !isFormerJob(row)), ...own, ...jobs];
    });
    if (chosenId !== undefined && !this.residences.has(chosenId)) await this.normalizeResidenceFocus();
    return rows;
  }

  /** What isn't kept holds for this run: the cloud may still have the residence that it remembers. */
  private choose(id: number | undefined, isKept: boolean): void {
    if (id === this.preferredResidenceId || !Number.isInteger(id) || id! <= 0) return;
    logger.debug('preferredResidenceId updated to: ', id);
    this.residences.setFocusByKey(id);
    if (isKept) this.preferences.lastSelectedResidenceId = id!;
    else this.preferences.chooseForNow(id!);
    this.emitStateEvent(AppSessionStateEventType.RESIDENCE_CHANGE, this.residences.focusKey);
  }

  private async chooseInsteadOf(id: ModelId): Promise<void> {
    const { personId } = this;
    try {
      await this.loadResidentialBaseModels();
    } finally {
      if (this.personId === personId && !this.residences.has(id)) {
        if (this.residences.isEmpty()) {
          this.clearHome();
          this.emitStateEvent(AppSessionStateEventType.RESIDENCE_CHANGE);
        }
        this.losses.next();
      }
    }
  }

  private async fetchOwnAndSharedResidences(requests: BaseModelRequests): Promise<Residence[]> {
    const accountId = this.residentialAccounts.focusKey;
    const shared = this.residentialPermissions.filter(({ residenceId }) => Number.isInteger(residenceId));
    const [own, ...others] = await Promise.all([
      accountId === undefined ? [] : requests.residencesOfAccount(accountId),
      ...shared.map(({ id }) => requests.residenceOfPermission(id)),
    ]);
    return [...own, ...present(others)];
  }

  private newRequests(): BaseModelRequests {
    return runInInjectionContext(this.injector, () => new BaseModelRequests());
  }
}

function present<T>(records: (T | null | undefined)[]): T[] {
  return records.filter((record) => !!record) as T[];
}
