import { inject, Injectable, signal } from '@angular/core';
import { defer, firstValueFrom, timeout } from 'rxjs';
import { cloudCall } from '../cloud/cloud-call';
import { Residence } from '../cloud/models/residence';
import { ResidentialAccount } from '../cloud/models/residential-account';
import { ResidentialOrganization } from '../cloud/models/residential-organization';
import { ResidentialOrganizationPermission } from '../cloud/models/residential-organization-permission';
import { ResidentialPermission } from '../cloud/models/residential-permission';
import {
  PersonApi,
  ResidentialAccountApi,
  ResidentialOrganizationApi,
  ResidentialPermissionApi,
} from '../cloud/services';
import { isPopulatedString } from '../core/util/values';
import {
  ResidenceOccupancyStatus,
  sanitizeResidenceOccupancyStatus,
} from '../residences/models/residence-occupancy-status';
import { ResidenceComponentLoads } from './tables/residence-component-loads';
import { ResidencePreferencesStore } from './account/residence-preferences-store';
import { AppSessionStateEventType, sessionLogger as logger } from './tables/session-tables';

const DEFAULT_KWH_RATE = 0.05;

/** What the signed-in person has: live tables of the cloud's records, the chosen residence, and news about both. */
@Injectable({ providedIn: 'root' })
export class AppSessionService extends ResidenceComponentLoads {
  static debug = logger.toReadOnly();

  private readonly preferences = inject(ResidencePreferencesStore);
  private readonly personApi = inject(PersonApi);
  private readonly accountApi = inject(ResidentialAccountApi);
  private readonly permissionApi = inject(ResidentialPermissionApi);
  private readonly organizationApi = inject(ResidentialOrganizationApi);

  /** Nothing until start-up has ended, then whether it found somebody signed in. */
  private readonly bootstrap = signal<{ didLoadUserInfo: boolean } | undefined>(undefined);

  readonly onAppBootstrap = this.onStateChanges(AppSessionStateEventType.BOOTSTRAP_COMPLETED);
  readonly onResidenceChange = this.onStateChanges(AppSessionStateEventType.RESIDENCE_CHANGE);
  readonly onResidenceBaseModels = this.onStateChanges(AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED);
  readonly onResidenceComponents = this.onStateChanges(AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED);
  readonly onAnyResidenceStateChange = this.onStateChanges(
    AppSessionStateEventType.RESIDENCE_CHANGE,
    AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED,
    AppSessionStateEventType.RESIDENCE_COMPONENTS_LOADED,
  );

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
    if (id === this.preferredResidenceId || !Number.isInteger(id) || id! <= 0) return;
    logger.debug('preferredResidenceId updated to: ', id);
    this.residences.setFocusByKey(id);
    this.preferences.lastSelectedResidenceId = id!;
    this.emitStateEvent(AppSessionStateEventType.RESIDENCE_CHANGE, this.residences.focusKey);
  }

  get fallbackResidenceId(): number | undefined {
    return this.residences.head()?.id;
  }

  async setResidenceFocus(id: number | undefined): Promise<number | undefined> {
    this.preferredResidenceId = id;
    return this.preferredResidenceId;
  }

  /** Chooses the first residence when the chosen one has gone. */
  async normalizeResidenceFocus(): Promise<void> {
    this.residences.setDefaultFocusToHead();
    await this.setResidenceFocus(this.residences.focusKey);
  }

  /** Focuses the residence chosen last, or the first one when that has gone. */
  loadPreferredResidenceId(): Promise<number | undefined> {
    const focus = () => {
      let id = this.preferredResidenceId;
      if (!this.residences.has(id)) this.preferredResidenceId = id = this.fallbackResidenceId;
      if (id !== undefined) this.residences.setFocusByKey(id);
      return id;
    };
    return this.receive(
      defer(() => this.preferences.load()),
      focus,
      { home: null },
    );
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

  async initialize(): Promise<void> {
    logger.debug('initialize()');
    await this.loadResidentialBaseModels();
  }

  /** Loads all that decides which residences the person sees, and chooses one. */
  async loadResidentialBaseModels(): Promise<void> {
    this.claimTables();
    await this.loadResidentialPermissions();
    await this.loadResidentialAccounts();
    await this.loadResidences();
    await this.loadOrganizationBaseModels();
    if (this.residences.isEmpty()) return;
    await this.loadPreferredResidenceId();
    this.catchUp.add(this.residences, () => this.reloadChosenResidence());
    this.emitStateEvent(AppSessionStateEventType.RESIDENCE_BASE_MODELS_LOADED);
  }

  loadResidentialPermissions(): Promise<ResidentialPermission[]> {
    return this.loadTableValues(ResidentialPermission, this.residentialPermissions, () =>
      this.personApi.getResidentialPermissions(this.personId!),
    );
  }

  loadResidentialAccounts(): Promise<ResidentialAccount[]> {
    return this.loadTableValues(
      ResidentialAccount,
      this.residentialAccounts,
      () => this.loadResidentialAccountsFromPermissions(),
      { focusFirst: true },
    );
  }

  async loadResidentialAccountsFromPermissions(): Promise<ResidentialAccount[]> {
    return present(
      await Promise.all(
        this.residentialPermissions.map((permission) => this.loadResidentialAccountFromPermission(permission)),
      ),
    );
  }

  async loadResidentialAccountFromPermission(
    permission?: ResidentialPermission,
  ): Promise<ResidentialAccount | undefined> {
    const id = permission?.residentialAccountId;
    return id ? cloudCall(this.accountApi.findById(id)) : undefined;
  }

  /** The account's own residences and those that others share. */
  loadResidences(): Promise<Residence[]> {
    return this.loadTableValues(Residence, this.residences, async () => {
      const accountId = this.residentialAccounts.focusKey;
      const shared = this.residentialPermissions.filter(({ residenceId }) => Number.isInteger(residenceId));
      const [own, ...others] = await Promise.all([
        accountId === undefined ? [] : cloudCall(this.accountApi.getResidences(accountId), 10000),
        ...shared.map(({ id }) => cloudCall(this.permissionApi.getResidence(id, true), 10000)),
      ]);
      return [...own, ...present(others)];
    });
  }

  async loadOrganizationBaseModels(): Promise<void> {
    await this.loadResidentialOrganizationPermissions();
    await this.loadResidentialOrganizations();
    await this.loadOrganizationResidences();
  }

  loadResidentialOrganizationPermissions(): Promise<ResidentialOrganizationPermission[]> {
    return this.loadTableValues(ResidentialOrganizationPermission, this.residentialOrganizationPermissions, () =>
      this.personApi.getResidentialOrganizationPermissions(this.personId!, {
        where: { status: 'active' },
      }),
    );
  }

  async loadResidentialOrganizations(): Promise<ResidentialOrganization[]> {
    logger.debug('loadResidentialOrganizations(): ', this.residentialOrganizationPermissions.values());
    return this.loadResidentialOrganizationsFromPermissions();
  }

  /** Keeps the organizations that the maker has accepted as installers. */
  loadResidentialOrganizationsFromPermissions(): Promise<ResidentialOrganization[]> {
    return this.loadTableValues(
      ResidentialOrganization,
      this.residentialOrganizations,
      async () => {
        const organizations = await Promise.all(
          this.residentialOrganizationPermissions.map((permission) =>
            this.loadResidentialOrganizationFromPermission(permission),
          ),
        );
        return present(organizations).filter(({ installerApplications }) =>
          installerApplications?.some(({ status }) => status === 'approved'),
        );
      },
      { focusFirst: true },
    );
  }

  async loadResidentialOrganizationFromPermission(
    permission?: ResidentialOrganizationPermission,
  ): Promise<ResidentialOrganization | undefined> {
    const id = permission?.residentialOrganizationId;
    if (!Number.isInteger(id) || id! <= 0) return undefined;
    return cloudCall(this.organizationApi.findById(id!, { include: ['residences', 'installerApplications'] }));
  }

  /** Adds the residences that the organizations look after to the person's own. */
  loadOrganizationResidences(): Promise<Residence[]> {
    return this.loadTableValues(Residence, this.residences, async () => {
      const residences = await Promise.all(
        this.residentialOrganizations.map(({ id }) => cloudCall(this.organizationApi.getResidences(id), 10000)),
      );
      return [...this.residences, ...residences.flat()];
    });
  }

  private async reloadChosenResidence(): Promise<void> {
    const id = this.residenceId;
    if (id === undefined) return;
    await this.receive(this.residenceApi.findById(id), (residence) =>
      this.residences.has(id) ? this.residences.upsert(residence) : residence,
    );
  }
}

function present<T>(records: (T | null | undefined)[]): T[] {
  return records.filter((record) => !!record) as T[];
}
