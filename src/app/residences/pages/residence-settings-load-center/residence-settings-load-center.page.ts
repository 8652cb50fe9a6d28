/*
 * Offers one action for the breaker panel of a residence, a button that starts the factory reset
 * wizard through the enrollment router. The residence's id, which comes from the base class,
 * serves here just to build the route back to its settings dashboard.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentStartupFlowRouterService } from '../../../enrollment/services/enrollment-startup-flow-router.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { ResidencePageBase } from '../../components/residence-page-base';

/** What can be done about the breaker panel of a residence. */
@Component({
  selector: 'app-residence-settings-load-center',
  template: `
    <ion-header
      [backRoute]="'/residence-settings/dashboard/' + home()"
      [heading]="'LOAD_CENTER_WITHOUT_HARLUND' | translate"
    />
    <ion-content>
      <div class="app-web">
        <app-transparent-outline-button
          color="app-red-base"
          [text]="'FACTORY_RESET' | translate"
          (select)="wizards.startLoadCenterBleFactoryResetWizard()"
        />
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-top: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe, TransparentOutlineButtonComponent],
})
export class ResidenceSettingsLoadCenterPage extends ResidencePageBase {
  /**
   * Protected rather than private because the template calls it, and Angular templates can't reach
   * private members. The click handler doesn't wait for the wizard and does nothing with its
   * outcome.
   */
  protected readonly wizards = inject(EnrollmentStartupFlowRouterService);
}
