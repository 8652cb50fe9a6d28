import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { getLoggerForName } from '../../../core/util/logging';
import { getDeviceIconNameForModel } from '../../../devices/models/device-icons';
import { getDeviceTypeDisplayName, isMotionSensorModel } from '../../../devices/models/device-models';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { HcsAppManagerService } from '../../../session/hcs-app-manager.service';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { EnrollmentOptionComponent } from '../../components/enrollment-option.component';
import { LeaveSetupButtonComponent } from '../../components/leave-setup-button.component';
import { EnrollmentGenerationOption, getGenerationOptions } from '../../models/generations';
import { EnrollmentStartupFlowRouterService } from '../../services/enrollment-startup-flow-router.service';
import { VantraSmartEnrollmentContextService } from '../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('EnrollmentDeviceGenerationSelectionPage');

/** Asks which variant of the chosen kind of device the person holds. */
@Component({
  selector: 'app-enrollment-device-generation-selection',
  template: `
    <app-wizard-page backRoute="/enrollment/device-type-selection" [heading]="'WHAT_ARE_YOU_SETTING_UP' | translate">
      <ion-buttons appLeaveSetup />
      @for (option of generationOptions(); track option.generationType) {
        <app-enrollment-option
          [iconName]="iconName()"
          [name]="deviceFriendlyName() + ' : ' + (option.displayNameKey | translate)"
          [description]="getSubModelDescriptionText(option)"
          [enabled]="option.enabled"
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
  imports: [EnrollmentOptionComponent, IonButton, LeaveSetupButtonComponent, TranslatePipe, WizardPageComponent],
})
export class EnrollmentDeviceGenerationSelectionPage {
  private readonly navigation = inject(NavController);
  private readonly account = inject(AccountManagerService);
  private readonly features = inject(HcsAppManagerService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);

  private readonly modelType = signal('');
  protected readonly iconName = computed(() => getDeviceIconNameForModel(this.modelType()));
  protected readonly deviceFriendlyName = computed(() => getDeviceTypeDisplayName(this.modelType()));
  protected readonly generationOptions = computed(() =>
    getGenerationOptions(this.modelType(), { twoWire: this.features.doesUserHave2WireAccess }),
  );

  ionViewWillEnter(): void {
    this.modelType.set(this.context.preliminaryModelType ?? '');
  }

  /** The catalog numbers that an option covers. Only the maker's staff read the motion sensing dimmer's. */
  protected getSubModelDescriptionText({ possibleModelTypes }: EnrollmentGenerationOption): string {
    const namesAll = !buildEnvironment.production || this.account.isInternalUser;
    return possibleModelTypes.filter((model) => namesAll || !isMotionSensorModel(model)).join(', ');
  }

  protected select(modelType: string): void {
    this.flows.startWizardForModelType(modelType).catch((error) => logger.fatal('select() FATAL: ', error));
  }

  protected onHowToTellTheDifference(): Promise<boolean> {
    return this.navigation.navigateForward('/enrollment/vantra-smart/preflight-help-generation');
  }
}
