/*
 * Offers the variants of the model type picked in the previous step and starts the wizard for the
 * chosen one. The option list is worked out from the preliminary model type in the shared context,
 * which therefore has to be set before this page opens. The flow router decides which step
 * follows, while the help link goes straight to a page outside the HomeKit routes.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { GenerationChoiceComponent } from '../../../../enrollment/components/generation-choice.component';
import { getGenerationOptions, IotSwitchGeneration } from '../../../../enrollment/models/generations';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

/** Asks which variant of the chosen kind of device the person holds. */
@Component({
  selector: 'app-homekit-enrollment-device-generation-selection',
  template: `
    <app-wizard-page
      backRoute="/homekit/enrollment/device-type-selection"
      [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate"
    >
      <ion-buttons appLeaveHomekitSetup withoutAsking />
      <app-generation-choice
        [modelType]="context.preliminaryModelType"
        [options]="options()"
        (choose)="select($event)"
        (help)="onHowToTellTheDifference()"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [GenerationChoiceComponent, LeaveHomekitSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class HomekitEnrollmentDeviceGenerationSelectionPage {
  private readonly navigation = inject(NavController);
  protected readonly context = inject(HomekitEnrollmentContextService);
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  private readonly choice = pageAction({ endsWithPage: true });

  /**
   * The list is requested with the two-wire variants included, then every entry of generation one
   * is dropped. If the call gave entries of generation one, generation two and two-wire, the last
   * two would be left to choose from.
   */
  protected readonly options = computed(() =>
    getGenerationOptions(this.context.preliminaryModelType, { twoWire: true }).filter(
      ({ generationType }) => generationType !== IotSwitchGeneration.GENERATION_ONE,
    ),
  );

  /**
   * Receives the model string that the choice component emits, which from here on replaces the
   * preliminary type as the one to set up.
   */
  protected select(model: string): Promise<void> {
    return this.choice.run(() => this.flows.startWizardForModelType(model));
  }

  protected onHowToTellTheDifference(): Promise<boolean> {
    // The help page is shared with the other enrollment flow, so the query parameter tells it to
    // show the general catalog information.
    return this.navigation.navigateForward('/enrollment/vantra-smart/preflight-help-generation', {
      queryParams: { showGeneralCatalogInfo: true },
    });
  }
}
