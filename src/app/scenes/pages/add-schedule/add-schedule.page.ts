import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackActionService } from '../../../ui/navigation/custom-back-action.service';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { ScheduleCreationWizardUtilityService } from '../../services/schedule-creation-wizard-utility.service';

const SCHEDULES_TAB = '/landing-tabs/schedules';

/** Explains the wizard and leads into it. */
@Component({
  selector: 'app-add-schedule',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><app-custom-back-button [fallbackRouterLink]="tab" /></ion-buttons>
        <ion-title>{{ 'SCHEDULE_SETUP.CREATE_SCHEDULE.TITLE' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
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
  imports: [
    CustomBackButtonComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class AddSchedulePage {
  protected readonly wizard = inject(ScheduleCreationWizardUtilityService);
  protected readonly backAction = inject(CustomBackActionService);
  protected readonly tab = SCHEDULES_TAB;
}
