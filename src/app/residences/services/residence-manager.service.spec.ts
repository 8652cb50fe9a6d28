/*
 * Checks ResidenceManagerService against a session with real PivotMaps and cloud services that
 * note their calls. Before each test everything is built anew, with two homes, an account in focus
 * and a signed-in person. The fakes read people, person, answer and isSignedIn when they are
 * asked, so a test can change these after the manager exists. What the manager sends ends up in
 * calls, in order, and an empty list there proves that nothing noted was asked of the cloud.
 */
import { signal, WritableSignal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { defer, of } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import type { PermissionEntry, Residence } from '../../cloud/models/residence';
import type { ResidentialPermission } from '../../cloud/models/residential-permission';
import { PersonApi, ResidenceApi, ResidentialAccountApi } from '../../cloud/services';
import { DialogService } from '../../core/overlays/dialog.service';
import { fake } from '../../core/util/fake.testing';
import { PivotMap } from '../../core/util/pivot-map';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { NameVerificationResultType } from '../models/name-verification';
import { ResidenceManagerService } from './residence-manager.service';

describe('ResidenceManagerService', () => {
  let manager: ResidenceManagerService;
  let residences: PivotMap<Residence>;
  let permissions: PivotMap<ResidentialPermission>;
  let accounts: PivotMap;
  let organizations: PivotMap;
  // Keyed by the id of a home. The values are functions, so that a list of permissions can come
  // late or fail.
  let people: Record<number, () => Promise<{ result: PermissionEntry[] }>>;
  let person: { email: string; lastName?: string };
  let calls: unknown[][];
  let answer: boolean;
  let isSignedIn: WritableSignal<boolean>;

  /** Notes each call with its arguments and answers with the record it was given. */
  const recorder = (own: object = {}) =>
    new Proxy(own, {
      // A member of own wins and isn't noted, so getCurrentId and listPermissions never show up in
      // calls. Another method is noted when called, not when its observable is subscribed to. Its
      // answer has the id 70 unless the last argument brings an id of its own.
      get: (target: any, name) =>
        target[name] ??
        ((...values: unknown[]) => (calls.push([name, ...values]), of({ id: 70, ...(values.at(-1) as object) }))),
    });

  beforeEach(() => {
    [calls, answer, people, isSignedIn] = [[], true, {}, signal(true)];
    [residences, permissions, accounts, organizations] = [0, 1, 2, 3].map(() => new PivotMap<any>());
    // The first home already bears the default name with number 1; the second has no name at all,
    // which the search for a free name has to bear.
    residences.upsertMany([{ id: 1, name: 'RESIDENCE_OF Smith 1' }, { id: 2 } as Residence]);
    accounts.upsertFocus({ id: 5 });
    person = { email: 'me@x.y', lastName: 'Smith' };
    const session = {
      residences,
      residentialPermissions: permissions,
      residentialAccounts: accounts,
      residentialOrganizations: organizations,
      // Noted in the same list as the cloud calls, so a test also sees whether the focus moves
      // after the home is made.
      setResidenceFocus: async (id: number) => void calls.push(['focus', id]),
      normalizeResidenceFocus: async () => residences.setDefaultFocusToHead(),
      loadResidentialBaseModels: async () => undefined,
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: AppSessionService, useValue: fake<AppSessionService>(session) },
        {
          provide: AccountManagerService,
          useValue: {
            person,
            // Has to be a getter: the manager's effect then reads the signal and runs again when
            // isSignedIn changes. A plain boolean would stay at its first value.
            get hasAccessTokenId() {
              return isSignedIn();
            },
            get personLastName() {
              return person.lastName;
            },
          },
        },
        { provide: ResidentialAccountApi, useValue: recorder() },
        { provide: PersonApi, useValue: recorder({ getCurrentId: () => 3 }) },
        {
          provide: ResidenceApi,
          useValue: recorder({ listPermissions: (id: number) => defer(people[id]) }),
        },
        { provide: DialogService, useValue: fake<DialogService>({ ask: async () => answer }) },
        {
          provide: TranslateService,
          useValue: fake<TranslateService>({ instant: (key: string, { name = '' } = {}) => `${key} ${name}`.trim() }),
        },
      ],
    });
    manager = TestBed.inject(ResidenceManagerService);
  });

  // The lowest free number is proposed. In the second row 1 and 3 are taken, so it is 2;
  // 'residence_of smith 2' doesn't block it, since case counts here. Without a last name another
  // key is used, whose 1 is taken by the row's own home.
  it.each([
    ['Smith', [], 'RESIDENCE_OF Smith 2'],
    ['Smith', ['RESIDENCE_OF Smith 3', 'residence_of smith 2'], 'RESIDENCE_OF Smith 2'],
    [undefined, ['COMMON.RESIDENCE 1'], 'COMMON.RESIDENCE 2'],
  ])('proposes a free name to %s', (lastName, names, proposal) => {
    person.lastName = lastName;
    // Ids from 10 on leave the homes 1 and 2 in place, and with them the name that takes number 1.
    residences.upsertMany(names.map((name, index) => ({ id: 10 + index, name })));
    expect(manager.generateDefaultResidenceName()).toBe(proposal);
  });

  it('takes a name of blanks for none', () => {
    expect(manager.verifyResidenceName('  ').type).toBe(NameVerificationResultType.ERR_BLANK_NAME);
    // Blanks around a name don't make it invalid.
    expect(manager.verifyResidenceName(' Lodge ').success).toBe(true);
  });

  it('makes a residence of the account, for the organization that is in focus', async () => {
    // Changes the live record in place. It is filled once for two homes, so it must keep its name
    // after the first is made, and the geopoint isn't expected in what is sent.
    Object.assign(manager.editingResidence, { name: 'Lodge', geopoint: { lat: 1, lng: 2 } });
    await manager.generateResidenceFromCachedSetup();
    organizations.upsertFocus({ id: 6 });
    await manager.generateResidenceFromCachedSetup();
    const record = { name: 'Lodge', residentialAccountId: 5, normalize: true };
    // The 70 in focus is the id from the recorder's answer, so the manager has to take it from the
    // reply. The organization appears in the second record alone, after 6 came into focus.
    expect(calls).toEqual([
      ['createResidences', 5, record],
      ['focus', 70],
      ['createResidences', 5, { ...record, residentialOrganizationId: 6 }],
      ['focus', 70],
    ]);
  });

  it('asks nothing of the cloud without an account', async () => {
    // Without an account both methods must reject before their first request, which the empty
    // calls show.
    accounts.clear();
    await expect(manager.generateResidenceFromCachedSetup()).rejects.toThrow('no_account_in_focus');
    await expect(manager.deleteResidenceById(1)).rejects.toThrow('no_account_in_focus');
    expect(calls).toEqual([]);
  });

  it('sends a change without the id and leaves the record of the caller whole', async () => {
    const change = { id: 1, name: 'Lodge' };
    await manager.patch(1, change);
    expect(calls).toEqual([['patchAttributes', 1, { name: 'Lodge' }]]);
    // Fails if the id is deleted from the object passed in and not from a copy.
    expect(change).toEqual({ id: 1, name: 'Lodge' });
  });

  it.each([
    ['the whole account first', { id: 2, residentialAccountId: 9 }, 31],
    ['the residence alone', { id: 2 }, 32],
  ])('leaves a shared home by the permission on %s', async (_, home, permissionId) => {
    // In the first case both 31 and 32 fit, and 32 stands earlier, so taking the first fit in the
    // list would fail. Permission 30 names neither a home nor an account: it would fit the second
    // home, which has no account, if undefined were compared with undefined.
    permissions.upsertMany([{ id: 30 }, { id: 32, residenceId: 2 }, { id: 31, residentialAccountId: 9 }]);
    await manager.removePermissionForResidence(home as Residence);
    // The 3 is the person's id from getCurrentId.
    expect(calls).toEqual([['destroyByIdResidentialPermissions', 3, permissionId]]);
  });

  it('never takes the permission on another home', async () => {
    // Here 30 is the trap again, as the home has no account either. The manager must reject and
    // not destroy a permission that merely lacks the same field.
    permissions.upsertMany([{ id: 30 }, { id: 32, residenceId: 7 }]);
    await expect(manager.removePermissionForResidence({ id: 2 } as Residence)).rejects.toBeTruthy();
    expect(calls).toEqual([]);
  });

  it('lists each person once with the homes they share, in the order of the homes', async () => {
    residences.upsertMany([{ id: 3 } as Residence, { id: 4 } as Residence]);
    permissions.upsert({ id: 30, residenceId: 4 });
    const member = (email: string) => ({ status: 'active', person: { email } }) as PermissionEntry;
    const invited = { status: 'pending', invitationId: 8, invitation: { email: 'a@x.y' } };
    people = {
      1: async () => (await Promise.resolve(), { result: [{ ...member('o@x.y'), access: 'owner' }, invited] }),
      // One home whose list can't be loaded must not cost the people of the others.
      2: () => Promise.reject('offline'),
      3: async () => ({ result: [member('b@x.y'), member('a@x.y'), member('me@x.y'), { status: 'active' }] }),
    };
    await manager.setResidenceUsers();
    expect(
      manager.residenceUsers.map((user) => [
        user.email,
        user.residences.map((home) => [home.id, home.invitationId, home.invitationStatus]),
      ]),
    ).toEqual([
      [
        'a@x.y',
        [
          [1, 8, 'pending'],
          [3, null, 'active'],
        ],
      ],
      ['b@x.y', [[3, null, 'active']]],
    ]);
  });

  it('keeps nothing of a person who has signed out', async () => {
    people = { 1: async () => ({ result: [{ status: 'active', person: { email: 'a@x.y' } }] as PermissionEntry[] }) };
    manager.editingResidence.name = 'Lodge';
    await manager.setResidenceUsers();
    // Runs the pending effects while the person is still signed in, to show that the effect clears
    // nothing then. The second tick lets it see the sign-out.
    TestBed.tick();
    expect([manager.residenceUsers.length, manager.editingResidence.name]).toEqual([1, 'Lodge']);
    isSignedIn.set(false);
    TestBed.tick();
    expect([manager.residenceUsers.length, manager.editingResidence.name]).toEqual([0, undefined]);
  });

  it('removes nobody without a yes', async () => {
    answer = false;
    expect(await manager.deleteUser(1, 'a@x.y')).toBe(false);
    expect(calls).toEqual([]);
    // The answer is still no, yet with these last two arguments the removal goes through. The id
    // given as the text '1' has to reach the cloud as the number 1.
    expect(await manager.deleteUser('1', 'a@x.y', true, false)).toBeTruthy();
    expect(calls).toEqual([['removePerson', 1, 'a@x.y']]);
  });
});
