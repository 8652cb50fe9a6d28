import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import type { Invitation } from '../../cloud/models/invitation';
import type { ProRewardsTransaction } from '../../cloud/models/pro-rewards-transaction';
import type { Residence } from '../../cloud/models/residence';
import type { ResidentialOrganization } from '../../cloud/models/residential-organization';
import type { ResidentialOrganizationPermission } from '../../cloud/models/residential-organization-permission';
import { ResidenceApi, ResidentialOrganizationApi } from '../../cloud/services';
import { openExternal } from '../../core/platform/open-external';
import { regardless } from '../../core/util/async';
import { statusOf } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';

const logger = getLoggerForName('ProService');

const limitMs = 10_000;
/** Leaves some of a browser's six connections to the page. */
const invitationLoadsAtOnce = 3;

/** What was loaded for one cloud, person and organization. */
interface Holdings {
  totalPoints?: number;
  transactions: ProRewardsTransaction[];
  /** By the id of the job, as are the points. */
  invitations: Record<number, Invitation | undefined>;
  jobPoints: Record<number, number | undefined>;
  targetJobId?: number;
}

/** The installer organization that the signed-in person works for: its jobs, its points and its installers. */
@Injectable({ providedIn: 'root' })
export class ProService {
  private readonly session = inject(AppSessionService);
  private readonly auth = inject(CloudAuth);
  private readonly organizations = inject(ResidentialOrganizationApi);
  private readonly residences = inject(ResidenceApi);
  private readonly baseUrl = inject(BaseUrlManagerService);

  private readonly owner = computed(
    () => `${this.baseUrl.currentBaseUrl} ${this.auth.getCurrentUserId()} ${this.organizationId}`,
  );
  /** New for each owner. A load writes into the one that it started with, so a late reply reaches nobody. */
  private readonly holdings = computed(() => {
    this.owner();
    return liveRecord<Holdings>({ transactions: [], invitations: {}, jobPoints: {} });
  });

  constructor() {
    const isMember = computed(() => !!this.organizationPermission);
    effect(() => {
      this.holdings();
      if (!this.session.didBootstrap || !isMember()) return;
      untracked(() => this.loadOrganizationData()).catch((error) =>
        logger.fatal('[Constructor] loadOrganizationData ERROR: ', error),
      );
    });
  }

  // The organization

  get organization(): ResidentialOrganization | undefined {
    return this.session.residentialOrganizations.focus;
  }

  get organizationId(): number | null {
    return this.organization?.id ?? null;
  }

  get organizationPermission(): ResidentialOrganizationPermission | undefined {
    return this.session.residentialOrganizationPermissions.find(
      ({ personId, residentialOrganizationId }) =>
        personId === this.auth.getCurrentUserId() && residentialOrganizationId === this.organizationId,
    );
  }

  get targetMemberSince(): Date | undefined {
    const created = this.organizationPermission?.created;
    return created ? new Date(created) : undefined;
  }

  async loadOrganizationData(): Promise<void> {
    const id = this.organizationId;
    if (!id) return;
    const holdings = this.holdings();
    await this.getTotalPoints(id);
    if (holdings === this.holdings()) await this.getTransactionsForOrganization(id);
    if (holdings === this.holdings()) this.getJobsForOrganization(id);
  }

  /** The programme's web page, where installers join. */
  openRewardsForm(): void {
    openExternal(`${this.baseUrl.currentBaseUrl}/pro`, '_blank').catch((error) =>
      logger.warn('openRewardsForm()', error),
    );
  }

  // Points

  /** Nothing while they are not known. */
  get targetTotalPoints(): number | undefined {
    return this.holdings().totalPoints;
  }

  get targetTransactions(): ProRewardsTransaction[] {
    return this.holdings().transactions;
  }

  async getTotalPoints(id?: number | null): Promise<number | undefined> {
    const holdings = this.holdingsOf(id);
    const { total } = await cloudCall(this.organizations.getAvailableRewardPointsTotal(this.idOr(id)), limitMs);
    return (holdings.totalPoints = total);
  }

  async getTransactionsForOrganization(id?: number | null): Promise<ProRewardsTransaction[]> {
    const holdings = this.holdingsOf(id);
    const transactions = await cloudCall(this.organizations.getProRewardsTransactions(this.idOr(id), {}), limitMs);
    return (holdings.transactions = transactions);
  }

  /** For when the points may have been spent: no total is better than the former one. */
  forgetTotalPoints(): void {
    this.holdings().totalPoints = undefined;
  }

  // Jobs

  /** The chosen home is a job of this organization, not the person's own home. */
  get isCurrentResidenceAnInstall(): boolean {
    const residence = this.session.residences.focus;
    return !!residence && (this.organizationId ?? 0) > 0 && residence.residentialOrganizationId === this.organizationId;
  }

  get targetJobs(): Residence[] {
    return this.jobsOf(this.organizationId);
  }

  get targetOpenJobs(): Residence[] {
    return this.targetJobs.filter((job) => !job.transferPending);
  }

  get targetPendingJobs(): Residence[] {
    return this.targetJobs.filter((job) => job.transferPending);
  }

  get targetJob(): Residence | undefined {
    return this.targetJobs.find(({ id }) => id === this.holdings().targetJobId);
  }

  set targetJob(job: Residence | undefined) {
    this.holdings().targetJobId = job?.id;
  }

  get targetJobInvitation(): Invitation | undefined {
    return this.targetJob && this.holdings().invitations[this.targetJob.id];
  }

  get targetJobTotalPoints(): number | undefined {
    return this.targetJob && this.holdings().jobPoints[this.targetJob.id];
  }

  /** Gives the jobs at once. The invitations of the pending ones follow, each as it comes. */
  getJobsForOrganization(id: number): Residence[] {
    const holdings = this.holdings();
    const jobs = this.jobsOf(id);
    const waiting = jobs.filter((job) => job.transferPending);
    const loadInvitations = async () => {
      while (waiting.length && holdings === this.holdings()) {
        await this.getInvitationsForJob(waiting.shift()!.id).catch((error) =>
          logger.warn('could not load the invitation of a job: ', error),
        );
      }
    };
    for (let load = 0; load < invitationLoadsAtOnce; load++) void loadInvitations();
    return jobs;
  }

  /** The newest one: those before it only share the job. */
  async getInvitationsForJob(residenceId: number): Promise<Invitation | undefined> {
    const holdings = this.holdings();
    const invitations = await cloudCall(this.residences.getInvitations(residenceId, {}), limitMs);
    const [newest] = invitations.filter((each) => each.residenceId === residenceId).sort((a, b) => b.id - a.id);
    holdings.invitations = { ...holdings.invitations, [residenceId]: newest };
    return newest;
  }

  async getPointsForResidence(residenceId: number): Promise<number> {
    const holdings = this.holdings();
    const total = (await cloudCall(this.residences.getRewardPointsTotal(residenceId))).total ?? 0;
    holdings.jobPoints = { ...holdings.jobPoints, [residenceId]: total };
    return total;
  }

  /** Invites the owner of a job to take it over. */
  async transferToOwner(residenceId: number, email: string, name: string): Promise<unknown> {
    const former = this.holdings().invitations[residenceId];
    const isSentBefore = this.targetJobs.some((job) => job.id === residenceId && job.transferPending);
    return replyOrFound<unknown>(
      cloudCall(this.residences.transferToOwner(residenceId, email, name), 30_000),
      async () => {
        const newest = await this.getInvitationsForJob(residenceId);
        // Who doesn't know the former invitation can't tell the new one from it.
        if (isSentBefore && !former) return undefined;
        return newest?.email === email && newest.id !== former?.id && newest;
      },
    );
  }

  /** The job as the cloud has it now, or nothing when it is no longer the organization's. */
  async reloadJob(residenceId: number): Promise<Residence | undefined> {
    try {
      const job = await cloudCall(this.residences.findById(residenceId), limitMs);
      if (this.session.residences.has(residenceId)) this.session.residences.upsert(job);
      return this.targetJobs.find(({ id }) => id === residenceId);
    } catch (error) {
      if (statusOf(error) === 404) return undefined;
      throw error;
    }
  }

  // Installers

  async getInstallersForOrganization(id?: number | null): Promise<ResidentialOrganizationPermission[]> {
    const { result } = await cloudCall(this.organizations.listPermissions(this.idOr(id)), limitMs);
    return result;
  }

  async inviteInstaller(id: number | null | undefined, email: string): Promise<unknown> {
    const former = await regardless(this.getInstallersForOrganization(id));
    return replyOrFound<unknown>(
      cloudCall(this.organizations.addPerson(this.idOr(id), email, 'installer'), limitMs),
      async () => {
        const installers = await this.getInstallersForOrganization(id);
        const added = installers.filter((installer) => former?.every(({ id }) => id !== installer.id));
        // Somebody without an account has no person yet.
        return added.find(({ person }) => !person || person.email?.toLowerCase() === email.toLowerCase());
      },
    );
  }

  async removeInstaller(id: number | null | undefined, email: string): Promise<unknown> {
    return replyOrFound<unknown>(cloudCall(this.organizations.removePerson(this.idOr(id), email), limitMs), async () =>
      (await this.getInstallersForOrganization(id)).every(({ person }) => person?.email !== email),
    );
  }

  private jobsOf(id: number | null): Residence[] {
    return id ? this.session.residences.filter((job) => job.residentialOrganizationId === id) : [];
  }

  /** What is loaded of another organization than the focused one is not kept. */
  private holdingsOf(id?: number | null): Partial<Holdings> {
    return this.idOr(id) === this.organizationId ? this.holdings() : {};
  }

  /** The given organization, or else the focused one. */
  private idOr(id?: number | null): number {
    const found = id || this.organizationId;
    if (!found) throw new Error('no_organization_in_focus');
    return found;
  }
}
