/*
 * Offers the lights of each room as one radio group and records the picked one as the device to
 * toggle. The choice isn't kept in the page but in the manager, which supplies both the marked row
 * and the condition for going on. The rooms are loaded on the way in, and the icons follow the
 * present power of each device. Unlike the group wizard, this page has no step that clears an
 * earlier choice.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { RoomStructureContext } from '../../../../residences/models/rooms';
import { DeviceChoiceService } from '../../../../scenes/services/device-choice.service';
import { FlexOverlayComponent } from '../../../../ui/components/flex-overlay.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { ButtonPage } from '../../../components/button-page';
import { ChoiceRowComponent } from '../../../components/choice-row.component';
import { DeviceIconComponent } from '../../../components/device-icon.component';
import { isOn } from '../../../models/on-off-state';
import { ButtonHeaderTextPipe } from '../../../pipes/button-header-text.pipe';
import { DeviceDynamicIconStatePipe } from '../../../pipes/device-dynamic-icon-state.pipe';

/** Chooses the light that a button switches on and off. */
@Component({
  selector: 'app-new-toggle-wizard',
  template: `
    <app-wizard-page
      withoutCancel
      [backRoute]="'/button-type-selection/' + buttonId"
      [heading]="button()?.number | buttonHeaderText | uppercase"
      [task]="'CHOOSE_A_LIGHT_TO_TOGGLE' | translate"
      [instruction]="(hasNoChoice ? '4BC_NO_LIGHTS' : 'NEW_TOGGLE_IOT_BUTTON_CONFIGURATION_MESSAGE') | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!manager.pendingToggleDevice"
      (confirm)="navigation.navigateForward(['/toggle-configuration-summary', buttonId])"
    >
      @if (pageLoad.didFail || (pageLoad.isLoading && !rooms().length)) {
        <app-flex-overlay [load]="pageLoad" (retry)="ionViewWillEnter()" />
      }
      <ion-radio-group
        [value]="manager.pendingToggleDevice?.id"
        (ionChange)="setIotSwitchActionToggle($event.detail.value)"
      >
        @for (room of rooms(); track room) {
          <h2>{{ room.roomName }}</h2>
          @for (selection of room.deviceContexts; track selection.device.id) {
            @let device = selection.device;
            <app-choice-row [value]="device.id" [name]="device.name">
              <app-device-icon
                [state]="isOn(device.power) | deviceDynamicIconState"
                [model]="device.model"
                [customType]="device.customType"
              />
            </app-choice-row>
          }
        }
      </ion-radio-group>
    </app-wizard-page>
  `,
  styles: `
    h2 {
      margin: var(--app-space-4) 0 0;
      font: var(--app-type-title);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ButtonHeaderTextPipe,
    ChoiceRowComponent,
    DeviceDynamicIconStatePipe,
    DeviceIconComponent,
    FlexOverlayComponent,
    IonRadioGroup,
    TranslatePipe,
    UpperCasePipe,
    WizardPageComponent,
  ],
})
export class NewToggleWizardModel extends ButtonPage {
  private readonly choice = inject(DeviceChoiceService);

  /**
   * The template can't call an imported function directly, so this makes it available for the icon
   * of each row.
   */
  protected readonly isOn = isOn;
  /**
   * Starts empty rather than undefined. The overlay for loading depends on that: it appears only
   * while there are no rooms, so a second load leaves the list that is already there visible.
   */
  protected readonly rooms = signal<RoomStructureContext[]>([]);

  protected get hasNoChoice(): boolean {
    // Needs a finished load, since the list is empty at first. A room without devices doesn't
    // help: two rooms with none between them still count as no choice.
    return this.pageLoad.isLoaded && !this.rooms().some((room) => room.deviceContexts.length);
  }

  protected override async load(): Promise<void> {
    // Replaces the list in one go after the wait. If loading fails, this line isn't reached and
    // the earlier rooms stay.
    this.rooms.set(await this.choice.loadRooms());
  }

  protected setIotSwitchActionToggle(deviceId: number): void {
    // The radio group reports only an id, so the device is looked up in the session. The assertion
    // relies on the rows showing devices that the session holds; for another id, undefined would
    // be passed on.
    this.manager.updateToggleAction(this.session.iotSwitches.get(deviceId)!);
  }
}
