/*
 * Collects the name, size and orientation of a new panel and then decides whether the wizard goes
 * on over Bluetooth or over Wi-Fi. The form writes straight into the attributes held by the
 * enrollment utility service, so nothing has to be copied when the person confirms. Confirming
 * switches the enrollment API to Bluetooth, asks whether such a connection is available, and opens
 * either the power-cycle page or the Wi-Fi settings page. A blank name, or one made only of
 * spaces, keeps the confirm button disabled.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../../environments/build';
import { getLoggerForName } from '../../../../core/util/logging';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { Choice, ChoiceFieldComponent, plainChoices } from '../../../../load-center/components/choice-field.component';
import {
  getPanelOrientationOptions,
  getPanelSizeOptions,
  PanelOrientation,
} from '../../../../load-center/models/panel';
import { BaseUrlManagerService } from '../../../../session/connection/base-url-manager.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { BlurOnEnterKeyDirective } from '../../../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { pageAction } from '../../../../ui/pages/page-action';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterEnrollmentPreflightSetupPage');

/** The person describes the new panel. The hub is told once the phone has reached it. */
@Component({
  selector: 'app-load-center-enrollment-preflight-setup',
  template: `
    @let attributes = setup.customizedPanelAttributes;
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'GETTING_STARTED' | translate"
      [instruction]="'TELL_US_ABOUT_YOUR_HLC' | translate"
      [confirmText]="'CONTINUE' | translate"
      [isConfirmDisabled]="!attributes.name.trim()"
      (confirm)="onContinue()"
    >
      <ion-buttons appLeaveSetup />
      <h2>{{ 'GIVE_PANEL_NAME' | translate }}</h2>
      <ion-input
        appBlurOnEnterKey
        labelPlacement="stacked"
        [maxlength]="32"
        [label]="'PANEL_NAME' | translate"
        [value]="attributes.name"
        (ionInput)="attributes.name = $event.detail.value ?? ''"
      />
      <h2>{{ 'ASK_NUM_OF_POSITIONS' | translate }}</h2>
      <app-choice-field [label]="'POSITIONS' | translate" [choices]="sizes" [(value)]="attributes.panelSize" />
      <h2>{{ 'ASK_WHERE_ONE_LOCATED' | translate }}</h2>
      <app-choice-field
        [label]="'POSITION_ONE_LOCATION' | translate"
        [choices]="orientations"
        [(value)]="attributes.orientation"
      />
      @if (allowResetPanelResidenceId) {
        <ion-checkbox
          justify="space-between"
          [checked]="setup.resetPanelResidenceIdOnAttributePublish"
          (ionChange)="setup.resetPanelResidenceIdOnAttributePublish = $event.detail.checked"
        >
          Reset Residence
        </ion-checkbox>
      }
    </app-wizard-page>
  `,
  styles: `
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-2);
      font: var(--app-type-title);
    }
    ion-checkbox {
      margin-top: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    ChoiceFieldComponent,
    IonCheckbox,
    IonInput,
    LeaveSetupButtonComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentPreflightSetupPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly navigation = inject(NavController);
  private readonly translate = injectTranslate();
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * The template reads and changes this service's attributes in place, so each keystroke or choice
   * is stored before confirm is pressed. It is protected, not private, because an Angular template
   * cannot reach private members.
   */
  protected readonly setup = inject(LoadCenterEnrollmentUtilityService);

  /**
   * Both conditions must hold for the reset checkbox to appear. A development build pointed at the
   * production server gives true && !true, which is false, so the checkbox stays hidden. In a
   * production build the first operand is already false and the server is not looked at.
   */
  protected readonly allowResetPanelResidenceId =
    !buildEnvironment.production && !inject(BaseUrlManagerService).hasProdSelected;
  protected readonly sizes = plainChoices<number>(getPanelSizeOptions());
  /**
   * Only REVERSE gets the bottom right label; every other value, undefined included, falls to the
   * top left one. The labels are made once, while the page is constructed, and need the translate
   * field above to be initialized first.
   */
  protected readonly orientations: Choice<number | undefined>[] = getPanelOrientationOptions().map((value) => ({
    value,
    label: this.translate(value === PanelOrientation.REVERSE ? 'BOTTOM_RIGHT' : 'TOP_LEFT'),
  }));

  /** Who comes back finds what was entered, until the hub has it. */
  ionViewWillEnter(): void {
    // Ionic runs this hook at each entry, not just when the page is created, so the flag is what
    // keeps a return to the page from preparing the attributes over again.
    if (!this.setup.hasSetupAttributesConfigured) this.setup.prepareCustomPanelAttributesForCommit();
  }

  /**
   * There is no failed handler because canUseBluetooth turns an error of either API call into
   * false. An error thus leads to 'open-wifi-settings', just as a plain "not available" does.
   */
  protected onContinue(): Promise<void> {
    return this.action.run(() => this.canUseBluetooth(), {
      done: (canUseBluetooth) =>
        this.navigation.navigateForward(setupPage(canUseBluetooth ? 'preflight-ble-check' : 'open-wifi-settings')),
    });
  }

  private async canUseBluetooth(): Promise<boolean> {
    try {
      // The redirect is awaited first, so the availability question is put only after the
      // enrollment API has been switched to Bluetooth.
      await this.api.redirectEnrollmentFlowToBle();
      // The await matters here: without it a rejected promise would leave the try block before the
      // catch could see it, and the fallback to Wi-Fi would be lost.
      return await this.api.determineSilentP2pConnectionAvailability();
    } catch (error) {
      logger.warn('bluetooth unavailable: ', error);
      return false;
    }
  }
}
