/*
 * Shows which light a button toggles and saves a newly chosen one. Both computed values prefer the
 * manager's pending device to the activity already linked to the button, so the page serves a
 * fresh choice as well as a button set up earlier. Loading fetches the linked activity first,
 * because the name depends on it, and with the name the decision to send the user back to the
 * chooser.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButton } from '../../../../cloud/models/iot-button';
import { ActivityManagerService } from '../../../../scenes/services/activity-manager.service';
import { DeviceChoiceService } from '../../../../scenes/services/device-choice.service';
import { ButtonConfigurationSummaryComponent } from '../../../components/button-configuration-summary.component';
import { ButtonPage } from '../../../components/button-page';
import { ReviewDeviceListComponent } from '../../../components/review-device-list.component';

/** Makes a button switch a light on and off. */
@Component({
  selector: 'app-toggle-configuration-summary',
  template: `
    <app-button-configuration-summary
      [button]="button()"
      [section]="'ASSIGNED_DEVICE' | translate | uppercase"
      [backRoute]="wizard + '/' + buttonId"
      [editRoute]="wizard"
      [isIncomplete]="!name()"
      [didFail]="pageLoad.didFail"
      [save]="save"
      (retry)="ionViewWillEnter()"
    >
      @if (name()) {
        <app-review-device-list
          isToggleActivity
          power="ON"
          activityAction="TOGGLE"
          [name]="name()"
          [model]="light()?.model"
          [customType]="light()?.customType"
        />
      }
    </app-button-configuration-summary>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonConfigurationSummaryComponent, ReviewDeviceListComponent, TranslatePipe, UpperCasePipe],
})
export class ToggleConfigurationSummaryPage extends ButtonPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);

  /**
   * With the button's id appended this is also the way back; without it, the way to edit.
   */
  protected readonly wizard = '/new-toggle-wizard';
  /** The one just chosen, else the one that the button toggles. */
  protected readonly light = computed(
    () =>
      this.manager.pendingToggleDevice ??
      this.activities.getActionTargets(this.linkedActivity()?.residentialActions).at(0),
  );
  /**
   * A pending device gives its own name, a saved configuration the name of its activity. While
   * both are missing, the summary counts as incomplete and the device list is left out.
   */
  protected readonly name = computed(() => this.manager.pendingToggleDevice?.name ?? this.linkedActivity()?.name);

  /** Without a new choice the button is as it should be. */
  protected readonly save = async (button: IotButton) => {
    if (this.manager.pendingToggleDevice) await this.manager.saveToggleConfiguration(button);
  };

  protected override async load(button: IotButton): Promise<void> {
    await this.loadLinkedActivity(button);
    // Has to follow loadLinkedActivity(): asked earlier, a button that is already set up could
    // seem to have no name and be sent to the chooser.
    if (!this.name()) await this.chooseAt(this.wizard);
    else await this.choice.ensureDevices(this.linkedActivity()?.residentialActions);
  }
}
