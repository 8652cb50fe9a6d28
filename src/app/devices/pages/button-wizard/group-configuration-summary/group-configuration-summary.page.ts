/*
 * Reviews the lights for a button, lets the button be named and saves the result. Newly chosen
 * devices are turned into actions; without any, the actions of the linked activity are used, and
 * the list of lights is derived from whichever applies. Loading sends the user to the wizard when
 * both are empty, and otherwise makes sure of the devices behind the actions.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButton } from '../../../../cloud/models/iot-button';
import { deviceToAction } from '../../../../scenes/models/actions';
import { ActivityManagerService } from '../../../../scenes/services/activity-manager.service';
import { DeviceChoiceService } from '../../../../scenes/services/device-choice.service';
import { InputStackedLabelComponent } from '../../../../ui/components/input-stacked-label.component';
import { ButtonConfigurationSummaryComponent } from '../../../components/button-configuration-summary.component';
import { ButtonPage } from '../../../components/button-page';
import { ReviewDeviceListComponent } from '../../../components/review-device-list.component';

/** Names a button that controls several lights. */
@Component({
  selector: 'app-group-configuration-summary',
  template: `
    <app-button-configuration-summary
      backAsRoot
      [button]="button()"
      [section]="'ASSIGNED_LIGHTS' | translate"
      [editRoute]="wizard"
      [isIncomplete]="!actions().length"
      [didFail]="pageLoad.didFail"
      [save]="save"
      (retry)="ionViewWillEnter()"
    >
      <app-input-stacked-label
        above
        [label]="'BUTTON_NAME' | translate"
        [placeHolder]="button()?.text"
        [(value)]="name"
      />
      @for (light of lights(); track $index) {
        <app-review-device-list
          [name]="light.name"
          [power]="light.power"
          [canSetLevel]="light.canSetLevel"
          [model]="light.model"
          [customType]="light.customType"
          [brightness]="light.brightness"
        />
      }
    </app-button-configuration-summary>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonConfigurationSummaryComponent, InputStackedLabelComponent, ReviewDeviceListComponent, TranslatePipe],
})
export class GroupConfigurationSummaryPage extends ButtonPage {
  private readonly activities = inject(ActivityManagerService);
  private readonly choice = inject(DeviceChoiceService);

  protected readonly wizard = '/new-group-wizard';
  /**
   * Starts with the button's text and can then be edited. When button() changes, the edit gives
   * way to the text of the new value.
   */
  protected readonly name = linkedSignal(() => this.button()?.text ?? '');
  /** Those just chosen, else those of the group that the button controls. */
  protected readonly actions = computed(() => {
    // The two sources are never mixed: with two lights just chosen and three in the linked group,
    // the result is the two. An empty choice counts as none.
    const chosen = this.activities.pendingActivityActions;
    return chosen.length ? chosen.map(deviceToAction) : (this.linkedActivity()?.residentialActions ?? []);
  });
  protected readonly lights = computed(() => this.activities.getActionTargets(this.actions()));

  /**
   * Saves the name as it stands in the field, even if empty; the button's present text is then
   * only the placeholder.
   */
  protected readonly save = (button: IotButton) => this.manager.saveGroupConfiguration(this.name(), button);

  protected override async load(button: IotButton): Promise<void> {
    // Awaited first, as actions() may rest on the linked activity. Checking earlier could send a
    // button that already has a group to the wizard.
    await this.loadLinkedActivity(button);
    // Without actions there is nothing to name or save, so the user chooses lights first.
    if (!this.actions().length) await this.chooseAt(this.wizard);
    else await this.choice.ensureDevices(this.actions());
  }
}
