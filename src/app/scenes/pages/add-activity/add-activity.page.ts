import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { CustomBackButtonComponent } from '../../../ui/navigation/custom-back-button.component';
import { ActivityCreationWizardUtilityService } from '../../services/activity-creation-wizard-utility.service';

/** Explains what an activity's name is for and leads into the wizard. */
@Component({
  selector: 'app-add-activity',
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start"><app-custom-back-button fallbackRouterLink="/landing-tabs/activities" /></ion-buttons>
        <ion-title>{{ 'NEW_ACTIVITY' | translate }}</ion-title>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <div class="app-web">
        <p>{{ 'NEW_ACTIVITY_NAME_INSTRUCTIONS' | translate }}</p>
        <app-input-stacked-label
          noMargin
          placeHolder="My Activity"
          [label]="'ACTIVITY_NAME' | translate"
          [value]="name()"
          (valueChange)="name.set($event)"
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
  imports: [
    CustomBackButtonComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class AddActivityPage {
  protected readonly wizard = inject(ActivityCreationWizardUtilityService);
  protected readonly name = signal('');
}
