/*
 * Lets the person edit a breaker in a modal and hands back what was decided, together with the
 * breaker. On start the breaker is loaded into the shared wizard service, and the form parts read
 * and change it there. Saving, removing and cancelling all end in `closeIf`, which asks its
 * question and dismisses the modal only on a yes. A tap on the backdrop is refused at first and
 * led into the same path as cancelling.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, input, OnInit } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { regardless } from '../../../core/util/async';
import { LoadCenterVirtualBreakerSettingsComponent } from '../../../load-center/components/load-center-virtual-breaker-settings.component';
import { LoadCenterDialogsService } from '../../../load-center/services/load-center-dialogs.service';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { ModalController } from '../../../ui/modals/modal-controller';
import { ModalResultAction, toModalResult } from '../../../ui/modals/modal-result';
import { pageAction } from '../../../ui/pages/page-action';
import { BreakerIdentifyStatusComponent } from '../../components/breaker-identify-status.component';
import { BreakerSetupEditorComponent } from '../../components/breaker-setup-editor.component';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../services/load-center-breaker-setup-wizard-utility.service';

/** Edits one breaker of the review. It only makes it blink: whoever opened it does the writing. */
@Component({
  selector: 'app-load-center-breaker-setup-modal',
  template: `
    @let canEdit = wizard.canBreakerModelStateBeMutated;
    @let canIdentify = !isVirtual() && wizard.canIdentifyBreaker;
    <app-wizard-page
      appCustomBackListener
      [heading]="'BREAKER_DETAILS' | translate"
      [confirmText]="canEdit ? ('SAVE' | translate) : ''"
      [isConfirmDisabled]="!canSave"
      [alternativeText]="canEdit ? '' : ('CANCEL' | translate)"
      [cancelText]="'I_DONT_SEE_A_FLASHING_LIGHT' | translate"
      [withoutCancel]="!canIdentify"
      (confirm)="onSave()"
      (alternative)="onCancel()"
      (cancel)="onRemove()"
      (back)="onCancel()"
    >
      <ion-buttons slot="end"><app-enrollment-close-button (click)="onCancel()" /></ion-buttons>
      @if (isVirtual()) {
        <app-load-center-virtual-breaker-settings
          [(breakerName)]="wizard.breakerName"
          [(hardwareType)]="wizard.breakerHardwareType"
          [(branchType)]="wizard.breakerBranchType"
          [(poles)]="wizard.breakerPoles"
          [(position)]="wizard.breakerPosition"
          [positionOptions]="wizard.breakerPositionOptions"
        />
      } @else {
        <app-breaker-setup-editor />
      }
      @if (canIdentify) {
        <app-breaker-identify-status footerStatus />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BreakerIdentifyStatusComponent,
    BreakerSetupEditorComponent,
    CustomBackListenerDirective,
    EnrollmentCloseButtonComponent,
    IonButtons,
    LoadCenterVirtualBreakerSettingsComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterBreakerSetupModalPage implements OnInit {
  /**
   * Needed only to find the `ion-modal` around the page.
   */
  private readonly host = inject<ElementRef<Element>>(ElementRef).nativeElement;
  private readonly modals = inject(ModalController);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly panelDialogs = inject(LoadCenterDialogsService);
  private readonly action = pageAction();
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);

  readonly breakerId = input('');
  readonly isVirtual = input(false);

  /**
   * A new breaker can be saved as suggested, without a change, and so can one that is about to be
   * paired. Any other needs an unsaved change.
   */
  protected get canSave(): boolean {
    const { wizard } = this;
    return wizard.targetBreakerHasUnsavedChanges || wizard.isNewBreaker || wizard.willPairWithTargetMeteringAccessoryId;
  }

  ngOnInit(): void {
    // The inputs have no values in the constructor yet, so this waits for `ngOnInit`. It has to
    // come before the blinking, which names no breaker and goes by what the service holds.
    this.wizard.initializeBreakerSetupContextFromBreakerId(this.breakerId());
    // Not awaited: the form is usable while the request is under way.
    void regardless(this.wizard.setBreakerIdentifyActive(true));
  }

  /** On a tablet the form doesn't fill the screen. A tap beside it asks as the close button does. */
  ionViewWillEnter(): void {
    // The page has to sit in an `ion-modal`; elsewhere `closest` gives null and this line throws.
    this.host.closest('ion-modal')!.canDismiss = async (_, role) => {
      // The tap itself is answered with false and the modal stays. `onCancel` then asks if needed
      // and dismisses with another role, which passes this check. Waiting for it here would hold
      // up the answer to the tap.
      if (role === 'backdrop') void this.onCancel();
      return role !== 'backdrop';
    };
  }

  ionViewWillLeave(): void {
    // Covers each way out, as it hangs on the leaving and not on a button. Like the start it names
    // no breaker, so the service must still hold this one.
    void regardless(this.wizard.setBreakerIdentifyActive(false));
  }

  protected onSave(): Promise<void> {
    return this.closeIf(
      () => this.panelDialogs.confirmDisplacing(this.wizard.overlappedBreakers),
      ModalResultAction.SAVED,
    );
  }

  protected onRemove(): Promise<void> {
    return this.closeIf(() => this.alerts.showMissingBreakerIdentifyConfirmation(), ModalResultAction.DELETED);
  }

  protected onCancel(): Promise<void> {
    // Without unsaved changes this is true at once and no question appears.
    const mayDiscard = async () =>
      !this.wizard.targetBreakerHasUnsavedChanges || this.alerts.showDiscardBreakerChangesConfirmation();
    return this.closeIf(mayDiscard, ModalResultAction.CANCELED);
  }

  private closeIf(ask: () => Promise<boolean>, action: ModalResultAction): Promise<void> {
    const isCanceled = action === ModalResultAction.CANCELED;
    // Put together before the question is asked. Cancelling hands back the breaker as it was at
    // the start, while saving and deleting hand over the one in the form.
    const result = toModalResult(action, isCanceled ? this.wizard.breakerOriginal : this.wizard.targetBreaker);
    return this.action.run(ask, {
      // On a no the modal simply stays open. The role must not be `backdrop`, or `canDismiss`
      // would refuse it and start cancelling again.
      done: (isConfirmed) =>
        isConfirmed && this.modals.dismiss(result, isCanceled ? AlertButtonRole.CANCEL : AlertButtonRole.CONFIRM),
    });
  }
}
