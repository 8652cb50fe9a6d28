import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { presentToast } from '../../../ui/dialogs/present-toast';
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

/** English in every language. */
const descriptions = [
  { type: CustomNotificationTriggerType.ON, header: 'Notify me when there is current draw', side: 'above' },
  { type: CustomNotificationTriggerType.OFF, header: 'Notify me when there is NO current draw', side: 'below' },
];

const thresholds = [0, 0.25, 0.5, 0.75, 1].map((value) => ({ value, label: `${value} Amp` }));
const durations = [
  { value: 60, label: '1 hour' },
  { value: 120, label: '2 hours' },
  { value: 180, label: '3 hours' },
  { value: 360, label: '6 hours' },
  { value: 720, label: '12 hours' },
  { value: 1440, label: '1 day' },
  { value: 10080, label: '1 week' },
];

type TriggerEdit = ChoiceEdit<BreakerCustomNotification>;

/** Alerts for a breaker that draws current for too long, or none. Each change is saved at once. */
@Component({
  selector: 'app-breaker-triggers',
  template: `
    @for (row of rows; track row.type) {
      @let trigger = row.edit.value;
      <section role="group" [attr.aria-label]="row.header">
        <ion-checkbox
          #box
          labelPlacement="end"
          justify="start"
          [checked]="!!trigger.enabled"
          (ionChange)="box.checked = !!trigger.enabled; setEnabled(row.edit, $event.detail.checked)"
        >
          <span [class.off]="!trigger.enabled">{{ row.header }}</span>
        </ion-checkbox>
        <app-choice-field
          [label]="row.side + ' a typical standby value of'"
          [choices]="thresholds"
          [disabled]="!trigger.enabled"
          [value]="trigger.thresholdValue"
          (valueChange)="change(row.edit, { thresholdValue: $event })"
        />
        <app-choice-field
          label="for more than"
          [choices]="durations"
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
      white-space: normal;
    }
    .off {
      color: var(--app-text-soft);
    }
    app-choice-field {
      margin-inline-start: calc(var(--app-space-5) + var(--app-space-4));
    }
  `,
  host: { lang: 'en' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, IonCheckbox],
})
export class BreakerTriggersComponent {
  private readonly page = inject(BreakerPage);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly toasts = inject(ToastController);
  private readonly translations = inject(TranslateService);

  protected readonly thresholds = thresholds;
  protected readonly durations = durations;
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
    const fault = enabled && findTriggerFault({ ...edit.value, position });
    if (!fault) return this.change(edit, { enabled, position });
    await presentToast(this.toasts, this.translations.instant(fault), { position: 'top', duration: 2500 });
  }

  protected change(edit: TriggerEdit, changes: Partial<BreakerCustomNotification>): Promise<void> {
    return edit.choose({ ...edit.value, ...changes }).catch((error) => this.page.reportFailure(error));
  }
}
