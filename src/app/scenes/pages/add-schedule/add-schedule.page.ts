/*
 * Introduces the schedule wizard with a short text and three buttons: two that start it and one
 * that goes back to the schedules tab. It loads nothing and keeps no state of its own; the work is
 * left to the wizard service and the back action service.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ScheduleCreationWizardUtilityService } from '../../services/schedule-creation-wizard-utility.service';

/**
 * One constant for the header's back route and the cancel button, so that both lead to the same
 * place.
 */
const SCHEDULES_TAB = '/landing-tabs/schedules';

/** Explains the wizard and leads into it. */
@Component({
  selector: 'app-add-schedule',
  template: `
    <ion-header [backRoute]="tab" [heading]="'SCHEDULE_SETUP.CREATE_SCHEDULE.TITLE' | translate" />
    <ion-content>
      <div class="app-web">
        <p>{{ 'SCHEDULE_SETUP.CREATE_SCHEDULE.TEXT2' | translate }}</p>
        <ion-button expand="block" color="app-green-base" (click)="wizard.startWizard()">
          {{ 'SCHEDULE_SETUP.CREATE_SCHEDULE.BUTTON1' | translate }}
        </ion-button>
        <ion-button expand="block" fill="clear" (click)="wizard.startWizard()">
          <span class="app-link">{{ 'SCHEDULE_SETUP.CREATE_SCHEDULE.BUTTON2' | translate }}</span>
        </ion-button>
        <ion-button expand="block" fill="clear" (click)="backAction.executeAsync(tab)">
          <ion-icon slot="start" name="ios-close-circle-outline" aria-hidden="true" />
          {{ 'CANCEL' | translate }}
        </ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    ion-button[expand] {
      min-height: 48px;
      margin: var(--app-space-3) 0 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, IonIcon, PageHeaderComponent, TranslatePipe],
})
export class AddSchedulePage {
  /**
   * Both starting buttons call the same `startWizard()` without arguments; they differ in look and
   * text alone.
   */
  protected readonly wizard = inject(ScheduleCreationWizardUtilityService);
  protected readonly backAction = inject(CustomBackActionService);
  /**
   * A template sees the members of its class but not the constants of the module, hence this
   * field.
   */
  protected readonly tab = SCHEDULES_TAB;
}
