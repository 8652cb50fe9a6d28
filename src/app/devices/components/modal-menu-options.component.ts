/*
 * Lists the actions for a device as rows and turns a tap on one into an output; the parent does
 * the work. Inputs decide which rows show, except for the settings row, which is there in all
 * cases. The auto-off row is a select: its choices come from the settings service, the current
 * time comes in through `autoOffTime`, and a new one leaves through `autoOffTimeChange`. No copy
 * of it is kept here.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';
import { timerOutline } from 'ionicons/icons';
import { IconComponent } from '../../ui/components/icon.component';
import { DeviceSettingsService } from '../services/device-settings.service';

/** What can be done with a device besides switching it: the rows below the controls of its modal. */
@Component({
  selector: 'app-modal-menu-options',
  template: `
    @if (assignedToRoom()) {
      <ion-item button lines="full" [detail]="false" (click)="removeFromRoom.emit()">
        <app-icon slot="start" name="generic/remove-from-room" />
        <ion-label>{{ 'REMOVE_FROM_ROOM' | translate }}</ion-label>
      </ion-item>
    }
    <ion-item button detail lines="full" (click)="openSettings.emit()">
      <app-icon slot="start" name="settings-outline" />
      <ion-label>{{ 'DEVICE_SETTINGS' | translate }}</ion-label>
    </ion-item>
    @if (isFourButtonController()) {
      <ion-item button detail lines="full" (click)="openButtonReconfiguration.emit()">
        <app-icon slot="start" name="settings-outline" />
        <ion-label>{{ '4BC_RECONFIGURE_BUTTONS.TITLE' | translate }}</ion-label>
      </ion-item>
    }
    @if (showAutoOffTime()) {
      <ion-item lines="full">
        <ion-icon slot="start" aria-hidden="true" [icon]="timerIcon" />
        <ion-select
          interface="action-sheet"
          toggleIcon="arrow-dropdown"
          [interfaceOptions]="{ htmlAttributes: { 'aria-label': 'AUTO_SHUTOFF' | translate } }"
          [label]="'AUTO_SHUTOFF' | translate"
          [cancelText]="'CANCEL' | translate"
          [value]="autoOffTime()"
          (ionChange)="autoOffTimeChange.emit($event.detail.value)"
        >
          @for (option of autoOffTimeOptions; track option.value) {
            <ion-select-option [value]="option.value">{{ option.label }}</ion-select-option>
          }
        </ion-select>
      </ion-item>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ion-icon {
      font-size: 24px;
    }
    /* Where both don't fit on one line, the value stands below. */
    ion-select::part(control) {
      flex-wrap: wrap;
    }
    ion-select::part(container) {
      margin-inline-start: auto;
    }
    ion-select::part(label) {
      max-width: none;
    }
    ion-select::part(text) {
      font: var(--app-type-name);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, IonIcon, IonItem, IonLabel, IonSelect, IonSelectOption, TranslatePipe],
})
export class ModalMenuOptionsComponent {
  /**
   * With `booleanAttribute` the bare attribute counts as true and the string "false" as false, so
   * the flags work in a template with or without a binding.
   */
  readonly assignedToRoom = input(false, { transform: booleanAttribute });
  /**
   * While this is false the whole select is left out, and `autoOffTime` has no effect.
   */
  readonly showAutoOffTime = input(false, { transform: booleanAttribute });
  readonly isFourButtonController = input(false, { transform: booleanAttribute });
  /** seconds */
  readonly autoOffTime = input<number | undefined>(0);

  /**
   * The row stays after a tap until the parent sets `assignedToRoom` to false.
   */
  readonly removeFromRoom = output<void>();
  readonly openSettings = output<void>();
  readonly openButtonReconfiguration = output<void>();
  /**
   * Gives the value of the picked option. The select marks an option as chosen where its value
   * equals `autoOffTime`, so both must be in the same unit; a time that matches no option shows no
   * choice.
   */
  readonly autoOffTimeChange = output<number>();

  /**
   * Asked for once, when the component is created. The labels are printed as the service gives
   * them, with no translate pipe, so an open menu doesn't ask again after a change of language.
   */
  protected readonly autoOffTimeOptions = inject(DeviceSettingsService).getAutoShutOffTimeOptions();
  /**
   * The icon's data itself, bound to `[icon]`, so nothing has to be registered or fetched by name.
   */
  protected readonly timerIcon = timerOutline;
}
