/*
 * Shows and changes the settings of the residence in the route: its name, its notifier, the links
 * to further pages, and the ways to delete or leave it. What is shown is computed from the
 * session, so a change there reaches the page without copying. Small changes go through one helper
 * that reports failures in a dialog. Deleting and leaving share another, which asks first, does
 * the work, brings the session up to date and decides whether to navigate. Notifiers are loaded,
 * and created if need be, for owners in the web app alone.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import type { VexaNotifier } from '../../../cloud/models/vexa-notifier';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { regardless } from '../../../core/util/async';
import { NameEdit } from '../../../core/util/name-edit';
import { AutomationDialogsService } from '../../../scenes/services/automation-dialogs.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { ResidencePageBase } from '../../components/residence-page-base';
import { ResidenceManagerService } from '../../services/residence-manager.service';
import {
  ResidenceSetupWizardSourceContext,
  ResidenceSetupWizardUtilityService,
} from '../../services/residence-setup-wizard-utility.service';
import { VexaNotifierManagerService } from '../../services/vexa-notifier-manager.service';

/** The settings of one residence. Whom somebody else lets in can only see its name and leave. */
@Component({
  selector: 'app-residence-settings-dashboard',
  templateUrl: './residence-settings-dashboard.page.html',
  styleUrl: './residence-settings-dashboard.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FlexOverlayComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadFailureComponent,
    OnOffToggleComponent,
    PageHeaderComponent,
    RouterLink,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class ResidenceSettingsDashboardPage extends ResidencePageBase {
  private readonly residences = inject(ResidenceManagerService);
  private readonly notifiers = inject(VexaNotifierManagerService);
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  private readonly backAction = inject(CustomBackActionService);
  private readonly dialogs = inject(DialogService);
  private readonly notices = inject(AutomationDialogsService);
  private readonly taps = inject(TapFailureService);
  private readonly translate = injectTranslate();
  private readonly action = pageAction();
  protected readonly viewState = inject(WebappViewStateService);

  /**
   * Becomes undefined once the session loses the residence, which happens while this page is still
   * open after a deletion. Code that runs later than that must take what it needs beforehand.
   */
  protected readonly residence = computed(() => this.session.residences.get(this.home()));
  /**
   * False while the residence is unknown, without asking the manager, so owner settings stay
   * hidden until ownership is established.
   */
  protected readonly userOwnsResidence = computed(
    () => !!this.residence() && this.residences.doesOwnResidence(this.residence()!.id),
  );
  /**
   * Gets the signal itself, not its value, and so can follow the residence. The id is looked up
   * when a name is saved.
   */
  protected readonly name = new NameEdit(this.residence, (name) =>
    this.residences.patch(this.residence()!.id, { name }),
  );

  protected readonly pageLoad = pageLoad();
  /**
   * Holds the id and not the notifier, so that the computed below finds the session's current
   * record after each change, for example after a toggle.
   */
  private readonly notifierId = signal<number | undefined>(undefined);
  protected readonly vexaNotifier = computed(() => this.session.vexaNotifiers.get(this.notifierId()));

  protected readonly subPages = [
    { text: 'ROOMS', route: '/residence-settings/room-list' },
    { text: 'HOME_AND_AWAY_SETTINGS', route: '/residence-settings/home-away/settings' },
    { text: 'COMMON.LOCATION_AND_TIME_ZONE', route: '/residence-settings/location' },
    { text: 'LOAD_CENTER_WITHOUT_HARLUND', route: '/residence-settings/load-center' },
  ];

  constructor() {
    super();
    // The function is read anew when needed, as the notifier arrives after construction; until
    // then the array holds undefined.
    watchRows('VexaNotifier', () => [this.vexaNotifier()]);
  }

  async ionViewWillEnter(): Promise<void> {
    await this.pageLoad.run(
      async () => {
        // Must finish first: ownership on the next line and the residence used by loadNotifier
        // both depend on the session having its residences.
        await this.session.ensureBaseModels();
        // For anybody but an owner in the web app this gives undefined, which clears the id below,
        // so the page has no notifier to show.
        return this.viewState.isWebappActive && this.userOwnsResidence() ? this.loadNotifier() : undefined;
      },
      (notifier) => this.notifierId.set(notifier?.id),
    );
  }

  protected async onFinishEditingName(): Promise<void> {
    // A name of nothing but spaces counts as empty: the old one comes back and nothing is sent.
    if (!this.name.value.trim()) return this.name.revert();
    // The confirmation is passed into the save instead of being shown here, and a rejection ends
    // up in the update dialog.
    await this.watch(this.name.save(() => this.notices.tellSaved(this.translate('RESIDENCE_NAME'))));
  }

  protected toggleVexaNotification(id: number, isEnabled: boolean): Promise<void> {
    return this.watch(this.notifiers.toggleNotification(isEnabled, this.home()!, id));
  }

  protected onAddResidence(): Promise<void> {
    return this.wizard.startResidenceSetupWizard(ResidenceSetupWizardSourceContext.RESIDENCE_DASHBOARD);
  }

  protected onDeleteResidenceSelected(): Promise<void> {
    // Taken before the question is asked, so the deletion hits the residence that was named in it,
    // even if the session changes meanwhile.
    const { id, name } = this.residence()!;
    return this.leaveAfter(
      () => this.residences.showResidenceDeleteConfirmationPrompt(name),
      () => this.residences.deleteResidenceById(id),
    );
  }

  /**
   * The way out for somebody who doesn't own the residence: the residence itself remains, and the
   * person's permission for it is removed. The same helper as for deletion does the rest.
   */
  protected onDeleteSelfFromResidence(): Promise<void> {
    // Kept in a constant because the signal may have nothing left to give by the time the
    // permission is removed.
    const residence = this.residence()!;
    const buttons = [cancelButton(), confirmButton('CONFIRM')];
    return this.leaveAfter(
      () => this.dialogs.ask({ header: 'WARNING', message: 'ARE_YOU_SURE_REMOVE_YOURSELF_FROM_RESIDENCE', buttons }),
      () => this.residences.removePermissionForResidence(residence),
    );
  }

  /**
   * For changes after which the person stays on the page. The error dialog is the same one that a
   * failed deletion shows.
   */
  private watch(change: Promise<unknown>): Promise<void> {
    return this.taps.watch(change, undefined, (error) => this.residences.showResidenceUpdateErrorDialog(error));
  }

  /** After the loss of the chosen residence the app leads to the next one by itself. */
  private leaveAfter(confirm: () => Promise<boolean>, parting: () => Promise<unknown>): Promise<void> {
    const { session } = this;
    const { id } = this.residence()!;
    // Worked out before parting, since the session may have moved on to another residence
    // afterwards and the comparison would then be wrong.
    const isChosen = id === session.residenceId;
    const part = async () => {
      // Set before the request, so the page already counts as parting when the residence vanishes
      // from the session under it. It is not set back on success, as the page is on its way out.
      this.isParting.set(true);
      await parting();
      // Reached after the parting has succeeded, because a rejection above ends the function. Say
      // residence 7 was removed: if it was the chosen one, the session needs a replacement for it;
      // if 4 is chosen, reloading the base models is enough.
      await regardless(isChosen ? session.replaceLostResidence(id) : session.loadResidentialBaseModels());
    };
    return this.action.runCovered(part, {
      confirm,
      // Navigates when another residence was chosen. For the chosen one it returns true and leaves
      // the way to the session, as a second navigation would compete with that one.
      done: () => isChosen || this.backAction.execute('/landing-tabs/devices'),
      failed: (error) => {
        // The residence is still there after a failure, so the page has to return to normal before
        // the dialog appears.
        this.isParting.set(false);
        return this.residences.showResidenceUpdateErrorDialog(error);
      },
    });
  }

  /** Every residence has one notifier, switched off at first. */
  private async loadNotifier(): Promise<VexaNotifier> {
    // The caller has checked ownership, which includes that the residence exists, so the assertion
    // holds.
    const { id, name } = this.residence()!;
    const [notifier] = await this.session.loadVexaNotifiersByResidenceId(id);
    // An empty answer leaves the notifier undefined, and one is then created, so simply entering
    // the page can write to the account. The translated word is appended without a space, so any
    // gap has to be part of the translation.
    return notifier ?? this.notifiers.createVexaNotifier(id, name + this.translate('NOTIFIER'), false);
  }
}
