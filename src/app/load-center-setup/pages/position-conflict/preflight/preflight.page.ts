/*
 * Shows which positions of the panel in focus are claimed by several breakers, before the person
 * goes on to resolve them. On entry the wizard service builds one group for each conflict, and the
 * page only displays the groups. Whether there are any decides the texts, where confirming leads
 * and whether leaving needs a question. Choices are made on the resolver page, which builds its
 * own groups.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import {
  BreakerPositionConflictWizardUtilityService,
  ConflictGroup,
} from '../../../services/breaker-position-conflict-wizard-utility.service';

/** Lists the positions that several breakers share. */
@Component({
  selector: 'app-load-center-position-conflict-preflight',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs/devices"
      asksBeforeBack
      withoutCancel
      [heading]="'POSITIONING_CONFLICTS' | translate"
      [task]="groups().length ? '' : ('NO_CONFLICTS_FOUND' | translate)"
      [instruction]="groups().length ? ('BREAKER_POSITIONS_SHARED_MESSAGE' | translate) : ''"
      [confirmText]="(groups().length ? 'RESOLVE_CONFLICTS' : 'FINISH') | translate"
      (confirm)="onContinue()"
      (back)="onCancel()"
    >
      <ion-buttons slot="end"><app-enrollment-close-button (click)="onCancel()" /></ion-buttons>
      @if (groups().length) {
        <ion-list class="app-rows">
          @for (group of groups(); track group.position) {
            <ion-item>
              <ion-label>
                <h2>{{ 'POSITION' | translate }} {{ group.position }}</h2>
                <p>{{ group.summaryText }}</p>
              </ion-label>
            </ion-item>
          }
        </ion-list>
      }
    </app-wizard-page>
  `,
  styles: `
    ion-label p {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnrollmentCloseButtonComponent, IonButtons, IonItem, IonLabel, IonList, TranslatePipe, WizardPageComponent],
})
export class LoadCenterPositionConflictPreflightPage {
  private readonly wizard = inject(BreakerPositionConflictWizardUtilityService);
  private readonly navigation = inject(NavController);

  /**
   * Empty until the first entry, so the page begins with the text for no conflicts.
   */
  protected readonly groups = signal<ConflictGroup[]>([]);

  /**
   * Builds the groups anew on each entry, since the person may come back from the resolver after
   * the breakers have changed.
   */
  ionViewWillEnter(): void {
    this.groups.set(this.wizard.createConflictGroupsForTargetPanel());
  }

  /**
   * Goes on to the resolver only if there is something to resolve; otherwise confirming is the end
   * of the wizard.
   */
  protected onContinue(): Promise<boolean> {
    return this.groups().length
      ? this.navigation.navigateForward('/load-center/position-conflict-wizard/resolver')
      : this.wizard.ejectActiveFlow();
  }

  /**
   * Decides by the groups that the page shows, without looking at the panel again. With no
   * conflict on display the person leaves at once, else only after saying yes.
   */
  protected onCancel(): Promise<boolean> {
    return this.groups().length ? this.wizard.ejectActiveFlowWithConfirmation() : this.wizard.ejectActiveFlow();
  }
}
