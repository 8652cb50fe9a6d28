/*
 * Lets the user choose the colours of the caps and then opens the order outside the app. Texts and
 * colour both sit in the engraving utility, which the step before has filled and which builds the
 * order request. The page therefore depends on that step and leads back to it when there is no
 * text. After checkout has been opened, the way leads to the settings of the switch.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { openExternal } from '../../../../core/platform/open-external';
import { idFromAddress } from '../../../../core/util/values';
import { CloseIconComponent } from '../../../../ui/components/close-icon.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { FourButtonControllerEngravingComponent } from '../../../components/four-button-controller-engraving.component';
import { colorChangeKitCost, colorChangeKitOptions } from '../../../models/color-change-kit';
import { FourButtonControllerColorChangeKitNamePipe } from '../../../pipes/four-button-controller-color-change-kit-name.pipe';
import { FourButtonControllerEngravingUtility } from '../../../services/four-button-controller-engraving-utility.service';
import { FourButtonControllerSetupWizardUtilityService } from '../../../services/four-button-controller-setup-wizard-utility.service';

/** Last step to engraved caps: their colours. The order itself is placed in the maker's web store. */
@Component({
  selector: 'app-engraving-wizard-select-color-change-kit',
  template: `
    <app-wizard-page
      withoutCancel
      [backRoute]="firstStep()"
      [heading]="'4BC_WIZARD.COLOR_CHANGE_KIT.TITLE' | translate"
      [instruction]="'4BC_WIZARD.COLOR_CHANGE_KIT.DESCRIPTION' | translate"
      [confirmText]="'CONTINUE_TO_CHECKOUT' | translate"
      (confirm)="onContinueToCheckout()"
    >
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="wizard.navigateBackToSourceContext(id())">
          <app-close-icon />
        </ion-button>
      </ion-buttons>
      @let title = '4BC_WIZARD.COLOR_CHANGE_KIT.TITLE' | translate;
      <ion-select
        interface="alert"
        labelPlacement="stacked"
        toggleIcon="arrow-dropdown"
        [interfaceOptions]="{ header: title, cssClass: 'app-long-text-constraints' }"
        [label]="title"
        [okText]="'OK' | translate"
        [cancelText]="'CANCEL' | translate"
        [value]="engraving.colorChangeKitId"
        (ionChange)="engraving.colorChangeKitId = $event.detail.value"
      >
        @for (option of options; track option.id) {
          <ion-select-option [value]="option.id"
            >{{ option.displayName | translate }} - &#36;{{ cost }}</ion-select-option
          >
        }
      </ion-select>
      <app-four-button-controller-engraving
        disabled
        [engravingButtons]="engraving.engravingTextData"
        [colorChangeKitType]="engraving.colorChangeKitId | fourButtonControllerColorChangeKitName"
      />
    </app-wizard-page>
  `,
  styles: `
    ion-select {
      margin-bottom: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    FourButtonControllerColorChangeKitNamePipe,
    FourButtonControllerEngravingComponent,
    IonButton,
    IonButtons,
    IonSelect,
    IonSelectOption,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class EngravingWizardSelectColorChangeKitPage {
  /**
   * The select writes the chosen id straight into this shared object. The preview below it and the
   * order request thus start from the same choice, and nothing has to be copied on confirming.
   */
  protected readonly engraving = inject(FourButtonControllerEngravingUtility);
  protected readonly wizard = inject(FourButtonControllerSetupWizardUtilityService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  readonly id = input(0, { transform: idFromAddress });

  /**
   * Serves the back button as well as the redirect on entry. For id 7 it ends in
   * edit-button-names/7, so the first step opens for the same controller.
   */
  protected readonly firstStep = computed(
    () => `/four-button-controller/engraving-wizard/edit-button-names/${this.id()}`,
  );
  protected readonly options = colorChangeKitOptions;
  /**
   * One amount for all kits: the template puts it behind every option's name.
   */
  protected readonly cost = colorChangeKitCost;

  /** After a reload there is no text any more, and caps without one are not to be ordered. */
  ionViewWillEnter(): void {
    // With replaceUrl the first step takes the place of this address in the browser history, so
    // that going back does not lead here just to be redirected again. The hook returns nothing,
    // and void marks the navigation as not waited for.
    if (!this.engraving.hasText) void this.navigation.navigateBack(this.firstStep(), { replaceUrl: true });
  }

  protected onContinueToCheckout(): Promise<void> {
    // The request is built inside the callback, so it takes the texts and colour as they are when
    // the action runs. The way back is passed separately as done and skips the first step: it goes
    // to the settings page of the switch. This page does not clear the texts itself; they stay
    // with the utility.
    return this.action.run(() => openExternal(this.engraving.generateEngravingOrderRequest()), {
      done: () => this.navigation.navigateBack(['/iot-switch-settings', this.id()]),
    });
  }
}
