/*
 * Lets the user pick lights by room and hands them on in the chosen states. Entering empties the
 * page's rooms and the pending actions before the load begins; the load prepares the selections
 * and puts them in place only at the end. From these the page derives copies of the selected
 * devices, which enable the confirm button and are given to both services before the summary
 * opens.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RoomStructureContext } from '../../../../residences/models/rooms';
import { ActivityManagerService } from '../../../../scenes/services/activity-manager.service';
import { DeviceChoiceService } from '../../../../scenes/services/device-choice.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { ButtonPage } from '../../../components/button-page';
import { DeviceChoiceComponent } from '../../../components/device-choice.component';
import { fromBoolean, isOn } from '../../../models/on-off-state';
import { ButtonHeaderTextPipe } from '../../../pipes/button-header-text.pipe';

/** Chooses the lights that a button controls, and the state that each gets. Begins anew whenever it is shown. */
@Component({
  selector: 'app-new-group-wizard',
  template: `
    <app-wizard-page
      withoutCancel
      [backRoute]="'/button-type-selection/' + buttonId"
      [heading]="button()?.number | buttonHeaderText | uppercase"
      [task]="'CHOOSE_LIGHTS_TO_CONTROL' | translate"
      [instruction]="(hasNoChoice ? '4BC_NO_LIGHTS' : '4BC_CONTROL_GROUP_DESCRIPTION') | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!lights().length"
      (confirm)="onNext()"
    >
      <app-device-choice onlyDevices [rooms]="rooms()" [didFail]="pageLoad.didFail" (retry)="ionViewWillEnter()" />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonHeaderTextPipe, DeviceChoiceComponent, TranslatePipe, UpperCasePipe, WizardPageComponent],
})
export class NewGroupWizardPage extends ButtonPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);

  /**
   * Undefined means not loaded yet, whereas an empty array means loaded without rooms. The derived
   * list treats both as no lights.
   */
  protected readonly rooms = signal<RoomStructureContext[] | undefined>(undefined);
  /** Copies of the chosen devices in the state that the button shall give them. */
  protected readonly lights = computed(() =>
    (this.rooms() ?? [])
      .flatMap((room) => room.deviceContexts)
      .filter(({ isSelected }) => isSelected)
      .map(({ device, isOn, brightness }) => ({ ...device, power: fromBoolean(isOn), brightness })),
  );

  protected get hasNoChoice(): boolean {
    // Rooms without devices don't count as a choice, so three empty rooms still bring up the
    // message that there are no lights.
    return this.pageLoad.isLoaded && !this.rooms()?.some((room) => room.deviceContexts.length);
  }

  override ionViewWillEnter(): Promise<void> {
    this.rooms.set(undefined);
    // Without this, the group summary would prefer the actions of an earlier pass to those of the
    // linked group. It has to happen before the load, not after, so that nothing old remains while
    // the rooms are fetched.
    this.activities.clearPendingActivityActions();
    return super.ionViewWillEnter();
  }

  protected override async load(): Promise<() => void> {
    const rooms = await this.choice.loadRooms();
    // A light begins in the state that it is in now.
    for (const selection of rooms.flatMap((room) => room.deviceContexts)) selection.isOn = isOn(selection.device.power);
    // The rooms are set when this function is called, by which time each selection has its
    // starting power.
    return () => this.rooms.set(rooms);
  }

  protected async onNext(): Promise<void> {
    // The services get copies: a light that is off now, but chosen as on at brightness 40, is
    // passed on as on with 40 while its record stays off. The summary reads these pending actions,
    // so they are set before navigating.
    this.activities.setUpdatedActivityActions(this.lights());
    this.manager.setPendingActivityModelDevices(this.lights());
    await this.navigation.navigateForward(['/group-configuration-summary', this.buttonId]);
  }
}
