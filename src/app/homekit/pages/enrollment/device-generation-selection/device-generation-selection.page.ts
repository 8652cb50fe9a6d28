import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../../core/util/logging';
import { getDeviceIconNameForModel } from '../../../../devices/models/device-icons';
import { getDeviceTypeDisplayName } from '../../../../devices/models/device-models';
import { EnrollmentOptionComponent } from '../../../../enrollment/components/enrollment-option.component';
import { getGenerationOptions, IotSwitchGeneration } from '../../../../enrollment/models/generations';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveHomekitSetupButtonComponent } from '../../../components/leave-homekit-setup-button.component';
import { HomekitEnrollmentContextService } from '../../../services/homekit-enrollment-context.service';
import { HomekitEnrollmentStartupFlowRouterService } from '../../../services/homekit-enrollment-startup-flow-router.service';

const logger = getLoggerForName('HomekitEnrollmentDeviceGenerationSelectionPage');

/** Asks which variant of the chosen kind of device the person holds. */
@Component({
  selector: 'app-homekit-enrollment-device-generation-selection',
  template: `
    <app-wizard-page
      backRoute="/homekit/enrollment/device-type-selection"
      [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate"
    >
      <ion-buttons appLeaveHomekitSetup withoutAsking />
      @for (option of options(); track option.generationType) {
        <app-enrollment-option
          [iconName]="iconName()"
          [name]="kindName() + ' : ' + (option.displayNameKey | translate)"
          [description]="option.possibleModelTypes.join(', ')"
          (choose)="select(option.targetModelType)"
        />
      }
      <ion-button fill="outline" expand="block" color="app-green-base" (click)="onHowToTellTheDifference()">
        {{ 'HOW_CAN_I_TELL_THE_DIFFERENCE' | translate }}
      </ion-button>
    </app-wizard-page>
  `,
  styles: `
    ion-button {
      margin: var(--app-space-5) 0 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentOptionComponent, IonButton, LeaveHomekitSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class HomekitEnrollmentDeviceGenerationSelectionPage {
  private readonly navigation = inject(NavController);
  private readonly context = inject(HomekitEnrollmentContextService);
  private readonly flows = inject(HomekitEnrollmentStartupFlowRouterService);
  private readonly choice = pageAction();

  protected readonly iconName = computed(() => getDeviceIconNameForModel(this.context.preliminaryModelType));
  protected readonly kindName = computed(() => getDeviceTypeDisplayName(this.context.preliminaryModelType));
  protected readonly options = computed(() =>
    getGenerationOptions(this.context.preliminaryModelType, { twoWire: true }).filter(
      ({ generationType }) => generationType !== IotSwitchGeneration.GENERATION_ONE,
    ),
  );

  protected select(model: string): Promise<void> {
    return this.choice.run(() => this.flows.startWizardForModelType(model), {
      failed: (error) => logger.fatal('select() FATAL: ', error),
    });
  }

  protected onHowToTellTheDifference(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/vantra-smart/preflight-help-generation', {
      queryParams: { showGeneralCatalogInfo: true },
    });
  }
}
