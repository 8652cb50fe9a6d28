import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { isMotionSensorModel } from '../../../devices/models/device-models';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { HcsAppManagerService } from '../../../session/hcs-app-manager.service';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { pageAction } from '../../../ui/pages/page-action';
import { GenerationChoiceComponent } from '../../components/generation-choice.component';
import { LeaveSetupButtonComponent } from '../../components/leave-setup-button.component';
import { getGenerationOptions } from '../../models/generations';
import { EnrollmentStartupFlowRouterService } from '../../services/enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentContextService } from '../../services/vantra-smart-enrollment-context.service';

/** Asks which variant of the chosen kind of device the person holds. */
@Component({
  selector: 'app-enrollment-device-generation-selection',
  template: `
    <app-wizard-page backRoute="/enrollment/device-type-selection" [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate">
      <ion-buttons appLeaveSetup />
      <app-generation-choice
        [modelType]="modelType()"
        [options]="generationOptions()"
        (choose)="select($event)"
        (help)="navigation.navigateForward('/enrollment/vantra-smart/preflight-help-generation')"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [GenerationChoiceComponent, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class EnrollmentDeviceGenerationSelectionPage {
  protected readonly navigation = inject(NavController);
  private readonly account = inject(AccountManagerService);
  private readonly features = inject(HcsAppManagerService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly start = pageAction({ endsWithPage: true });

  protected readonly modelType = signal('');
  /** Only the maker's staff read the catalog number of the motion sensing dimmer. */
  protected readonly generationOptions = computed(() => {
    const namesAll = !buildEnvironment.production || this.account.isInternalUser;
    return getGenerationOptions(this.modelType(), { twoWire: this.features.doesUserHave2WireAccess }).map((option) => ({
      ...option,
      possibleModelTypes: option.possibleModelTypes.filter((model) => namesAll || !isMotionSensorModel(model)),
    }));
  });

  ionViewWillEnter(): void {
    this.modelType.set(this.context.preliminaryModelType ?? '');
  }

  protected select(modelType: string): Promise<void> {
    return this.start.run(() => this.flows.startWizardForModelType(modelType));
  }
}
