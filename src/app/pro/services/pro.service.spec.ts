/*
 * Checks what ProService keeps and concludes when the cloud answers late, fails or gives no
 * answer, and when the person or the organization changes in the meantime. Each test builds its
 * own service with setUp, which puts fakes in place of the session, the sign-in and the cloud and
 * returns the handles that move them. Handing over a job and inviting an installer fail here by
 * design, so the service has to look again to learn whether the request arrived.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { describe, expect, it, vi } from 'vitest';
import { CloudAuth } from '../../cloud/cloud-auth';
import { ModelApi } from '../../cloud/model-api';
import { ResidenceApi, ResidentialOrganizationApi } from '../../cloud/services';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { ProService } from './pro.service';

/**
 * Person 7 starts with organization 1 in focus; organization 2 is there to be switched to.
 */
function setUp() {
  const [residences, organizations, permissions] = [0, 1, 2].map(() => new PivotMap<any>());
  organizations.upsertMany([{ id: 1 }, { id: 2 }]);
  organizations.setFocusByKey(1);
  const personId = signal(7);
  // A Subject replays nothing, so a call must be waiting before next() is called. It stays open
  // and can answer a second call too.
  const totals = new Subject<{ total: number }>();
  const getAvailableRewardPointsTotal = vi.fn(() => totals);
  // Jobs with an id below 13 fail and the others get an invitation, so one run covers both
  // outcomes.
  const getInvitations = vi.fn((id: number) =>
    id < 13 ? throwError(() => 'down') : of([{ id: 1, residenceId: id, email: 'kim@harlund.test' }]),
  );
  const listPermissions = vi.fn();
  const session = {
    residences,
    residentialOrganizations: organizations,
    residentialOrganizationPermissions: permissions,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: AppSessionService, useValue: fake<AppSessionService>(session) },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getCurrentUserId: personId }) },
      { provide: BaseUrlManagerService, useValue: fake<BaseUrlManagerService>({ currentBaseUrl: '' }) },
      {
        provide: ResidentialOrganizationApi,
        useValue: fake<ModelApi<'ResidentialOrganization'>>({
          getAvailableRewardPointsTotal,
          listPermissions,
          // Fails so that inviteInstaller has to compare the installers before and after.
          addPerson: () => throwError(() => 'no answer'),
        }),
      },
      { provide: ResidenceApi, useValue: { getInvitations, transferToOwner: () => throwError(() => 'no answer') } },
    ],
  });
  return {
    pro: TestBed.inject(ProService),
    residences,
    organizations,
    personId,
    totals,
    getAvailableRewardPointsTotal,
    getInvitations,
    listPermissions,
  };
}

describe('ProService', () => {
  it.each(['person', 'organization'])('keeps no points, loaded or late, for the next %s', async (change) => {
    const { pro, totals, personId, organizations } = setUp();
    const first = pro.getTotalPoints();
    totals.next({ total: 300 });
    await first;
    expect(pro.targetTotalPoints).toBe(300);

    // Starts under the former owner and is answered after the change, so the 400 goes into
    // holdings that are no longer read.
    const late = pro.getTotalPoints();
    if (change === 'person') personId.set(8);
    else organizations.setFocusByKey(2);
    totals.next({ total: 400 });
    await late;
    // Covers both numbers: the 300 went with the former holdings, and the 400 never reached the
    // new ones.
    expect(pro.targetTotalPoints).toBeUndefined();
  });

  it('asks nothing without an organization', async () => {
    const { pro, organizations, getAvailableRewardPointsTotal } = setUp();
    organizations.clear();
    // The missing organization is noticed inside an async method, so the error arrives as a
    // rejection.
    await expect(pro.getTotalPoints()).rejects.toThrow('no_organization_in_focus');
    expect(getAvailableRewardPointsTotal).not.toHaveBeenCalled();
  });

  it('loads the invitations of pending jobs only, past those that fail', async () => {
    const { pro, residences, getInvitations } = setUp();
    residences.upsertMany(
      [9, 10, 11, 12, 13].map((id) => ({ id, residentialOrganizationId: 1, transferPending: id > 9 })),
    );
    // The three loads take jobs 10, 11 and 12 at once and all fail. Job 13 is fetched only if a
    // load goes on after its failure.
    pro.targetJob = pro.getJobsForOrganization(1).at(-1);
    await vi.waitFor(() => expect(pro.targetJobInvitation).toMatchObject({ id: 1, residenceId: 13 }));
    // The calls also carry a filter object; keeping the integers leaves the ids. Job 9 is open and
    // must be absent.
    expect(getInvitations.mock.calls.flat().filter(Number.isInteger)).toEqual([10, 11, 12, 13]);
  });

  it.each([
    ['an open job arrived when there is an invitation', false, 'resolves'],
    ['a pending job may be only what the invitation before it left', true, 'rejects'],
  ] as const)('a hand-over without an answer of %s', async (_, transferPending, outcome) => {
    const { pro, residences } = setUp();
    residences.upsert({ id: 14, residentialOrganizationId: 1, transferPending });
    // The second look finds invitation 1 in both cases, and no former one was loaded. For an open
    // job it must be new; for a pending job it may be the old one, so it proves nothing.
    await expect(pro.transferToOwner(14, 'kim@harlund.test', 'Kim'))[outcome].toBeDefined();
  });

  it.each([
    ['whoever is new among the installers', 'kim@harlund.test', 'resolves'],
    ['nobody else', 'sam@harlund.test', 'rejects'],
  ] as const)('an invitation without an answer has reached %s', async (_, email, outcome) => {
    const { pro, listPermissions } = setUp();
    // Answers the listing made before the invitation. Later ones add installer 2, whose email is
    // compared without regard to case.
    listPermissions.mockReturnValueOnce(of({ result: [{ id: 1 }] }));
    listPermissions.mockReturnValue(of({ result: [{ id: 1 }, { id: 2, person: { email } }] }));
    await expect(pro.inviteInstaller(1, 'Kim@harlund.test'))[outcome].toBeDefined();
  });
});
