/*
 * Lets the person choose how a new residence gets its location: by locating the device, by typing
 * an address, or not at all. The first two lead to the address step, with the draft filled in
 * beforehand if a located address was confirmed. Skipping creates the residence right away and
 * goes to the last step. The draft in the residence service is what carries the data between these
 * pages.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonSquareButtonComponent } from '../../../../ui/components/common-square-button.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { IllustratedTaskComponent } from '../../../components/illustrated-task.component';
import { SetupWizardHeaderComponent } from '../../../components/setup-wizard-header.component';
import { LocationService } from '../../../services/location.service';
import { ResidenceManagerService } from '../../../services/residence-manager.service';
import { ResidenceSetupWizardUtilityService } from '../../../services/residence-setup-wizard-utility.service';

/** Second step of a new residence: where it is, or nothing about that. */
@Component({
  selector: 'app-residence-location-services',
  template: `
    <app-setup-wizard-header canGoBack (back)="navigation.navigateForward('/residence-setup-wizard/residence-name')" />
    <ion-content>
      <app-illustrated-task
        illustration="location-services.svg"
        [heading]="'ENABLE_LOCATION_SERVICES' | translate"
        [text]="'ENABLE_LOCATION_SERVICES_DESCRIPTION' | translate"
      >
        <app-common-square-button class="no-web" (select)="populateUserLocation()">
          {{ 'GET_MY_LOCATION' | translate }}
        </app-common-square-button>
        <app-common-square-button fill="outline" (select)="goToEnterAddress()">
          {{ 'I_WILL_ENTER_MY_ADDRESS' | translate }}
        </app-common-square-button>
        <ion-button fill="clear" [disabled]="residences.isCreatingResidence" (click)="skipForNow()">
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
export class ResidenceLocationServicesPage {
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  private readonly location = inject(LocationService);
  protected readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * Protected because the template reads isCreatingResidence from it to disable the skip button
   * during a creation.
   */
  protected readonly residences = inject(ResidenceManagerService);

  ionViewWillEnter(): void {
    // Both ways on need a name, since the residence can be created from this page too. The check
    // runs on each entry, as the person may come back to a page that was kept alive.
    this.wizard.returnToStartWithoutName(this.residences.editingResidence);
  }

  protected populateUserLocation(): Promise<void> {
    return this.action.run(() => this.location.locateResidence(this.residences.editingResidence), {
      done: async (located) => {
        // Without a result the person stays here and can still choose one of the other buttons.
        if (!located) return;
        // An address that wasn't confirmed is not written to the draft, but the address step opens
        // all the same so that the person can type one.
        if (located.isConfirmed) {
          // The draft is filled before navigating because the address step takes its text from
          // there and gets nothing through the route.
          this.residences.populateEditingResidence(located.address);
          this.residences.fullAddress = located.line;
        }
        // Awaited so that this callback's promise doesn't settle before the navigation has.
        await this.goToEnterAddress();
      },
    });
  }

  protected goToEnterAddress(): Promise<boolean> {
    return this.navigation.navigateForward('/residence-setup-wizard/enter-address');
  }

  protected skipForNow(): Promise<void> {
    // This is the same call that the address step makes on completion, here without asking for an
    // address. A falsy result means nothing was created, and the page stays.
    return this.action.run(() => this.residences.createEditingResidence(), {
      done: (isCreated) => isCreated && this.navigation.navigateForward('/residence-setup-wizard/all-done'),
    });
  }
}
