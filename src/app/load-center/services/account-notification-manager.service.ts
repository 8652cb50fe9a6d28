/*
 * Presents a person's notification subscriptions and triggers as on/off switches and keeps them in
 * step with the cloud. A switch is on if a matching record exists, and a ChoiceEdit stands between
 * that and the wish while a save runs. Turning on creates a record if a fresh load shows no match;
 * turning off deletes all matches. A count of writes lets a load notice that it was overtaken and
 * start again. Until the first load the tables are empty, so the switches read "off".
 */
import { inject, Injectable } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { cloudCall, replyOrFound } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import type { NotificationSubscription } from '../../cloud/models/notification-subscription';
import type { NotificationTrigger } from '../../cloud/models/notification-trigger';
import { PersonApi } from '../../cloud/services';
import { NullDevicePlugin } from '../../core/platform/plugins/device';
import { mapAsync, regardless } from '../../core/util/async';
import { ChoiceEdit } from '../../core/util/choice-edit';
import { assert } from '../../core/util/errors';
import { PivotMap } from '../../core/util/pivot-map';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { NotificationProtocol, NotificationTriggerEvent } from '../models/notification-kinds';
import { PushService } from './push.service';

const appId = buildEnvironment.app_notification_id;

/** All that one person has in one cloud, of every app, phone and residence. */
class PersonNotifications {
  readonly subscriptions = new PivotMap<NotificationSubscription>();
  readonly triggers = new PivotMap<NotificationTrigger>();
  /** By what each switches. */
  readonly switches = new Map<string, ChoiceEdit<boolean>>();
  /**
   * Goes up after each create or delete that went through. A load compares it before and after its
   * call.
   */
  writes = 0;

  constructor(readonly personId: number) {}
}

/** What makes a switch read "on", and how such a record comes and goes. */
interface Kind<T> {
  table: PivotMap<T & object>;
  matches(record: T): boolean;
  create(): Promise<T>;
  destroy(id: number): Promise<void>;
}

/** Where the cloud notifies the signed-in person (subscriptions), and of what (triggers). */
@Injectable({ providedIn: 'root' })
export class AccountNotificationManagerService {
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly api = inject(PersonApi);
  private readonly device = inject(NullDevicePlugin);
  private readonly push = inject(PushService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly translate = injectTranslate();
  private held?: { owner: string; records: PersonNotifications };

  async loadNotificationsAndTriggers(): Promise<void> {
    // Taken once, so that an answer arriving after a change of person still goes into the tables
    // of the person it was asked for.
    const { own } = this;
    const writesBefore = own.writes;
    const include = ['notificationSubscriptions', 'notificationTriggers'];
    const person: {
      id: number;
      notificationSubscriptions?: NotificationSubscription[];
      notificationTriggers?: NotificationTrigger[];
    } = await cloudCall(this.api.findById(own.personId, { include }));
    // The answer may be older than a switch that was saved meanwhile.
    if (own.writes !== writesBefore) return this.loadNotificationsAndTriggers();
    own.subscriptions.resetMany(person.notificationSubscriptions);
    own.triggers.resetMany(person.notificationTriggers);
  }

  /** While a change is being saved, what was wished. */
  containsSubscriptionType(protocol: NotificationProtocol): boolean {
    return this.subscriptionSwitch(protocol).value;
  }

  /** For the chosen residence. */
  containsTriggerType(event: NotificationTriggerEvent): boolean {
    return this.triggerSwitch(event).value;
  }

  performPendingSubscriptionChange(protocol: NotificationProtocol, enabled: boolean): Promise<void> {
    return this.subscriptionSwitch(protocol).choose(enabled);
  }

  performPendingTriggerChange(event: NotificationTriggerEvent, enabled: boolean): Promise<void> {
    return this.triggerSwitch(event).choose(enabled);
  }

  promptResetAllNotificationsDialog(): Promise<boolean> {
    // The roles are easily mistaken: 'delete' belongs to the reset and is the one named to the
    // dialog, while 'confirm' belongs to Cancel. Nothing is reset here; that takes a call of
    // resetAll.
    const buttons = [
      { text: this.translate('RESET_ALL'), role: 'delete' },
      { text: this.translate('CANCEL'), role: 'confirm' },
    ];
    const [header, subHeader] = ['ARE_YOU_SURE', 'RESET_NOTIFICATIONS_WARNING'].map((key) => this.translate(key));
    return this.alerts.showConfirmationDialog({ header, subHeader, buttons }, 'delete');
  }

  /** Also those of the person's other phones, apps and residences. */
  async resetAll(): Promise<void> {
    const { own } = this;
    // Only records in the tables get deleted, so those that other phones made since the last load
    // have to be fetched first.
    await this.loadNotificationsAndTriggers();
    try {
      // Subscriptions go first; if one of them can't be deleted, the triggers aren't attempted.
      await this.remove(own, own.subscriptions, own.subscriptions.values(), (id) => this.destroySubscription(own, id));
      await this.remove(own, own.triggers, own.triggers.values(), (id) => this.destroyTrigger(own, id));
    } finally {
      // Runs after success and failure alike, so that the switches show what is really left when
      // the reset stops halfway.
      await regardless(this.loadNotificationsAndTriggers());
    }
  }

  private get own(): PersonNotifications {
    // Needs a signed-in person; the exclamation mark only quiets the type check.
    const personId = this.account.personId!;
    const owner = `${CloudApiSettings.getPath()} ${personId}`;
    // Another person or another cloud path starts an empty set. Only one set is held, so going
    // back to the former person starts empty as well and needs a load.
    if (this.held?.owner !== owner) this.held = { owner, records: new PersonNotifications(personId) };
    return this.held.records;
  }

  /** Mail and SMS are the same on every phone; push is each phone's own. */
  private subscriptionSwitch(protocol: NotificationProtocol): ChoiceEdit<boolean> {
    const { own } = this;
    const deviceId = this.device.uuid;
    const isPush = protocol === NotificationProtocol.push;
    return this.switchOf<NotificationSubscription>(protocol, {
      table: own.subscriptions,
      matches: (each) => each.protocol === protocol && each.appId === appId && (!isPush || each.deviceId === deviceId),
      create: async () => {
        // The token is fetched only when a push record is about to be created; reading the switch
        // doesn't ask for it.
        const deviceToken = isPush ? await this.push.getPushRegistrationToken() : null;
        const phone = { deviceId, deviceToken, deviceType: 'android', appBundleId: buildEnvironment.bundle_id };
        return cloudCall(this.api.createNotificationSubscriptions(own.personId, { protocol, appId, ...phone }));
      },
      destroy: (id) => this.destroySubscription(own, id),
    });
  }

  private triggerSwitch(event: NotificationTriggerEvent): ChoiceEdit<boolean> {
    const { own } = this;
    const { personId } = own;
    const residenceId = this.session.residenceId!;
    // The residence belongs in the key, because one event has a state and a pending wish of its
    // own in each residence.
    return this.switchOf<NotificationTrigger>(`${event} ${residenceId}`, {
      table: own.triggers,
      matches: (each) => each.event === event && each.residenceId === residenceId,
      create: () => cloudCall(this.api.createNotificationTriggers(personId, { personId, residenceId, event, appId })),
      destroy: (id) => this.destroyTrigger(own, id),
    });
  }

  private switchOf<T extends { id?: number }>(key: string, kind: Kind<T>): ChoiceEdit<boolean> {
    const { own } = this;
    if (!own.switches.has(key)) {
      // Only the first kind given for a key is kept, in these closures; those of later calls go
      // unused. So the key must name everything that can vary in matches for one person.
      const isOn = () => kind.table.some(kind.matches);
      own.switches.set(key, new ChoiceEdit(isOn, (enabled) => this.store(own, kind, enabled)));
    }
    return own.switches.get(key)!;
  }

  private async store<T extends { id?: number }>(own: PersonNotifications, kind: Kind<T>, enabled: boolean) {
    await this.loadNotificationsAndTriggers(); // other phones switch them too
    // The load above fills the tables of whoever is signed in now, while kind.table belongs to the
    // person whose switch this is. Going on with the two mixed would decide from outdated records.
    assert(own === this.own, 'another person has signed in');
    const existing = kind.table.filter(kind.matches);
    // There may be several matches, such as one from each phone, and a single one left over would
    // keep the switch on.
    if (!enabled) return this.remove(own, kind.table, existing, kind.destroy);
    // Already on, perhaps through another phone; creating again would add a duplicate.
    if (existing.length) return;
    const findCreated = async () => {
      await this.loadNotificationsAndTriggers();
      return kind.table.find(kind.matches);
    };
    // If the create brings no answer, findCreated loads again and looks for a match, so a record
    // that was made after all still counts as success.
    kind.table.upsert(await replyOrFound(kind.create(), findCreated));
    // A load that began at 3 writes and ends at 4 starts over, where its older answer would drop
    // the new record from the table.
    own.writes++;
  }

  private async remove<T extends { id?: number }>(
    own: PersonNotifications,
    table: PivotMap<T>,
    records: T[],
    destroy: (id: number) => Promise<void>,
  ): Promise<void> {
    await mapAsync(records, async ({ id }) => {
      // The cloud comes first: if this fails, the record stays in the table and its switch still
      // reads "on". Each success is counted by itself, so a removal that stops partway still makes
      // an overlapping load start over.
      await destroy(id!);
      table.delete(id);
      own.writes++;
    });
  }

  private destroySubscription({ personId }: PersonNotifications, id: number): Promise<void> {
    // Passed on as a function, so the lookup isn't made before the delete has been requested.
    const find = () => this.api.findByIdNotificationSubscriptions(personId, id);
    return deleteAndMakeSure(this.api.destroyByIdNotificationSubscriptions(personId, id), find);
  }

  private destroyTrigger({ personId }: PersonNotifications, id: number): Promise<void> {
    const find = () => this.api.findByIdNotificationTriggers(personId, id);
    return deleteAndMakeSure(this.api.destroyByIdNotificationTriggers(personId, id), find);
  }
}
