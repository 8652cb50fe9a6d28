import { booleanAttribute, ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';

export interface SelectOption {
  value: unknown;
  label: string;
}

/** A setting with a fixed list of values. */
@Component({
  selector: 'app-advanced-settings-device-options-select',
  template: `
    <div class="label">{{ label() }}</div>
    @if (description()) {
      <div class="description">{{ description() }}</div>
    }
    @if (options(); as options) {
      <ion-select
        interface="action-sheet"
        [interfaceOptions]="{ htmlAttributes: { 'aria-label': label() } }"
        [aria-label]="label()"
        [cancelText]="'CANCEL' | translate"
        [disabled]="disabled()"
        [value]="value()"
        (ionChange)="value.set($event.detail.value)"
      >
        @for (option of options; track option.label) {
          <ion-select-option [value]="option.value">{{ option.label }}</ion-select-option>
        }
      </ion-select>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: var(--app-space-2) var(--app-gutter);
    }
    .label {
      font: var(--app-type-row);
    }
    .description {
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
    ion-select {
      min-height: 50px;
      margin-top: 6px;
      padding: 0 14px;
      font: var(--app-type-row);
      background: var(--app-well);
      border-radius: var(--app-radius-control);
      box-shadow: inset 0 0 0 1px var(--app-edge);

      &::part(container),
      &::part(text) {
        flex: 1;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonSelect, IonSelectOption, TranslatePipe],
})
export class AdvancedSettingsDeviceOptionsSelectComponent {
  readonly label = input('Option');
  readonly description = input<string | null | undefined>('');
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly value = model<any>();
  readonly options = input<readonly SelectOption[] | null | undefined>([]);
}
