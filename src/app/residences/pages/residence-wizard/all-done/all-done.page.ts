/*
 * Closes the wizard for a new residence with a choice between enrolling a first device and going
 * back to where the wizard was started. Both buttons navigate straight from the template, and the
 * class adds the cleanup of the shared draft when the page is left.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonSquareButtonComponent } from '../../../../ui/components/common-square-button.component';
import { IllustratedTaskComponent } from '../../../components/illustrated-task.component';
import { SetupWizardHeaderComponent } from '../../../components/setup-wizard-header.component';
import { ResidenceManagerService } from '../../../services/residence-manager.service';
import { ResidenceSetupWizardUtilityService } from '../../../services/residence-setup-wizard-utility.service';

/** Last step of a new residence, which exists by now: what next? */
@Component({
  selector: 'app-all-done',
  template: `
    <app-setup-wizard-header />
    <ion-content>
      <app-illustrated-task
        illustration="residence-created"
        illustrationHeight="24vh"
        [heading]="('COMMON.RESIDENCE_CREATED' | translate) + '!'"
        [text]="'ASK_FOR_DEVICE_SETUP' | translate"
      >
        <app-common-square-button (select)="navigation.navigateForward('/enrollment')">
          {{ 'YES_ADD_FIRST_DEVICE' | translate }}
        </app-common-square-button>
        <ion-button fill="clear" (click)="wizard.navigateBackToSourceContext()">
          {{ 'SKIP_FOR_NOW' | translate }}
        </ion-button>
      </app-illustrated-task>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    IllustratedTaskComponent,
    IonButton,
    IonContent,
    SetupWizardHeaderComponent,
    TranslatePipe,
  ],
})
export class AllDonePage {
  private readonly residences = inject(ResidenceManagerService);
  /**
   * The skip button uses this instead of a fixed route because the wizard can be entered from
   * different places.
   */
  protected readonly wizard = inject(ResidenceSetupWizardUtilityService);
  protected readonly navigation = inject(NavController);

  /** The next residence starts with empty fields, however the person leaves. */
  ionViewWillLeave(): void {
    // The draft lives in a service that the wizard's pages share, so it would outlast them. This
    // hook also runs on a forward navigation to enrollment, where Ionic may keep the page alive
    // and ngOnDestroy wouldn't run yet.
    this.residences.clearEditingResidence();
  }
}
