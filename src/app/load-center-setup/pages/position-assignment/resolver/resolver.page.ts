/*
 * Lists the breakers that still need a position and opens the settings of the one that is tapped.
 * The list is taken from the wizard service on entry, and the position itself is given on the
 * settings page, so a breaker drops out when the person comes back. Once the list is empty, the
 * page shows that nothing was found and offers to finish.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreaker } from '../../../../cloud/models/residential-breaker';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { BreakerPositionAssignmentWizardUtilityService } from '../../../services/breaker-position-assignment-wizard-utility.service';

/** The breakers that are still without a position; each leads to its settings. */
@Component({
  selector: 'app-load-center-position-assignment-resolver',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs/devices"
      asksBeforeBack
      withoutCancel
      [heading]="'UNPOSITIONED_BREAKERS' | translate"
      [task]="breakers().length ? '' : ('NO_UNPOSITIONED_BREAKERS_FOUND' | translate)"
      [instruction]="breakers().length ? ('SELECT_BREAKER_BELOW_TO_ASSIGN_POSITION' | translate) : ''"
      [confirmText]="breakers().length ? '' : ('FINISH' | translate)"
      (confirm)="wizard.ejectActiveFlowWithConfirmationAndStateCheck()"
      (back)="wizard.ejectActiveFlowWithConfirmationAndStateCheck()"
    >
      @if (breakers().length) {
        <ion-list class="app-rows">
          @for (breaker of breakers(); track breaker.id) {
            <ion-item button detail (click)="wizard.showBreakerSettings(breaker.id)">
              <ion-label>{{ breaker.name || breaker.id }}</ion-label>
            </ion-item>
          }
        </ion-list>
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonItem, IonLabel, IonList, TranslatePipe, WizardPageComponent],
})
export class LoadCenterPositionAssignmentResolverPage {
  /**
   * Not private, because the template calls the service directly to open settings and to leave.
   */
  protected readonly wizard = inject(BreakerPositionAssignmentWizardUtilityService);

  /**
   * A signal, so that setting it redraws the view in spite of OnPush.
   */
  protected readonly breakers = signal<ResidentialBreaker[]>([]);

  /**
   * Has to run on each entry and not just once: the page may still be alive from before the person
   * went to a breaker's settings.
   */
  ionViewWillEnter(): void {
    this.breakers.set(this.wizard.getUnPositionedBreakers());
  }
}
