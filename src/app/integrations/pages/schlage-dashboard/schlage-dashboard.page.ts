import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialActivity } from '../../../cloud/models/residential-activity';
import { SchlageAction, SchlageLock } from '../../../cloud/models/schlage';
import { assert } from '../../../core/util/errors';
import { AppSessionService } from '../../../session/app-session.service';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { runnableActivities } from '../../components/runnable-activities';
import { SchlageHomeAwayStatus } from '../../models/schlage-triggers';
import { SchlageIntegrationService } from '../../services/schlage-integration.service';
import { SchlageActionContext } from './schlage-action-context';
import { SchlageTriggerComponent } from './schlage-trigger.component';

interface Loaded {
  residenceId: number;
  /** None when the home has no link. */
  integrationId?: number;
  locks: SchlageLock[];
  activities: ResidentialActivity[];
  actions: SchlageAction[];
}

/** What happens when a Schlage lock is unlocked on arrival, and when it is locked on leaving. */
@Component({
  selector: 'app-schlage-dashboard',
  templateUrl: './schlage-dashboard.page.html',
  styleUrl: '../text-on-wall.scss',
  styles: `
    dt {
      text-transform: uppercase;
    }
    dl {
      grid-template-columns: auto minmax(0, 20rem);
      align-items: center;
      justify-content: space-between;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FooterFixedButtonsComponent,
    IonContent,
    IonSelect,
    IonSelectOption,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    SchlageTriggerComponent,
    TranslatePipe,
  ],
})
export class SchlageDashboardPage {
  private readonly session = inject(AppSessionService);
  private readonly schlage = inject(SchlageIntegrationService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  /** From leaving for a help page or Home & Away until the lists are loaded again. */
  private keepsChoices = false;
  /** A save without an answer may have created an action all the same. */
  private areActionIdsUnsure = false;

  protected readonly pageLoad = pageLoad();
  protected readonly loaded = signal<Loaded | undefined>(undefined);
  protected readonly lockId = signal<string | undefined>(undefined);
  protected readonly contexts = [SchlageHomeAwayStatus.HOME, SchlageHomeAwayStatus.AWAY].map(
    (trigger) => new SchlageActionContext(trigger),
  );
  protected readonly residenceName = computed(() => this.session.residences.get(this.loaded()?.residenceId)?.name);
  protected readonly residentialActivities = runnableActivities(() => this.loaded()?.activities);

  ionViewWillEnter(): Promise<void> {
    return this.pageLoad.run(
      () => this.load(),
      (loaded) => {
        this.show(loaded);
        if (!this.lockId()) void this.alerts.showNoIntegrationsAlert();
      },
    );
  }

  protected async visit(route: string): Promise<void> {
    this.keepsChoices = true;
    await this.navigation.navigateForward(route);
  }

  protected visitHomeAway(): Promise<void> {
    const route = `/residence-settings/home-away/settings/${this.loaded()?.residenceId}`;
    return this.action.run(() => this.alerts.showLeaveSchlageDashboardConfirmation(), {
      done: (isConfirmed) => isConfirmed && this.visit(route),
    });
  }

  protected submit(): Promise<void> {
    return this.action.runCovered(() => this.save(), {
      done: async () => {
        await this.alerts.showSavedSchlageActionSuccessAlert();
        await this.navigation.navigateBack('/connections');
      },
    });
  }

  private async load(): Promise<Loaded> {
    const residenceId = this.session.preferredResidenceId;
    assert(residenceId, 'No residence is chosen.');
    const [integration] = await this.schlage.loadSchlageIntegrationsByResidenceId(residenceId);
    if (!integration) return { residenceId, locks: [], activities: [], actions: [] };
    const [locks, activities, actions] = await Promise.all([
      this.schlage.loadLocksByIntegrationId(integration.id),
      this.session.loadActivitiesByResidenceId(residenceId),
      this.schlage.loadActionsByIntegrationsId(integration.id),
    ]);
    return { residenceId, integrationId: integration.id, locks, activities, actions };
  }

  private show(loaded: Loaded): void {
    const { integrationId, locks, actions } = loaded;
    const keepsChoices = this.keepsChoices && integrationId === this.loaded()?.integrationId;
    for (const context of this.contexts) {
      if (keepsChoices) context.adoptStored(actions);
      else context.initializeFrom(actions);
    }
    const offered = locks.map(({ schlageId }) => schlageId);
    const wanted = [keepsChoices ? this.lockId() : undefined, ...actions.map(({ lockId }) => lockId).reverse()];
    this.lockId.set(wanted.find((id) => id && offered.includes(id)) ?? offered[0]);
    this.loaded.set(loaded);
    this.keepsChoices = false;
  }

  private async save(): Promise<void> {
    const integrationId = this.loaded()?.integrationId;
    const lockId = this.lockId();
    assert(integrationId && lockId, 'There is no lock.');
    if (this.areActionIdsUnsure) {
      const actions = await this.schlage.loadActionsByIntegrationsId(integrationId);
      this.contexts.forEach((context) => context.adoptStored(actions));
    }
    this.areActionIdsUnsure = true;
    for (const context of this.contexts) {
      const action = context.toSnapshot(integrationId, lockId);
      const isChosen = context.isHomeAwayOnly() || this.session.residentialActivities.has(action.residentialActivityId);
      if (!isChosen) await this.schlage.removeSchlageActions(integrationId, context.homeAwayStatus);
      context.adoptStored(isChosen ? [await this.schlage.patchOrCreateSchlageAction(integrationId, action)] : []);
    }
    this.areActionIdsUnsure = false;
  }
}
