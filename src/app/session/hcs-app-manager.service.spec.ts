/*
 * Checks how the restriction on a feature record and the flags of the account together decide
 * access. The cloud call and the account are stubs: a test puts the next answer in `reply`, runs
 * `initialize()` and reads the access getters. Both `reply` and `account` are shared by the tests
 * of this file, so the flags are set back before each one.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { HcsAppApi } from '../cloud/services';
import { fake } from '../core/util/fake.testing';
import { AccountManagerService } from './account/account-manager.service';
import { HcsAppManagerService } from './hcs-app-manager.service';

let reply: unknown[] | Error;
const account = { isBetaUser: false, isAlphaUser: false, isInternalUser: false };
/**
 * `reply` is read at the call, so one test can let a first load succeed and a second one fail.
 */
const find = () => (reply instanceof Error ? throwError(() => reply) : of(reply));
let features: HcsAppManagerService;

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      { provide: HcsAppApi, useValue: { find } },
      { provide: AccountManagerService, useValue: fake<AccountManagerService>(account) },
    ],
  });
  // Tests change `account` in place; without this, a flag set in one case would still be true in
  // the next.
  Object.assign(account, { isBetaUser: false, isAlphaUser: false, isInternalUser: false });
  features = TestBed.inject(HcsAppManagerService);
});

it.each([
  ['BETA', 'isBetaUser'],
  ['ALPHA', 'isAlphaUser'],
  ['INTERNAL', 'isInternalUser'],
] as const)('opens a feature in %s to those people only', async (releaseRestriction, predicate) => {
  // The null entry must be skipped, not break the load.
  reply = [null, { id: 'VS_2WIRE', releaseRestriction }];
  await features.initialize();
  expect(features.doesUserHave2WireAccess).toBe(false);
  // No second load follows: the flag is read at each question.
  account[predicate] = true;
  expect(features.doesUserHave2WireAccess).toBe(true);
});

it.each(['', 'beta', undefined])('opens a feature with the restriction %j to all', async (releaseRestriction) => {
  reply = [{ id: 'SMART_BRIDGE', releaseRestriction }];
  await features.initialize();
  expect(features.doesUserHaveBridgeAccess).toBe(true);
});

it('keeps the former records when a load fails, and drops those that are gone', async () => {
  expect(features.doesUserHaveSchlageAccess).toBe(true);
  reply = [{ id: 'PARTNER_SCHLAGE', releaseRestriction: 'BETA' }];
  await features.initialize();
  reply = new Error();
  await expect(features.initialize()).rejects.toBe(reply);
  // The BETA record of the first load still denies access.
  expect(features.doesUserHaveSchlageAccess).toBe(false);
  reply = [];
  await features.initialize();
  expect(features.doesUserHaveSchlageAccess).toBe(true);
});
