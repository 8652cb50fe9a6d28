import { inject, Injectable, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { firstValueFrom, fromEvent, NEVER, takeUntil } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import type { Invitation } from '../../cloud/models/invitation';
import type { HcsRoleMapping, Person, Role, RoleMapping } from '../../cloud/models/person';
import { PersonApi } from '../../cloud/services';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless, sleep } from '../../core/util/async';
import { codedError, statusOf } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { PivotMap, StringBasePivotMap } from '../../core/util/pivot-map';
import { retryLoop, retryLoopObservable, RetryOptions } from '../../core/util/retry';
import { isPopulatedString } from '../../core/util/values';
import { NgHardbRealTime } from '../real-time/hardb-real-time';
import { AdminRoleName, UserRoleName } from './account-roles';
import { NativeCloudAuth } from './native-cloud-auth';

const logger = getLoggerForName('AccountManagerService');

/** The app's former generation kept its sign-in under keys with this prefix. */
const legacyPrefix = '$Pelion$';

const withRoles = {
  include: [
    { relation: 'roleMappings', scope: { include: 'role' } },
    { relation: 'hcsRoleMappings', scope: { include: 'hcsRole' } },
  ],
};

/** What the pages for a residence's users hand to each other. */
export interface EditingPerson {
  email?: string;
  person?: Partial<Person>;
  invitation?: Partial<Invitation>;
  [member: string]: any;
}

/** Knows who is signed in, and signs people in and out. The access token itself is kept by the cloud client. */
@Injectable({ providedIn: 'root' })
export class AccountManagerService {
  static readonly ERR_PERSON_MODEL_LOAD_FAILURE = 'AccountManagerService_ERR_PERSON_MODEL_LOAD_FAILURE';
  static readonly ERR_DELETION_CANCELLED = 'Delete failed.';
  static readonly legacyPelionTokenIdStorageKey = `${legacyPrefix}accessTokenId`;
  static readonly legacyPelionTokenUserIdStorageKey = `${legacyPrefix}currentUserId`;
  static readonly legacyPelionTokenMigrationStorageKey = `${legacyPrefix}didMigrateLegacyUserToV3`;

  private readonly auth = inject(CloudAuth);
  private readonly nativeAuth = inject(NativeCloudAuth);
  private readonly personApi = inject(PersonApi);
  private readonly realTime = inject(NgHardbRealTime);
  private readonly storage = inject(NativeStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly loadings = inject(LoadingController);

  private readonly heldPerson = signal<Person | null>(null);
  private readonly isPersonLoaded = signal(false);
  private readonly isLoginRemembered = signal(false);
  private readonly heldEditingPerson = signal<EditingPerson | undefined>(undefined);
  private readonly userEmailEntry = this.storage.serializationContext.createEntry('appLoginUserEmail');
  private readonly rememberMeEntry = this.storage.serializationContext
    .createEntry('appLoginRememberMe')
    .createTransform();
  private readonly emailVerificationRetryOptions: RetryOptions = { max: 100, delay: 2000 };

  /** What the sign-in and sign-up pages type into. */
  readonly loginCredentials = liveRecord({ email: '', password: '' });
  readonly adminRoleMappings = new PivotMap<RoleMapping>();
  readonly adminRolesByName = new StringBasePivotMap<Role>('name');
  readonly userRoleMappings = new PivotMap<HcsRoleMapping>();
  readonly userRolesByName = new StringBasePivotMap<Role>('name');

  // Who is signed in

  get person(): Person | null {
    return this.heldPerson();
  }

  set person(person: Partial<Person> | null) {
    this.heldPerson.set(person && liveRecord({ ...person } as Person));
  }

  get hasPersonModel(): boolean {
    return this.isPersonLoaded();
  }

  get hasAccessTokenId(): boolean {
    return isPopulatedString(this.auth.getAccessTokenId());
  }

  get isLoggedIn(): boolean {
    return this.hasAccessTokenId && this.hasPersonModel;
  }

  get personId(): number | undefined {
    return this.person?.id;
  }

  get personLastName(): string | undefined {
    return this.person?.lastName;
  }

  get personEmailVerified(): boolean {
    return !!this.person?.emailVerified;
  }

  get phoneNumber(): string {
    return this.person?.phone ?? '';
  }

  set phoneNumber(phone: string) {
    if (this.person) this.person.phone = phone;
    else logger.warn('no person to give the phone number to');
  }

  get editingPerson(): EditingPerson | undefined {
    return this.heldEditingPerson();
  }

  set editingPerson(person: EditingPerson | undefined) {
    this.heldEditingPerson.set(person && liveRecord(person));
  }

  setEditingEmail(): void {
    const editing = this.editingPerson;
    if (editing) editing.email ||= editing.invitation?.email || editing.person?.email;
  }

  // Roles

  hasUserRole(name: string): boolean {
    return this.userRolesByName.has(name);
  }

  hasAdminRole(name: string): boolean {
    return this.adminRolesByName.has(name);
  }

  hasAnyUserRole(...names: string[]): boolean {
    return names.some((name) => this.hasUserRole(name));
  }

  hasAnyAdminRole(...names: string[]): boolean {
    return names.some((name) => this.hasAdminRole(name));
  }

  hasEveryUserRole(...names: string[]): boolean {
    return names.every((name) => this.hasUserRole(name));
  }

  hasEveryAdminRole(...names: string[]): boolean {
    return names.every((name) => this.hasAdminRole(name));
  }

  get canUserUploadLogsToCloud(): boolean {
    return this.hasAnyAdminRole(AdminRoleName.VANTRA_SMART_ADMIN, AdminRoleName.VANTRA_SMART_SUPPORT);
  }

  /** "INTERNAL_USER" is an admin role's name, but counts here when it is held as a user role. */
  get isInternalUser(): boolean {
    return this.hasAnyUserRole(UserRoleName.VANTRA_SMART_INTERNAL, AdminRoleName.INTERNAL_USER);
  }

  get isAlphaUser(): boolean {
    return this.hasAnyUserRole(UserRoleName.VANTRA_SMART_INTERNAL, UserRoleName.VANTRA_SMART_ALPHA);
  }

  get isBetaUser(): boolean {
    return this.isAlphaUser || this.hasUserRole(UserRoleName.VANTRA_SMART_BETA);
  }

  get isLoadCenterBetaUser(): boolean {
    return this.hasAnyUserRole(
      UserRoleName.LOAD_CENTER_INTERNAL,
      UserRoleName.LOAD_CENTER_ALPHA,
      UserRoleName.LOAD_CENTER_BETA,
    );
  }

  get doesUserHaveAccessToFirmwareSideLoading(): boolean {
    return this.hasUserRole(UserRoleName.VANTRA_SMART_SIDELOAD);
  }

  get doesUserHaveAccessToExperimentalFeatures(): boolean {
    return this.isAlphaUser || this.isInternalUser;
  }

  // What the sign-in page remembers

  get storedUserEmail(): string {
    return this.userEmailEntry.value;
  }

  get hasEmailAndPassword(): boolean {
    return !!this.loginCredentials.email && !!this.loginCredentials.password;
  }

  get rememberLogin(): boolean {
    return this.isLoginRemembered();
  }

  set rememberLogin(isRemembered: boolean) {
    this.isLoginRemembered.set(!!isRemembered);
    this.rememberMeEntry
      .save(!!isRemembered)
      .catch((error: unknown) => logger.fatal('rememberMeEntry save error: ', error));
  }

  resetLoginCredentials(): void {
    Object.assign(this.loginCredentials, { email: '', password: '' });
  }

  trimEmail(): void {
    this.loginCredentials.email = this.loginCredentials.email.trim();
  }

  async loadStorageValues(): Promise<void> {
    this.resetLoginCredentials();
    this.loginCredentials.email = await this.userEmailEntry.load();
    this.isLoginRemembered.set((await this.rememberMeEntry.load()) === true);
  }

  async saveUserEmail(email: string): Promise<void> {
    await this.userEmailEntry.save(email);
  }

  // Signing in and out

  login(): Promise<Person> {
    return this.loginWithCredentials(this.loginCredentials.email, this.loginCredentials.password);
  }

  async loginWithCredentials(email: string, password: string): Promise<Person> {
    await cloudCall(this.personApi.login({ email, password }, 'user', this.rememberLogin));
    logger.info('login accepted');
    return this.initialize();
  }

  /** Signs out here in any case; rejects when the cloud didn't hear of it. */
  async logout(): Promise<unknown> {
    this.realTime.pauseAndLock();
    this.resetLoginCredentials();
    await this.loadStorageValues().catch((error) => logger.warn('stored values are not readable: ', error));
    // A renewal of the connection may have unlocked it meanwhile: the token was still held.
    this.realTime.pauseAndLock();
    return cloudCall(this.personApi.logout());
  }

  /** Loads the person whose token is held and opens the live connection in the background. */
  async initialize(): Promise<Person> {
    const person = await this.loadAuthenticatedPersonModel();
    await this.saveUserEmail(person.email);
    this.respawnRealTimeSocket().catch((error) => logger.warn('failed to respawn real time socket! -> ', error));
    return person;
  }

  async loadAuthenticatedPersonModel(): Promise<Person> {
    const userId = this.auth.getCurrentUserId();
    if (!userId) throw new Error('Auth Token user ID is not valid!');
    if (this.hasPersonModel && this.personId !== userId) this.forgetPerson();
    const tokenId = this.auth.getAccessTokenId();
    const isStillSignedIn = () => this.auth.getAccessTokenId() === tokenId;
    let person: Person;
    try {
      person = await cloudCall(this.personApi.findById(userId, withRoles), 30000);
    } catch (error) {
      logger.error('person load failed: ', error);
      if (isStillSignedIn()) {
        this.person = null;
        this.isPersonLoaded.set(false);
      }
      throw error;
    }
    // Somebody may have signed in anew meanwhile.
    if (String(person?.id) !== String(userId) || !isStillSignedIn()) {
      logger.fatal('ERROR :: person model load failed!');
      throw codedError(AccountManagerService.ERR_PERSON_MODEL_LOAD_FAILURE);
    }
    this.person = person;
    this.populateRoleMappingsFromPersonModel(person);
    this.isPersonLoaded.set(true);
    return this.person!;
  }

  populateRoleMappingsFromPersonModel({ roleMappings = [], hcsRoleMappings = [] }: Partial<Person>): void {
    this.adminRoleMappings.resetMany(roleMappings);
    this.adminRolesByName.resetMany(roleMappings.map(({ role }) => role));
    this.userRoleMappings.resetMany(hcsRoleMappings);
    this.userRolesByName.resetMany(hcsRoleMappings.map(({ hcsRole }) => hcsRole));
  }

  /** With the next person's token held, the former one would count as signed in again. */
  private forgetPerson(): void {
    this.person = null;
    this.editingPerson = undefined;
    this.isPersonLoaded.set(false);
    this.populateRoleMappingsFromPersonModel({});
  }

  // Restoring a stored sign-in

  async recoverWithRetry(options: RetryOptions = { max: 3, delay: 1000 }): Promise<boolean> {
    try {
      await retryLoop(() => this.recoverWithAssertionCheck(), options);
      return true;
    } catch (error) {
      logger.warn('recoverWithRetry() max retries exceeded - got error: ', error);
      return false;
    }
  }

  async recoverWithAssertionCheck(): Promise<void> {
    if (!(await this.recover())) throw new Error('account_recovery_failed');
  }

  async recover(): Promise<boolean> {
    try {
      return (await this.loadStoredAuthToken()) && (await this.recoverHeldSignIn());
    } catch (error) {
      logger.error('recover() failure: ', error);
      return false;
    }
  }

  /** Only a refusal by the cloud drops the token: without a network it may still be good. */
  async recoverHeldSignIn(): Promise<boolean> {
    const tokenId = this.auth.getAccessTokenId();
    try {
      await this.initialize();
      return true;
    } catch (error) {
      logger.error('recoverHeldSignIn() failure: ', error);
      if (statusOf(error) === 401 && this.auth.getAccessTokenId() === tokenId) this.auth.clear();
      return false;
    }
  }

  /**
   * Asks for the person once more while the app runs, and signs out when the cloud refuses the token. Any other outcome
   * leaves the person and the live connection alone.
   */
  async signOutIfRevoked(): Promise<boolean> {
    const { id, userId } = this.auth.getToken();
    try {
      await cloudCall(this.personApi.findById(userId!, withRoles), 30000);
      return false;
    } catch (error) {
      if (statusOf(error) !== 401 || this.auth.getAccessTokenId() !== id) return false;
    }
    logger.warn('the sign-in was revoked');
    await this.forgetSignIn();
    return true;
  }

  /** Signs out here without telling the cloud, which has ended the sign-in already. */
  async forgetSignIn(): Promise<void> {
    this.realTime.pauseAndLock();
    this.auth.clear();
    await regardless(this.loadStorageValues());
  }

  async loadStoredAuthToken(): Promise<boolean> {
    await this.nativeAuth.loadToken();
    if (this.nativeAuth.hasToken()) return true;
    logger.info('no standard token found, searching in legacy storage...');
    return this.attemptLegacyAuthTokenStorageMigration();
  }

  /** Takes over the sign-in of the app's former generation, at most once. */
  async attemptLegacyAuthTokenStorageMigration(): Promise<boolean> {
    const {
      legacyPelionTokenMigrationStorageKey: flagKey,
      legacyPelionTokenIdStorageKey: idKey,
      legacyPelionTokenUserIdStorageKey: userIdKey,
    } = AccountManagerService;
    if (await this.storage.getItemOrDefault(flagKey, false)) return false;
    // The storage turns a text of digits into a number.
    const id = String((await this.storage.getItemOrDefault(idKey, '')) ?? '');
    const userId = String((await this.storage.getItemOrDefault(userIdKey, '')) ?? '');
    this.storage.set(flagKey, true);
    if (id) this.storage.remove(idKey);
    if (userId) this.storage.remove(userIdKey);
    if (!id || !userId) return false;
    this.auth.setToken({ id, userId: Number(userId) });
    return true;
  }

  // The live connection

  async attemptRealTimeKickStart(): Promise<boolean> {
    const { connection } = this.realTime;
    if (!this.isLoggedIn) {
      logger.warn('no person logged in, cannot start realtime');
      return false;
    }
    // An open socket that the cloud has challenged anew brings nothing.
    if (connection.isAlive()) return true;
    try {
      await this.realTime.resume();
      return connection.isConnected();
    } catch (error) {
      logger.warn('failed to kick-start realtime -> ', error);
      // It opens for nobody whose sign-in was revoked, and a page that asks for nothing else would never hear of that.
      if (this.isLoggedIn) void regardless(cloudCall(this.personApi.findById(this.personId!)));
      return false;
    }
  }

  async respawnRealTimeSocket(): Promise<void> {
    if (this.realTime.connection.isConnected()) {
      logger.warn('purging previous socket...');
      this.realTime.pause();
      await sleep(1000);
    }
    // A logout during the pause has locked the connection for good reason.
    if (this.hasAccessTokenId) await this.realTime.resumeAndUnlock();
  }

  // The account itself

  resetPassword(email: string): Promise<unknown> {
    return cloudCall(this.personApi.resetPassword({ email, registeredVia: buildEnvironment.app_id }));
  }

  async patchAttributes(attributes: Partial<Person>): Promise<Person> {
    return this.takeAttributes(await cloudCall(this.personApi.patchAttributes(this.personId!, attributes)));
  }

  /** A failure leaves the person as they are. */
  async refreshAttributes(): Promise<void> {
    const person = await cloudCall(this.personApi.findById(this.personId!));
    if (person.id === this.personId) this.takeAttributes(person);
  }

  /** Of a reply that comes without the roles. */
  private takeAttributes(updated: Person): Person {
    const { roleMappings, hcsRoleMappings } = this.person ?? {};
    this.person = { roleMappings, hcsRoleMappings, ...updated };
    return this.person!;
  }

  upsert(person: Person): Promise<Person> {
    return cloudCall(this.personApi.upsert(person), 30000);
  }

  /** Makes an account from the typed credentials and the names that the sign-up page gave the held person. */
  async createPerson(appId = 'myHarlund'): Promise<Person> {
    const { firstName, lastName } = this.person ?? {};
    const record: Partial<Person> = {
      firstName,
      lastName,
      registeredVia: appId,
      clientId: buildEnvironment.person_registration_client_id,
      ...this.loginCredentials,
    };
    logger.info('createPerson(): ', { ...record, password: '************' });
    this.person = await cloudCall(this.personApi.create(record), 6000);
    return this.person!;
  }

  deleteAccountWarning(): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('DELETE')];
    return this.dialogs.ask({ header: 'WARNING', message: 'DELETE_OWNER_ACCOUNT_WARNING', buttons });
  }

  async deletePerson(person: Person): Promise<unknown> {
    if (!(await this.deleteAccountWarning())) throw codedError(AccountManagerService.ERR_DELETION_CANCELLED);
    // Without the account the cloud refuses the token too, and with it the question.
    const isGone = (error: unknown) => {
      if (![401, 404].includes(statusOf(error)!)) throw error;
      return true;
    };
    return runWithLoadingOverlay(this.loadings, () =>
      replyOrFound<unknown>(cloudCall(this.personApi.deleteById(person.id), 30000), () =>
        cloudCall(this.personApi.findById(person.id)).then(() => false, isGone),
      ),
    );
  }

  /** Given options stay in force for later calls. The signal ends the wait quietly. */
  async waitForUserEmailVerification(max?: number, delay?: number, signal?: AbortSignal): Promise<void> {
    const options = this.emailVerificationRetryOptions;
    options.max = max ?? options.max;
    options.delay = delay ?? options.delay;
    const verify = async () => {
      const person = await this.loadAuthenticatedPersonModel();
      if (!person.emailVerified) throw person;
    };
    const stopped = signal ? fromEvent(signal, 'abort') : NEVER;
    await firstValueFrom(retryLoopObservable(verify, options).pipe(takeUntil(stopped)), { defaultValue: undefined });
  }
}
