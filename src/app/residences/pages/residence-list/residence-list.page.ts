/*
 * Lists the residences of the session, opens the settings of the tapped one and starts the wizard
 * that adds another. Entering the page makes sure the session has its base data; the rows are read
 * from the session itself, so they can appear before that is done. A tap first makes the residence
 * the chosen one and then moves to its dashboard. The back button goes to the devices tab as a new
 * root instead of to the page before.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../services/residence-setup-wizard-utility.service';

const logger = getLoggerForName('ResidenceListPage');

/** The person's residences. The mark is on the chosen one. */
@Component({
  selector: 'app-residence-list',
  template: `
    <ion-header
      asksBeforeBack
      (back)="navigation.navigateRoot('/landing-tabs/devices')"
      [heading]="'RESIDENCES' | translate"
    >
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'SPOKEN.ADD_RESIDENCE' | translate" (click)="onAddResidence()">
          <ion-icon slot="icon-only" name="ios-add-circle-outline" aria-hidden="true" />
        </ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content>
      @if (load.didFail && session.residences.isEmpty()) {
        <app-load-failure (retry)="ionViewWillEnter()" />
      }
      <ion-list class="app-rows">
        @for (residence of session.residences.values(); track residence.id) {
          @let isChosen = residence.id === session.residenceId;
          <ion-item button detail [attr.aria-current]="isChosen || null" (click)="select(residence.id)">
            <ion-icon
              slot="start"
              name="checkmark"
              color="app-green-base"
              aria-hidden="true"
              [style.visibility]="isChosen ? null : 'hidden'"
            />
            <ion-label>{{ residence.name }}</ion-label>
          </ion-item>
        }
      </ion-list>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadFailureComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class ResidenceListPage {
  protected readonly navigation = inject(NavController);
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  protected readonly session = inject(AppSessionService);
  /**
   * The template combines this with the session: the failure notice needs both a failed load and
   * an empty list. Residences already known stay usable when a refresh fails.
   */
  protected readonly load = pageLoad();

  /**
   * Also serves as the retry of the failure notice. There is no second function to take a result,
   * because the template reads the session directly.
   */
  ionViewWillEnter(): Promise<void> {
    return this.load.run(() => this.session.ensureBaseModels());
  }

  /**
   * Called from the template, where nobody awaits the promise, so errors have to end here or they
   * would surface as unhandled rejections.
   */
  protected async select(residenceId: number): Promise<void> {
    try {
      // Awaited before the navigation, so the dashboard opens with the session already on this
      // residence. If the switch fails, the navigation is skipped and the person stays on the
      // list.
      await this.session.setResidenceFocus(residenceId);
      await this.navigation.navigateForward(`/residence-settings/dashboard/${residenceId}`);
    } catch (error) {
      // Catches a failure of either step. It goes to the log and no dialog is shown.
      logger.fatal('select() FATAL! -> ', error);
    }
  }

  /**
   * The argument tells the wizard where it was started from; the dashboard of a residence starts
   * the same wizard with a value of its own.
   */
  protected onAddResidence(): Promise<void> {
    return this.wizard.startResidenceSetupWizard(ResidenceSetupWizardSourceContext.RESIDENCE_LIST);
  }
}
