/*
 * Tests how the notification switches fare when changes overlap, get no answer or meet the changes
 * of another phone. The array stored plays the cloud: creating and deleting alter it, and tests
 * also alter it directly to act as another phone. Because setUp has already loaded once, whatever
 * a test adds to stored afterwards is unknown to the service until its next load.
 */
import { TestBed } from '@angular/core/testing';
import { defer, NEVER, of } from 'rxjs';
import type { NotificationSubscription } from '../../cloud/models/notification-subscription';
import { PersonApi } from '../../cloud/services';
import { NullDevicePlugin } from '../../core/platform/plugins/device';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { englishTexts } from '../../ui/language/english.testing';
import { NotificationProtocol } from '../models/notification-kinds';
import { AccountNotificationManagerService } from './account-notification-manager.service';
import { PushService } from './push.service';

const { email, push } = NotificationProtocol;
type Stored = Partial<NotificationSubscription>;

async function setUp(...stored: Stored[]) {
  // Kept as a mutable object, so that a test can sign in somebody else by writing personId.
  const account = { personId: 1 };
  const api = {
    // The copy keeps the service from sharing records with stored, so a change there shows only
    // after another load.
    findById: () => defer(async () => ({ notificationSubscriptions: structuredClone(stored) })),
    createNotificationSubscriptions: vi.fn((_: number, fields: Stored) => {
      stored.push({ ...fields, id: 50 });
      return of({ ...fields, id: 50 });
    }),
    destroyByIdNotificationSubscriptions: vi.fn((_: number, id: number) => {
      // Empties and refills the same array, because the tests hold on to the one that setUp
      // returned.
      stored.splice(0, Infinity, ...stored.filter((each) => each.id !== id));
      return of({});
    }),
    // An id that is gone rejects with a 404, as looking up a deleted record would.
    findByIdNotificationSubscriptions: (_: number, id: number) =>
      defer(async () => stored.find((each) => each.id === id) ?? Promise.reject({ statusCode: 404 })),
  };
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: AccountManagerService, useValue: fake<AccountManagerService>(account) },
      { provide: PersonApi, useValue: api },
      { provide: NullDevicePlugin, useValue: fake<NullDevicePlugin>({ uuid: 'this phone' }) },
      ...[AppSessionService, PushService, AlertDialogManagerService].map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const notifications = TestBed.inject(AccountNotificationManagerService);
  await notifications.loadNotificationsAndTriggers();
  return { notifications, api, stored, account };
}

describe('subscriptions', () => {
  // The appId has to equal the build's app_notification_id, or none of these records would match a
  // switch.
  const own = { id: 1, appId: 'VANTRA_WIFI', deviceId: 'this phone' };
  afterEach(() => vi.useRealTimers());

  it.each<[string, NotificationProtocol, Stored, boolean]>([
    ['mail from another phone counts', email, { deviceId: 'other' }, true],
    ['mail of another app does not', email, { appId: 'OTHER' }, false],
    ['push of this phone counts', push, {}, true],
    ['push of another phone does not', push, { deviceId: 'other' }, false],
  ])('%s', async (_, protocol, fields, isOn) => {
    const { notifications } = await setUp({ ...own, protocol, ...fields });
    expect(notifications.containsSubscriptionType(protocol)).toBe(isOn);
  });

  it('an "off" during the create deletes the record that the create made', async () => {
    const { notifications, api, stored } = await setUp();
    const on = notifications.performPendingSubscriptionChange(email, true);
    // Waits only until the create has reached the fake cloud, not for the whole change, so that
    // the "off" comes while the first save is still under way.
    await vi.waitUntil(() => stored.length, { interval: 0 });
    await Promise.all([on, notifications.performPendingSubscriptionChange(email, false)]);
    // One delete, for person 1 and record 50, shows that the record was made and then removed, not
    // just left out.
    expect([api.destroyByIdNotificationSubscriptions.mock.calls, stored]).toEqual([[[1, 50]], []]);
  });

  it.each([true, false])(
    'a switch that was turned %s without an answer has succeeded, if the cloud says so',
    async (on) => {
      // Turning on starts from no record, turning off from one that matches.
      const { notifications, api, stored } = await setUp(...(on ? [] : [{ ...own, protocol: email }]));
      vi.useFakeTimers();
      // The record is stored but NEVER withholds the reply, so the service can learn of its
      // success only by looking.
      api.createNotificationSubscriptions.mockImplementation((_, fields) => (stored.push({ ...fields, id: 2 }), NEVER));
      api.destroyByIdNotificationSubscriptions.mockImplementation(() => (stored.pop(), NEVER));
      // Both must run together: the change can't settle until the fake clock has moved past its
      // waiting time.
      await Promise.all([notifications.performPendingSubscriptionChange(email, on), vi.advanceTimersByTimeAsync(5000)]);
      expect(notifications.containsSubscriptionType(email)).toBe(on);
    },
  );

  it('the next person has none of them', async () => {
    const { notifications, account } = await setUp({ ...own, protocol: email });
    // No load follows. The new personId alone makes the service start an empty set of records,
    // which reads "off".
    account.personId = 2;
    expect(notifications.containsSubscriptionType(email)).toBe(false);
  });

  it.each<[string, (notifications: AccountNotificationManagerService) => Promise<void>]>([
    ['an "off"', (notifications) => notifications.performPendingSubscriptionChange(email, false)],
    ['a reset', (notifications) => notifications.resetAll()],
  ])('%s leaves none that another phone has made since', async (_, change) => {
    const { notifications, stored } = await setUp({ ...own, protocol: email });
    // Added after the load in setUp, so only a load made by the change itself can reveal it.
    stored.push({ ...own, id: 2, protocol: email });
    await change(notifications);
    expect(stored).toEqual([]);
  });

  it('a reset goes on past a record that another phone has deleted', async () => {
    const { notifications, api, stored } = await setUp({ ...own, protocol: email }, { ...own, id: 2, protocol: push });
    // Only the first delete fails; later ones go back to the implementation from setUp.
    api.destroyByIdNotificationSubscriptions.mockReturnValueOnce(defer(() => Promise.reject({ statusCode: 404 })));
    const reset = notifications.resetAll();
    // The reset has asked for its list by now, so it still tries to delete the record that
    // disappears here.
    stored.shift();
    await reset;
    expect(stored).toEqual([]);
  });

  it('a reset that fails halfway loads what is left', async () => {
    const { notifications, api, stored } = await setUp({ ...own, protocol: email });
    api.destroyByIdNotificationSubscriptions.mockImplementation(() => defer(() => Promise.reject('cut')));
    const reset = notifications.resetAll();
    // Missing from the list that the reset began with. The switch can read "on" below only through
    // the load that follows the failure.
    stored.push({ ...own, id: 2, protocol: push });
    await expect(reset).rejects.toBe('cut');
    expect(notifications.containsSubscriptionType(push)).toBe(true);
  });
});
