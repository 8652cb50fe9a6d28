/*
 * Opens the position assignment wizard by telling whether the panel in focus has breakers without
 * a valid position. On entry it asks the wizard service and keeps only a yes or no in a signal.
 * That signal decides the text, the label of the confirm button, whether cancelling is offered and
 * where confirming leads. Closing, cancelling and going back share one exit.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { BreakerPositionAssignmentWizardUtilityService } from '../../../services/breaker-position-assignment-wizard-utility.service';

/** Says whether the panel has breakers without a position. */
@Component({
  selector: 'app-load-center-position-assignment-preflight',
  template: `
    <app-wizard-page
      hidesBack
      asksBeforeBack
      [heading]="'UNPOSITIONED_BREAKERS' | translate"
      [confirmText]="(hasBreakers() ? 'VIEW_UNPOSITIONED_BREAKERS' : 'FINISH') | translate"
      [cancelText]="'DO_THIS_LATER' | translate"
      [withoutCancel]="!hasBreakers()"
      (confirm)="onContinue()"
      (cancel)="onCancel()"
      (back)="onCancel()"
    >
      <ion-buttons slot="end"><app-enrollment-close-button (click)="onCancel()" /></ion-buttons>
      @if (hasBreakers()) {
        <app-nothing-found titleKey="UNPOSITIONED_BREAKERS_FOUND" messageKey="UNPOSITIONED_BREAKERS_FOUND_MESSAGE" />
      } @else {
        <h2>{{ 'NO_UNPOSITIONED_BREAKERS_FOUND' | translate }}</h2>
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentCloseButtonComponent, IonButtons, NothingFoundComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterPositionAssignmentPreflightPage {
  private readonly wizard = inject(BreakerPositionAssignmentWizardUtilityService);
  private readonly navigation = inject(NavController);

  /**
   * False until the first entry, which reads as nothing found.
   */
  protected readonly hasBreakers = signal(false);

  /**
   * Ionic keeps a page alive beneath the ones opened from it, so the constructor doesn't run again
   * on return. This hook does, and by then breakers may have been given positions.
   */
  ionViewWillEnter(): void {
    this.hasBreakers.set(this.wizard.getUnPositionedBreakers().length > 0);
  }

  /**
   * With nothing left to place, the wizard ends without a question.
   */
  protected onContinue(): Promise<boolean> {
    return this.hasBreakers()
      ? this.navigation.navigateForward('/load-center/position-assignment-wizard/resolver')
      : this.wizard.ejectActiveFlow();
  }

  /**
   * The service counts the breakers anew instead of trusting the signal, so it asks only if some
   * are without a position at that moment.
   */
  protected onCancel(): Promise<boolean> {
    return this.wizard.ejectActiveFlowWithConfirmationAndStateCheck();
  }
}
