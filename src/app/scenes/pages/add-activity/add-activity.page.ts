/*
 * Introduces a new activity with an explanation, a field for its name and a button that starts the
 * creation wizard. The name typed here decides whether the button can be pressed.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ActivityCreationWizardUtilityService } from '../../services/activity-creation-wizard-utility.service';

/** Explains what an activity's name is for and leads into the wizard. */
@Component({
  selector: 'app-add-activity',
  template: `
    <ion-header backRoute="/landing-tabs/activities" [heading]="'NEW_ACTIVITY' | translate" />
    <ion-content>
      <div class="app-web">
        <p>{{ 'NEW_ACTIVITY_NAME_INSTRUCTIONS' | translate }}</p>
        <app-input-stacked-label
          [placeHolder]="'MY_ACTIVITY' | translate"
          [label]="'ACTIVITY_NAME' | translate"
          [(value)]="name"
        />
        <ion-button
          expand="block"
          color="app-green-base"
          [disabled]="!name()"
          (click)="wizard.startActivityCreationWizard()"
        >
          {{ 'CONTINUE' | translate }}
        </ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    ion-button[expand] {
      min-height: 48px;
      margin: var(--app-space-5) 0 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [InputStackedLabelComponent, IonButton, IonContent, PageHeaderComponent, TranslatePipe],
})
export class AddActivityPage {
  /**
   * Protected and not private because the template calls it: Angular templates can reach protected
   * members but not private ones.
   */
  protected readonly wizard = inject(ActivityCreationWizardUtilityService);
  /**
   * Bound both ways to the field. It starts empty, which keeps the button disabled; one character
   * is enough to enable it, and clearing the field disables it again.
   */
  protected readonly name = signal('');
}
