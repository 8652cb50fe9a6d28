import { inject } from '@angular/core';
import { Observable } from 'rxjs';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidentialOrganization } from '../../cloud/models/residential-organization';
import {
  PersonApi,
  ResidentialAccountApi,
  ResidentialOrganizationApi,
  ResidentialPermissionApi,
} from '../../cloud/services';
import { regardless } from '../../core/util/async';
import { assert } from '../../core/util/errors';

export const isId = (id: unknown): id is number => Number.isInteger(id) && (id as number) > 0;

/** Whether the maker has accepted the organization as an installer. */
export const isApproved = (organization?: ResidentialOrganization | null) =>
  !!organization?.installerApplications?.some(({ status }) => status === 'approved');

/**
 * The requests of one load of what decides which residences a person sees. Each leaves once, however often it is asked
 * for, so they can all be on their way before the tables take the replies in order. Make it where `inject` may be called.
 */
export class BaseModelRequests {
  private readonly auth = inject(CloudAuth);
  private readonly personApi = inject(PersonApi);
  private readonly accountApi = inject(ResidentialAccountApi);
  private readonly permissionApi = inject(ResidentialPermissionApi);
  private readonly organizationApi = inject(ResidentialOrganizationApi);
  private readonly personId = this.auth.getCurrentUserId()!;
  private readonly replies = new Map<string, Promise<unknown>>();

  permissions = () => this.once('permissions', () => this.personApi.getResidentialPermissions(this.personId));
  account = (id: number) => this.once(`account ${id}`, () => this.accountApi.findById(id));
  residencesOfAccount = (id: number) => this.once(`homes of account ${id}`, () => this.accountApi.getResidences(id));
  residenceOfPermission = (id: number) => this.once(`home of ${id}`, () => this.permissionApi.getResidence(id, true));

  organizationPermissions = () =>
    this.once('organization permissions', () =>
      this.personApi.getResidentialOrganizationPermissions(this.personId, { where: { status: 'active' } }),
    );
  organization = (id: number) =>
    this.once(`organization ${id}`, () =>
      this.organizationApi.findById(id, { include: ['residences', 'installerApplications'] }),
    );
  residencesOfOrganization = (id: number) =>
    this.once(`homes of organization ${id}`, () => this.organizationApi.getResidences(id));

  /** Sends each request as soon as its id is known. A failure is told to whoever asks for that reply. */
  sendAll(focusedAccountId: number | undefined): void {
    void regardless(this.sendForAccounts(focusedAccountId));
    void regardless(this.sendForOrganizations());
  }

  private async sendForAccounts(focusedAccountId: number | undefined): Promise<void> {
    const permissions = await this.permissions();
    const accountIds = permissions.map(({ residentialAccountId }) => residentialAccountId).filter(isId);
    const ownId = accountIds.find((id) => id === focusedAccountId) ?? accountIds[0];
    await Promise.all([
      ...accountIds.map(this.account),
      ownId && this.residencesOfAccount(ownId),
      ...permissions.map(({ id, residenceId }) => Number.isInteger(residenceId) && this.residenceOfPermission(id)),
    ]);
  }

  private async sendForOrganizations(): Promise<void> {
    const ids = (await this.organizationPermissions()).map(({ residentialOrganizationId: id }) => id).filter(isId);
    await Promise.all(
      ids.map(async (id) => isApproved(await this.organization(id)) && this.residencesOfOrganization(id)),
    );
  }

  private async once<T>(name: string, request: () => Observable<T>): Promise<T> {
    if (!this.replies.has(name)) this.replies.set(name, cloudCall(request()));
    const reply = (await this.replies.get(name)) as T;
    // A reply may have waited here for a while.
    assert((this.auth.getCurrentUserId() ?? this.personId) === this.personId, 'another person has signed in');
    return reply;
  }
}
