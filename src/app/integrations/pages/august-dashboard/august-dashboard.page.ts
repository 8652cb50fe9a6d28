/*
 * Loads the home's August link with its activities and lets a person choose the one to run at an
 * unlock. Entering clears the old data, loads anew and preselects the activity of the link's first
 * action. Submitting creates an action for the first lock, shows a short message and returns to
 * the connections. What is shown derives from the `loaded` signal, and a missing link or a failed
 * load leads back.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AugustIntegration } from '../../../cloud/models/august';
import { ResidentialActivity } from '../../../cloud/models/residential-activity';
import { assert } from '../../../core/util/errors';
import { AppSessionService } from '../../../session/app-session.service';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { ActivityRadioListComponent } from '../../components/activity-radio-list.component';
import { runnableActivities } from '../../components/runnable-activities';
import { AugustIntegrationService } from '../../services/august-integration.service';

interface Loaded {
  integration: AugustIntegration;
  activities: ResidentialActivity[];
}

/** Which activity runs when the home's first August lock unlocks by itself. */
@Component({
  selector: 'app-august-dashboard',
  templateUrl: './august-dashboard.page.html',
  styleUrl: '../text-on-wall.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ActivityRadioListComponent,
    FooterFixedButtonsComponent,
    IonContent,
    ListSpinnerComponent,
    PageHeaderComponent,
    TranslatePipe,
    UpperCasePipe,
  ],
})
export class AugustDashboardPage {
  private readonly session = inject(AppSessionService);
  private readonly august = inject(AugustIntegrationService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly translate = injectTranslate();
  private readonly loadings = inject(LoadingController);
  private readonly navigation = inject(NavController);
  private readonly entering = pageAction({ mayOverlap: true, endsWithPage: true });
  private readonly saving = pageAction();

  protected readonly loaded = signal<Loaded | undefined>(undefined);
  protected readonly selectedActivityId = signal<number | undefined>(undefined);
  protected readonly locks = computed(() => this.loaded()?.integration.augustLocks ?? []);
  /**
   * Empty until the load is done, since the getter then gives undefined.
   */
  protected readonly residentialActivities = runnableActivities(() => this.loaded()?.activities);
  /**
   * Looks in the runnable activities, not the loaded ones, so a choice that is deleted while the
   * page is open can no longer be submitted.
   */
  protected readonly canSubmit = computed(
    () => this.locks().length > 0 && this.residentialActivities().some(({ id }) => id === this.selectedActivityId()),
  );

  ionViewWillEnter(): Promise<void> {
    // Empties the locks and activities, which also blocks submitting with the data of an earlier
    // visit. The selected id stays until the load replaces it.
    this.loaded.set(undefined);
    return this.entering.run(() => this.load(), {
      done: (loaded) => {
        // A home without a link is no error: the page goes back without an alert.
        if (!loaded) return this.goBack();
        // Undefined when the link has no action yet, so no row is marked.
        this.selectedActivityId.set(loaded.integration.augustActions?.[0]?.residentialActivityId);
        return this.loaded.set(loaded);
      },
      // Both start together, so the alert doesn't wait for the navigation to end.
      failed: (error) => Promise.all([this.goBack(), this.alerts.showGenericErrorAlert(error)]),
    });
  }

  protected async goBack(): Promise<void> {
    await this.navigation.navigateBack('/connections');
  }

  protected async submit(): Promise<void> {
    // Past this point there is a selected id, a loaded link and a first lock, which the assertions
    // and the index below rely on.
    if (!this.canSubmit()) return;
    const save = () =>
      this.august.createActionForActivity(
        this.selectedActivityId()!,
        this.loaded()!.integration.id,
        this.locks()[0].augustId,
      );
    await this.saving.runCovered(save, { done: () => this.leaveWithSuccess() });
  }

  /** Nothing when the home has no link. */
  private async load(): Promise<Loaded | undefined> {
    await this.session.waitForBootstrap();
    // Read only after the bootstrap, as the session may not know the home before it.
    const home = this.session.preferredResidenceId;
    assert(home, 'No residence is chosen.');
    // Takes the first link; further ones are ignored.
    const [integration] = await this.session.loadAugustIntegrationsAndExtrasByResidenceId(home);
    // Without a link this stops at `integration` and returns undefined, and the activities are not
    // requested.
    return integration && { integration, activities: await this.session.loadActivitiesByResidenceId(home) };
  }

  private async leaveWithSuccess(): Promise<void> {
    const message = this.translate('ACTION_CREATED_WHEN_DOOR_UNLOCKED');
    // Nothing here dismisses the overlay; it closes by itself after 1.5 seconds, so it may still
    // stand over the next page.
    const overlay = await this.loadings.create({ spinner: 'lines-small', message, duration: 1500 });
    await overlay.present();
    await this.navigation.navigateForward('/connections');
  }
}
