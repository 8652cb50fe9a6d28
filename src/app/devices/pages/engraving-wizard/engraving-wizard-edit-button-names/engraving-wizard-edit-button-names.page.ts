/*
 * Collects the texts for the caps of one controller and leads on to the choice of colours. The
 * rows live in the engraving utility and not in the page, so the next step works with the same
 * ones. Entering opens the controller and builds empty rows unless there are some for it already.
 * Choosing a button opens a modal, and its confirmed text is merged into a new array. Continuing
 * is disabled while the utility reports no text.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../../core/util/alert-button-role';
import { idFromAddress } from '../../../../core/util/values';
import { CloseIconComponent } from '../../../../ui/components/close-icon.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { modalEnterAnimation, modalLeaveAnimation } from '../../../../ui/modals/modal-animations';
import { ModalManagerService } from '../../../../ui/modals/modal-manager.service';
import { pageLoad } from '../../../../ui/pages/page-load';
import { FourButtonControllerEngravingComponent } from '../../../components/four-button-controller-engraving.component';
import { IotButtonEngravingText } from '../../../models/button-engraving';
import { FourButtonControllerEngravingUtility } from '../../../services/four-button-controller-engraving-utility.service';
import { FourButtonControllerManagerService } from '../../../services/four-button-controller-manager.service';
import { FourButtonControllerSetupWizardUtilityService } from '../../../services/four-button-controller-setup-wizard-utility.service';
import { EditButtonNameModalPage } from '../../button-wizard/edit-button-name-modal/edit-button-name-modal.page';

/** First step to engraved caps: what shall stand on them. */
@Component({
  selector: 'app-engraving-wizard-edit-button-names',
  template: `
    <app-wizard-page
      withoutCancel
      [backRoute]="'/iot-switch-settings/' + id()"
      [heading]="'4BC_WIZARD.ENGRAVING.TITLE' | translate"
      [instruction]="'4BC_WIZARD.ENGRAVING.DESCRIPTION' | translate"
      [confirmText]="'CONTINUE' | translate"
      [isConfirmDisabled]="!engraving.hasText"
      (confirm)="navigation.navigateForward([nextPage, id()])"
    >
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="wizard.navigateBackToSourceContext(id())">
          <app-close-icon />
        </ion-button>
      </ion-buttons>
      @if (pageLoad.didFail) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
      <app-four-button-controller-engraving
        showIcon
        [engravingButtons]="engraving.engravingTextData"
        (selected)="editButtonName($event)"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    FourButtonControllerEngravingComponent,
    IonButton,
    IonButtons,
    LoadFailureComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class EngravingWizardEditButtonNamesPage {
  private readonly controllers = inject(FourButtonControllerManagerService);
  private readonly modals = inject(ModalManagerService);
  protected readonly engraving = inject(FourButtonControllerEngravingUtility);
  protected readonly wizard = inject(FourButtonControllerSetupWizardUtilityService);
  protected readonly navigation = inject(NavController);

  /**
   * The value from the route passes through idFromAddress before the methods here read it; the
   * default is 0.
   */
  readonly id = input(0, { transform: idFromAddress });

  protected readonly pageLoad = pageLoad();
  protected readonly nextPage = '/four-button-controller/engraving-wizard/select-color-change-kit';

  /** What was typed before stays until the next order begins. */
  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(
      () => this.controllers.openController(this.id()),
      () => {
        const buttons = this.controllers.loadButtonsForSwitch(this.id());
        // The first stored row tells whose rows these are. If it has id 11 and the controller's
        // buttons are 11 to 14, the typed text stays; if the buttons are 21 to 24, the rows are
        // replaced. Without rows the id is undefined, matches no button, and new rows are built.
        if (buttons.some(({ id }) => id === this.engraving.engravingTextData[0]?.id)) return;
        // The id is kept because editButtonName() finds the row by it.
        this.engraving.engravingTextData = buttons.map(({ id, number }) => {
          return { id, number, lineOneText: '', lineTwoText: '' };
        });
      },
    );
  }

  protected async editButtonName(button: IotButtonEngravingText): Promise<void> {
    // The modal receives the two strings and not the row, so typing there cannot alter the stored
    // text before it is confirmed.
    const modal = await this.modals.openModalWithOptions({
      component: EditButtonNameModalPage,
      componentProps: { mLineOneText: button.lineOneText, mLineTwoText: button.lineTwoText },
      cssClass: 'app-edit-text-modal',
      enterAnimation: modalEnterAnimation,
      leaveAnimation: modalLeaveAnimation,
    });
    const { data, role } = await modal.onWillDismiss();
    // Closing in any other way keeps the old text.
    if (role !== AlertButtonRole.CONFIRM) return;
    // Builds a new array and a new object for the edited row, so that the component showing them
    // sees a changed reference. The modal's fields are spread last and win: a row with lineOneText
    // 'Hall' and data with lineOneText 'Porch' gives 'Porch', while fields missing from the data
    // keep their values.
    this.engraving.engravingTextData = this.engraving.engravingTextData.map((other) =>
      other.id === button.id ? { ...other, ...data } : other,
    );
  }
}
