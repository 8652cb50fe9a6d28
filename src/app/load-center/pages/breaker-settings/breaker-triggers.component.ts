/*
 * Shows two alerts per breaker, one for current above a threshold and one for current below it,
 * and stores each change as it is made. Both rows come from the same description table, and each
 * has an edit that reads its trigger from the panel's live notifications and writes it back into
 * the panel's list. Switching an alert on passes a check first; all other changes go straight to
 * the save. The surrounding page supplies panel and breaker and reports failures.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { pageLanguage } from '../../../core/util/language';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ChoiceFieldComponent } from '../../components/choice-field.component';
import {
  BreakerCustomNotification,
  CustomNotificationTriggerType,
  findTriggerFault,
  getBreakerTrigger,
  withBreakerTrigger,
} from '../../models/breaker-triggers';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { BreakerPage } from './breaker-page';

/**
 * The type selects which stored trigger a row edits, and the template tracks rows by it, so it has
 * to be unique here.
 */
const descriptions = [
  { type: CustomNotificationTriggerType.ON, header: 'NOTIFY_OF_CURRENT', side: 'ABOVE_STANDBY_VALUE' },
  { type: CustomNotificationTriggerType.OFF, header: 'NOTIFY_OF_NO_CURRENT', side: 'BELOW_STANDBY_VALUE' },
];

/**
 * In amperes, as the label built from them says.
 */
const thresholds = [0, 0.25, 0.5, 0.75, 1];
/**
 * In minutes: 60 is one hour, 1440 one day, and 10080 is 7 times 1440.
 */
const durations = [
  { value: 60, label: 'ONE_HOUR' },
  { value: 120, label: 'TWO_HOURS' },
  { value: 180, label: 'THREE_HOURS' },
  { value: 360, label: 'SIX_HOURS' },
  { value: 720, label: 'TWELVE_HOURS' },
  { value: 1440, label: 'ONE_DAY' },
  { value: 10080, label: 'ONE_WEEK' },
];

type TriggerEdit = ChoiceEdit<BreakerCustomNotification>;

/** Alerts for a breaker that draws current for too long, or none. Each change is saved at once. */
@Component({
  selector: 'app-breaker-triggers',
  template: `
    @for (row of rows; track row.type) {
      @let trigger = row.edit.value;
      <section role="group" [attr.aria-label]="row.header | translate">
        <ion-checkbox
          #box
          labelPlacement="end"
          justify="start"
          [checked]="!!trigger.enabled"
          (ionChange)="box.checked = !!trigger.enabled; setEnabled(row.edit, $event.detail.checked)"
        >
          <span [class.off]="!trigger.enabled">{{ row.header | translate }}</span>
        </ion-checkbox>
        <app-choice-field
          [label]="row.side | translate"
          [choices]="thresholds()"
          [disabled]="!trigger.enabled"
          [value]="trigger.thresholdValue"
          (valueChange)="change(row.edit, { thresholdValue: $event })"
        />
        <app-choice-field
          [label]="'FOR_MORE_THAN' | translate"
          [choices]="durations()"
          [disabled]="!trigger.enabled"
          [value]="trigger.thresholdDuration"
          (valueChange)="change(row.edit, { thresholdDuration: $event })"
        />
      </section>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--app-space-4);
    }
    section {
      display: grid;
      gap: var(--app-space-2);
    }
    ion-checkbox {
      padding-block: var(--app-space-2);
    }
    span {
      font: var(--app-type-row);
    }
    .off {
      color: var(--app-text-soft);
    }
    app-choice-field {
      margin-inline-start: calc(var(--app-space-5) + var(--app-space-4));
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, IonCheckbox, TranslatePipe],
})
export class BreakerTriggersComponent {
  private readonly page = inject(BreakerPage);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly toasts = inject(ToastController);
  private readonly translate = injectTranslate();

  /**
   * Only the label is localized, so 0.5 may read "0,5" in a language with a decimal comma while
   * the stored value stays the number.
   */
  protected readonly thresholds = computed(() =>
    thresholds.map((value) => ({
      value,
      label: this.translate('AMPERES', { value: value.toLocaleString(pageLanguage()) }),
    })),
  );
  protected readonly durations = computed(() =>
    durations.map(({ value, label }) => ({ value, label: this.translate(label) })),
  );
  /**
   * Built once, though its values stay live: the first function reads the page's signals whenever
   * it is called. The second passes on a function that puts one trigger into the list it is given,
   * not a finished list captured here that could overwrite the other alert.
   */
  protected readonly rows = descriptions.map((description) => ({
    ...description,
    edit: new ChoiceEdit(
      () => getBreakerTrigger(this.page.panel()?.customNotifications, this.page.breakerId(), description.type),
      (trigger) =>
        this.manager.changeCustomNotifications(this.page.panelId(), (list) => withBreakerTrigger(list, trigger)),
    ),
  }));

  protected async setEnabled(edit: TriggerEdit, enabled: boolean): Promise<void> {
    const position = this.page.breaker()?.position;
    // Only switching on is checked, against the stored trigger combined with the breaker's present
    // position. Switching off gives false here and therefore always goes through.
    const fault = enabled && findTriggerFault({ ...edit.value, position });
    // The position is written along with the flag, so the trigger holds the place the breaker had
    // when it was last switched. Changes of threshold or duration leave the stored position as it
    // is.
    if (!fault) return this.change(edit, { enabled, position });
    // Nothing is saved in this case. The template has already set the checkbox back to the stored
    // state, so the message is all that is left to do.
    await presentToast(this.toasts, this.translate(fault), { position: 'top', duration: 2500 });
  }

  protected change(edit: TriggerEdit, changes: Partial<BreakerCustomNotification>): Promise<void> {
    // The edit takes a whole trigger, so the change is merged over the current one: choosing 120
    // on a trigger with 0.5 and 60 saves 0.5 and 120, with its other members unchanged.
    return this.page.orReport(edit.choose({ ...edit.value, ...changes }));
  }
}
