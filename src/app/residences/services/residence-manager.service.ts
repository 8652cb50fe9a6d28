import { effect, inject, Injectable, signal } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import type { Invitation } from '../../cloud/models/invitation';
import { Residence } from '../../cloud/models/residence';
import type { ResidentialPermission } from '../../cloud/models/residential-permission';
import { PersonApi, ResidenceApi, ResidentialAccountApi } from '../../cloud/services';
import {
  cancelButton,
  confirmButton,
  DialogService,
  DialogText,
  plainButton,
} from '../../core/overlays/dialog.service';
import { RepeatableCreation } from '../../core/records/repeatable-creation';
import { errorText } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { lookUp } from '../../core/util/timed-request';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { isNameTaken, NameVerificationResult, NameVerificationResultType } from '../models/name-verification';
import { ResidenceOccupancyStatus, toggleResidenceOccupancyStatus } from '../models/residence-occupancy-status';
import { collectResidenceUsers, emailOf, ResidencePermissions, ResidenceUser } from '../models/residence-users';

const logger = getLoggerForName('ResidenceManagerService');

const addressFields = ['postcode', 'street', 'locality', 'region', 'country'] as const;

/** Makes, changes, leaves and deletes residences. Home and Away show at once, all else once the cloud has agreed. */
@Injectable({ providedIn: 'root' })
export class ResidenceManagerService {
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly accountApi = inject(ResidentialAccountApi);
  private readonly personApi = inject(PersonApi);
  private readonly dialogs = inject(DialogService);
  private readonly translate = injectTranslate();
  private readonly wizardEnd = inject(WizardEndService);

  private readonly editing = signal(liveRecord<Partial<Residence>>({}));
  private creation = new RepeatableCreation<Residence>(this.session.residences);
  private readonly isCreationUnderWay = signal(false);
  private readonly confirmedAddress = signal('');
  private readonly users = signal<ResidenceUser[]>([]);
  /** The people of some residence could not be loaded. */
  readonly areUsersMissing = signal(false);
  private usersLoad = 0;

  constructor() {
    effect(() => {
      if (!this.account.hasAccessTokenId) this.forgetPerson();
    });
  }

  // The residence in focus

  get targetResidence(): Residence | undefined {
    return this.session.residence;
  }

  set targetResidence(residence: Residence | undefined) {
    this.session.residences.focus = residence;
  }

  get targetResidenceId(): number | undefined {
    return this.session.residenceId;
  }

  // The residence that a wizard is putting together

  get editingResidence(): Partial<Residence> {
    return this.editing();
  }

  /** The address as one line, the way the person confirmed it. */
  get fullAddress(): string {
    return this.confirmedAddress();
  }

  set fullAddress(address: string) {
    this.confirmedAddress.set(address);
  }

  clearEditingResidence(): void {
    this.editing.set(liveRecord({}));
    this.confirmedAddress.set('');
    this.creation = new RepeatableCreation(this.session.residences);
  }

  /** Of a residence that was left unfinished only the name stays, for the first step shows it. */
  startEditingResidence(): void {
    const { name } = this.editingResidence;
    this.clearEditingResidence();
    this.editingResidence.name = name;
  }

  populateEditingResidence(address: Partial<Residence>): void {
    for (const field of addressFields) this.editingResidence[field] = address[field] ?? this.editingResidence[field];
  }

  /** "Smith's Residence 1" in the person's language, or the first number that is free. */
  generateDefaultResidenceName(): string {
    const name = this.account.personLastName;
    const base = this.translate(name ? 'RESIDENCE_OF' : 'COMMON.RESIDENCE', { name });
    const names = new Set(this.session.residences.map(({ name }) => name));
    let number = 1;
    while (number < 999 && names.has(`${base} ${number}`)) number++;
    return `${base} ${number}`;
  }

  verifyResidenceName(name: string): NameVerificationResult {
    if (!name?.trim()) return { type: NameVerificationResultType.ERR_BLANK_NAME };
    if (isNameTaken(name, this.session.residences.values())) {
      return { type: NameVerificationResultType.ERR_DUPLICATE_NAME };
    }
    return { type: NameVerificationResultType.SUCCESS, success: true };
  }

  get isCreatingResidence(): boolean {
    return this.isCreationUnderWay();
  }

  /** Makes the wizard's residence unless that is under way. Whether it did; the person has been told of a failure. */
  async createEditingResidence(): Promise<boolean> {
    if (this.isCreatingResidence) return false;
    this.isCreationUnderWay.set(true);
    try {
      await this.generateResidenceFromCachedSetup();
      this.wizardEnd.end();
      return true;
    } catch (error) {
      logger.warn('caught error attempting to create residence: ', error);
      await this.showResidenceCreationErrorDialog(error);
      return false;
    } finally {
      this.isCreationUnderWay.set(false);
    }
  }

  /** Makes the residence that the wizard put together, and chooses it. After a failure call it again: it makes one. */
  async generateResidenceFromCachedSetup(): Promise<Residence> {
    const residentialAccountId = this.accountId;
    const { geopoint: _, ...attributes } = this.editingResidence;
    const organizationId = this.session.residentialOrganizations.focusKey;
    const residence = {
      ...attributes,
      residentialAccountId,
      normalize: true,
      ...(organizationId !== undefined && { residentialOrganizationId: organizationId }),
    };
    const created = await this.creation.save(attributes.name ?? null, {
      create: () => cloudCall(this.accountApi.createResidences(residentialAccountId, residence)),
      update: (id) => cloudCall(this.residenceApi.patchAttributes(id, residence)),
      list: () => cloudCall(this.accountApi.getResidences(residentialAccountId)),
    });
    this.creation = new RepeatableCreation(this.session.residences);
    const row = this.session.residences.upsert(created);
    await this.session.setResidenceFocus(row.id);
    return row;
  }

  // Changes

  async patch(residenceId: number, { id: _, ...attributes }: Partial<Residence>): Promise<Residence> {
    const reply = await cloudCall(this.residenceApi.patchAttributes(residenceId, attributes));
    return this.session.residences.get(residenceId) ?? reply;
  }

  /** Shows the choice at once. When the cloud refuses, the residence goes back to the former one. */
  updateResidenceStatus(residenceId: number, status: ResidenceOccupancyStatus): Promise<Residence> {
    const saved = this.patch(residenceId, { status });
    this.session.residences.upsertByKey(residenceId, { status });
    return saved;
  }

  toggleResidenceStatus(): Promise<Residence> {
    return this.updateResidenceStatus(
      this.targetResidenceId!,
      toggleResidenceOccupancyStatus(this.session.residenceStatus),
    );
  }

  setKwhRate(rate: number): Promise<Residence> {
    return this.patch(this.targetResidenceId!, { energyCost: rate });
  }

  async deleteResidenceById(residenceId: number): Promise<void> {
    await deleteAndMakeSure(this.accountApi.destroyByIdResidences(this.accountId, residenceId), () =>
      this.residenceApi.findById(residenceId),
    );
    this.session.residences.delete(residenceId);
    await this.session.normalizeResidenceFocus();
  }

  /** Leaves a residence that somebody else shares. */
  async removePermissionForResidence(residence: Residence): Promise<void> {
    const permission = this.getPermissionForResidence(residence);
    if (!permission) throw new Error('no_permission_for_residence');
    const personId = this.personApi.getCurrentId()!;
    await deleteAndMakeSure(this.personApi.destroyByIdResidentialPermissions(personId, permission.id), () =>
      this.personApi.findByIdResidentialPermissions(personId, permission.id),
    );
    this.session.residentialPermissions.delete(permission.id);
    this.session.residences.delete(residence.id);
    await this.session.normalizeResidenceFocus();
  }

  // Who may do what

  /** A permission on the whole account comes before one on the residence alone. */
  getPermissionForResidence({ id, residentialAccountId }: Residence): ResidentialPermission | undefined {
    const permissions = this.session.residentialPermissions;
    return (
      permissions.find(
        (permission) =>
          Number.isInteger(residentialAccountId) && permission.residentialAccountId === residentialAccountId,
      ) ?? permissions.find((permission) => Number.isInteger(id) && permission.residenceId === id)
    );
  }

  /** Only a residence that somebody else shares has a permission of its own. */
  doesOwnResidence(residenceId: number): boolean {
    return !this.session.residentialPermissions.some((permission) => permission.residenceId === residenceId);
  }

  get ownedResidences(): Residence[] {
    return this.session.residences.filter(({ id }) => this.doesOwnResidence(id));
  }

  // The people of the person's own residences

  get residenceUsers(): ResidenceUser[] {
    return this.users();
  }

  /** Loads everybody with whom the person shares residences. Of overlapping loads the latest decides. */
  async setResidenceUsers(): Promise<ResidenceUser[] | Error> {
    const load = ++this.usersLoad;
    const { person } = this.account;
    if (!person) {
      this.users.set([]);
      return new Error('AccountManagerServiceNotInitialized');
    }
    const homes = this.ownedResidences;
    const lists = await this.setResidencePermissions(homes);
    const users = collectResidenceUsers(lists).filter(({ email }) => email !== person.email);
    if (load === this.usersLoad) {
      this.users.set(users);
      this.areUsersMissing.set(lists.length < homes.length);
    }
    return users;
  }

  /** A residence whose list can't be loaded is left out. */
  async setResidencePermissions(residences: readonly Residence[]): Promise<ResidencePermissions[]> {
    const lists = await Promise.all(
      residences.map(async (residence) => {
        try {
          const { result } = await cloudCall(this.residenceApi.listPermissions(residence.id));
          return { residence, result: result ?? [] };
        } catch (error) {
          logger.warn('could not load the people of a residence: ', error);
          return undefined;
        }
      }),
    );
    return lists.filter((list) => list !== undefined);
  }

  /** Gives the cloud's reply, or false when the person refused or the cloud did. */
  async deleteUser(
    residenceId: number | string,
    email: string,
    skipConfirmation = false,
    showSuccess = true,
  ): Promise<unknown> {
    const isConfirmed = skipConfirmation || (await this.showDeleteWarning('DELETE_USER', 'DELETE_USER_WARNING'));
    if (!isConfirmed) return false;
    const id = Number(residenceId);
    const isGone = async () =>
      (await cloudCall(this.residenceApi.listPermissions(id))).result.every((entry) => emailOf(entry) !== email);
    try {
      // Without an answer it may have happened, and somebody else may have been quicker.
      const reply = await cloudCall(this.residenceApi.removePerson(id, email), 30000).catch(async (error: unknown) => {
        if (await lookUp(isGone)) return true;
        throw error;
      });
      if (!reply) throw new Error('empty_reply');
      if (showSuccess) await this.showSuccess();
      return reply;
    } catch (error) {
      logger.error('could not remove the user: ', error);
      return false;
    }
  }

  getInvitationsForResidence(residenceId: number): Promise<Invitation[]> {
    return cloudCall(this.residenceApi.getInvitations(residenceId, {}), 30000);
  }

  // Questions and notices

  confirmDoNotSave(): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('DISCARD')];
    return this.dialogs.ask({ header: 'UNSAVED_CHANGES', message: 'UNSAVED_CHANGES_MESSAGE', buttons, dark: true });
  }

  showDeleteWarning(header: DialogText, message: DialogText): Promise<boolean> {
    return this.dialogs.ask({ header, message, buttons: [cancelButton(), confirmButton('DELETE')] });
  }

  showResidenceDeleteConfirmationPrompt(name: string): Promise<boolean> {
    return this.showDeleteWarning({ key: 'DELETE_RESIDENCE_WITH_NAME', params: { name } }, 'DELETE_RESIDENCE_WARNING');
  }

  showResidenceUpdateErrorDialog(error: unknown): Promise<HTMLIonAlertElement> {
    return this.tellFailure('GENERIC_ERROR', error, 'ERROR_WHILE_UPDATING_RES');
  }

  showResidenceCreationErrorDialog(error: unknown): Promise<HTMLIonAlertElement> {
    return this.tellFailure('ERROR_WHILE_CREATING_RES', error, 'UNKNOWN_ERROR');
  }

  async showSuccess(): Promise<void> {
    await this.dialogs.tell({ header: 'DELETED_USER', buttons: [plainButton('DIALOGS_OK')] });
  }

  /** Whoever signs in next sees neither the home that was being made nor the people of the former homes. */
  private forgetPerson(): void {
    this.clearEditingResidence();
    this.usersLoad++;
    this.users.set([]);
  }

  /** Owns the residences that the person makes. */
  private get accountId(): number {
    const id = this.session.residentialAccounts.focusKey;
    if (id === undefined) throw new Error('no_account_in_focus');
    return id;
  }

  private tellFailure(subHeader: string, error: unknown, fallback: DialogText): Promise<HTMLIonAlertElement> {
    const reason = errorText(error);
    const message = reason ? { literal: reason } : fallback;
    return this.dialogs.tell({ header: 'ERROR', subHeader, message, buttons: [cancelButton('OKAY')] });
  }
}
