/*
 * Waits for the current home and then lists the kinds of device that can be added. Until the home
 * is there a spinner takes the place of the list, and a failed wait shows a message whose retry
 * calls the entry hook again. Choosing a row hands it to the flow router, which checks whether the
 * variant must be asked for before the wizard starts.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getDeviceIconNameForModel } from '../../../../devices/models/device-icons';
import {
  getDeviceTypeDisplayName,
  IotBridgeModelType,
  IotSwitchModelType,
} from '../../../../devices/models/device-models';
import { EnrollmentOptionComponent } from '../../../../enrollment/components/enrollment-option.component';
import { ListSpinnerComponent } from '../../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { pageLoad } from '../../../../ui/pages/page-load';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';
import { VantraHomeKitAccessoryManagerService } from '../../../services/vantra-home-kit-accessory-manager.service';

/**
 * Builds one row of the list, with name and icon both derived from the model type. A row is
 * enabled unless the caller passes false. The model type is also the key the template tracks rows
 * by, so it must differ from row to row.
 */
const option = (targetModelType: string, enabled = true) => ({
  targetModelType,
  enabled,
  displayName: getDeviceTypeDisplayName(targetModelType),
  iconName: getDeviceIconNameForModel(targetModelType),
});

/** The first step of adding an accessory: its kind. */
@Component({
  selector: 'app-homekit-enrollment-device-type-selection',
  template: `
    <app-wizard-page backRoute="/homekit/landing" [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate">
      <ion-buttons appLeaveHomekitSetup withoutAsking />
      @if (load.didFail) {
        <app-load-failure text="HOMEKIT_LOAD_FAILED" (retry)="ionViewWillEnter()" />
      } @else if (hasHome()) {
        @for (option of options(); track option.targetModelType) {
          <app-enrollment-option
            [iconName]="option.iconName"
            [name]="option.displayName | translate"
            [enabled]="option.enabled"
            (choose)="select(option)"
          />
        }
      } @else {
        <app-list-spinner />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentOptionComponent,
    LeaveHomekitSetupButtonComponent,
    ListSpinnerComponent,
    LoadFailureComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitEnrollmentDeviceTypeSelectionPage {
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  private readonly start = pageAction({ endsWithPage: true });

  protected readonly load = pageLoad();
  /**
   * Nothing on this page sets it back to false, so on a later entry the rows stay visible while
   * the home is awaited again. A failed load still hides them, because the template tests for that
   * first.
   */
  protected readonly hasHome = signal(false);
  /**
   * The order here is the order on the page. The bridge is always listed, but can be chosen only
   * while experimental features are allowed.
   */
  protected readonly options = computed(() => [
    option(IotSwitchModelType.DIMMER_600W),
    option(IotSwitchModelType.SWITCH_15A),
    option(IotSwitchModelType.PLUG_DIMMER),
    option(IotBridgeModelType.STANDARD, this.flows.allowExperimentalFeatures()),
  ]);

  ionViewWillEnter(): Promise<void> {
    // The first function does the waiting and the second takes its result; the home itself is not
    // kept, only the fact that there is one.
    return this.load.run(
      () => this.manager.waitForCurrentHome(),
      () => this.hasHome.set(true),
    );
  }

  protected select(option: { targetModelType: string }): Promise<void> {
    return this.start.run(() => this.flows.startWizardForModelTypeWithGenerationCheck(option));
  }
}
