/*
 * Switches the account's notification channels and trigger events on and off, and edits the phone
 * number that text messages depend on. Two constant tables supply the rows, while the on or off
 * state is read from the notification service. Changes go through the page's orReport(), so a
 * failed one is alerted there. The parent page shows this tab once the notifications are loaded,
 * whether or not the panel itself is, so nothing here may count on a panel row.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { pageAction } from '../../../ui/pages/page-action';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { SwitchRowComponent } from '../../components/switch-row.component';
import { NotificationProtocol as Protocol, NotificationTriggerEvent as Event } from '../../models/notification-kinds';
import { AccountNotificationManagerService } from '../../services/account-notification-manager.service';
import { PanelSettings } from './panel-settings';

/**
 * Rows in the order shown. Labels and notes are translation keys, and a row without a note gets an
 * empty one in the template. Protocol and Event are import aliases; within this module Event hides
 * the browser's global type of that name.
 */
const channels = [
  { protocol: Protocol.email, label: 'EMAIL' },
  { protocol: Protocol.push, label: 'ENABLE_PUSH_NOTIFICATIONS' },
  { protocol: Protocol.sms, label: 'ENABLE_SMS_NOTIFICATIONS', note: 'ENABLE_SMS_NOTIFICATIONS_BREAKER_MSG' },
];

/**
 * The template also tracks rows by their event, so an event may appear here once only.
 */
const events = [
  { event: Event.breakerOverVoltage, label: 'HIGH_VOLTAGE', note: 'GREATER_THAN_132V' },
  { event: Event.breakerUnderVoltage, label: 'LOW_VOLTAGE', note: 'LESS_THAN_102V' },
  { event: Event.breakerOverCurrent, label: 'HIGH_CURRENT', note: 'HIGH_CURRENT_PERCENTAGE_RATING' },
  { event: Event.breakerTrip, label: 'BREAKER_TRIP' },
  { event: Event.breakerFail, label: 'BREAKER_SELF_TEST_FAILURE' },
  { event: Event.breakerNotCommunicating, label: 'BREAKER_NOT_COMMUNICATING' },
];

/** With the country code. */
const PHONE_LENGTH = 11;

/** Where the person is notified, and of which events of the home's panels. */
@Component({
  selector: 'app-panel-notifications-tab',
  template: `
    <div class="form">
      <h2>{{ 'DELIVER_NOTIFICATIONS_VIA' | translate }}</h2>
      <div>
        @for (row of channels(); track row.protocol) {
          <app-switch-row
            [label]="row.label | translate"
            [note]="row.note ? (row.note | translate) : ''"
            [isOn]="notifications.containsSubscriptionType(row.protocol)"
            [disabled]="row.protocol === 'sms' && !account.phoneNumber"
            (isOnChange)="setChannel(row.protocol, $event)"
          />
        }
      </div>
      <app-input-stacked-label
        appBlurOnEnterKey
        inputType="tel"
        autocomplete="tel"
        [label]="'PHONE' | translate"
        [placeHolder]="'PHONE' | translate"
        [value]="typedPhone() ?? phone.value"
        (valueChange)="typedPhone.set($event)"
        (blur)="savePhone()"
      />

      <h2>{{ 'DELIVER_NOTIFICATIONS_FOR' | translate }}</h2>
      <div>
        @for (row of events; track row.event) {
          <app-switch-row
            [label]="row.label | translate"
            [note]="row.note ? (row.note | translate) : ''"
            [isOn]="notifications.containsTriggerType(row.event)"
            (isOnChange)="page.orReport(notifications.performPendingTriggerChange(row.event, $event))"
          />
        }
      </div>
      <ion-button fill="outline" color="app-red-base" (click)="resetAll()">{{ 'RESET_ALL' | translate }}</ion-button>
    </div>
  `,
  styleUrl: '../settings-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BlurOnEnterKeyDirective, InputStackedLabelComponent, IonButton, SwitchRowComponent, TranslatePipe],
})
export class PanelNotificationsTabComponent {
  protected readonly notifications = inject(AccountNotificationManagerService);
  protected readonly account = inject(AccountManagerService);
  protected readonly page = inject(PanelSettings);
  private readonly view = inject(WebappViewStateService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly action = pageAction();

  protected readonly events = events;
  /**
   * The push row is left out for accounts that are not alpha users; email and SMS remain for
   * everyone. The bare name channels inside the function is the constant above, not this field.
   */
  protected readonly channels = computed(() =>
    channels.filter(({ protocol }) => protocol !== Protocol.push || this.account.isAlphaUser),
  );
  /**
   * Undefined while the field is untouched, which lets the template show the stored number. An
   * emptied field is '' and stays empty, because ?? replaces only null and undefined.
   */
  protected readonly typedPhone = signal<string | undefined>(undefined);
  /**
   * The stored number lives in the account's attributes, not with the panel, so a change holds for
   * all of the person's panels.
   */
  protected readonly phone = new ChoiceEdit(
    () => this.account.phoneNumber,
    (phone) => this.account.patchAttributes({ phone }),
  );

  protected setChannel(protocol: Protocol, isOn: boolean): Promise<unknown> {
    // In the web app a push switch moved either way brings up an alert, and no change is sent. The
    // SMS switch needs no such test here, as the template disables it while the account has no
    // phone number.
    if (protocol === Protocol.push && this.view.isWebappActive) return this.alerts.showPushUnavailableErrorAlert();
    return this.page.orReport(this.notifications.performPendingSubscriptionChange(protocol, isOn));
  }

  /**
   * Runs whenever the field loses focus, even if nothing was typed; the stored number is then
   * checked and chosen again. The check counts characters: a ten-digit number without its country
   * code is refused, and so is one of eleven digits with a leading plus, which makes twelve.
   */
  protected savePhone(): Promise<unknown> {
    const phone = this.typedPhone() ?? this.phone.value;
    // Has to come after the read above and before the length check: a refused number is thereby
    // dropped, and the field shows the stored one again.
    this.typedPhone.set(undefined);
    if (phone.length !== PHONE_LENGTH) return this.alerts.showInvalidPhoneErrorAlert();
    return this.page.orReport(this.phone.choose(phone));
  }

  protected resetAll(): Promise<void> {
    // Unlike the single switches, this does not go through orReport(): it needs the confirmation
    // dialog first, so it runs as an action of this tab and passes failures to the page itself.
    return this.action.runCovered(() => this.notifications.resetAll(), {
      confirm: () => this.notifications.promptResetAllNotificationsDialog(),
      failed: (error) => this.page.reportFailure(error),
    });
  }
}
