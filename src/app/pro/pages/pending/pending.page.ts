/*
 * Shows a job whose transfer still waits for the customer, with the invited address, the closing
 * date and the points, and lets the user resend or revoke the invitation. Each entry reloads the
 * job, makes it the target job of the shared ProService and fetches its invitation and points, or
 * turns the user away when nothing is pending. Revoking asks for confirmation, deletes the invited
 * user and reloads the job. The state found then decides between staying here and returning to the
 * dashboard.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { lookUp } from '../../../core/util/timed-request';
import { parseIntSafe } from '../../../core/util/values';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import { ResidenceManagerService } from '../../../residences/services/residence-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { FactComponent } from '../../components/fact.component';
import { jobTitle } from '../../models/jobs';
import { ProDatePipe } from '../../pipes/pro-date.pipe';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';

/** A job that waits for its customer to accept it. */
@Component({
  selector: 'app-pending',
  template: `
    <ion-header asksBeforeBack [heading]="'PENDING_JOB' | translate" (back)="proNavigation.backToDashboard()" />
    <ion-content>
      <app-illustrated-task [heading]="title">
        @if (load.didFail) {
          <app-load-failure compact text="PRO_JOB_NOT_LOADED" (retry)="initialize()" />
        }
        <div class="facts">
          @if (invitation || !load.isLoaded) {
            <app-fact class="wide" [label]="'SENT_TO' | translate">{{ invitation?.email ?? '–' }}</app-fact>
          }
          <app-fact [label]="'CLOSED_ON' | translate">{{
            load.isLoaded ? (invitation?.expiration | proDate: 'short') : '–'
          }}</app-fact>
          <app-fact [label]="'POINTS_EARNED' | translate">{{
            load.isLoaded ? pro.targetJobTotalPoints : '–'
          }}</app-fact>
        </div>
        <app-common-square-button (select)="resendInvitation()">{{
          'RESEND_INVITATION' | translate
        }}</app-common-square-button>
        <app-transparent-outline-button
          color="app-red-base"
          [text]="'REOPEN_JOB' | translate"
          (select)="revokeInvitation()"
        />
      </app-illustrated-task>
    </ion-content>
  `,
  styles: `
    .facts {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--app-space-4);
      margin-block: var(--app-space-2);
      text-align: center;
    }
    .wide {
      grid-column: 1 / -1;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    FactComponent,
    IllustratedTaskComponent,
    IonContent,
    LoadFailureComponent,
    PageHeaderComponent,
    ProDatePipe,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class PendingPage {
  private readonly session = inject(AppSessionService);
  private readonly residences = inject(ResidenceManagerService);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastController);
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  /**
   * An id that matches none of the target jobs, whatever the route contained, is not requested at
   * all: initialize() turns the user away instead.
   */
  private readonly residenceId = parseIntSafe(inject(ActivatedRoute).snapshot.paramMap.get('residenceId')) ?? 0;
  private readonly action = pageAction();
  /**
   * Lets a load that ends late find out whether the page is still in front. It is set on entry,
   * cleared on leaving and read in initialize() after the awaits.
   */
  private isShown = false;
  protected readonly proNavigation = inject(ProNavigationService);
  protected readonly pro = inject(ProService);

  protected readonly load = pageLoad();

  /**
   * Reads the session's residences rather than the result of the load, so the heading can appear
   * before the load ends and stays when it fails. It is empty while the residence is not in the
   * map.
   */
  protected get title(): string {
    const job = this.session.residences.get(this.residenceId);
    return job ? jobTitle(job) : '';
  }

  /** One that was loaded before this visit may have been replaced since. */
  protected get invitation() {
    // Undefined also makes revokeInvitation() return early, so nothing can be revoked before the
    // load has succeeded.
    return this.load.isLoaded ? this.pro.targetJobInvitation : undefined;
  }

  ionViewWillEnter(): void {
    this.isShown = true;
    void this.initialize();
  }

  /**
   * Leaving does not cancel a running load, it only makes the load stop at its next check of the
   * flag.
   */
  ionViewWillLeave(): void {
    this.isShown = false;
  }

  protected initialize(): Promise<void> {
    return this.load.run(async () => {
      await this.session.ensureBaseModels();
      // Only a job that is already among the target jobs gets reloaded. Otherwise job stays
      // undefined and the last step turns the user away.
      const isKnown = this.pro.targetJobs.some(({ id }) => id === this.residenceId);
      const job = isKnown ? await this.pro.reloadJob(this.residenceId) : undefined;
      // The user may have left during the awaits. Without this check a late load would replace the
      // target job that other pages share, and could navigate away from the page that is now open.
      if (!this.isShown) return;
      // Assigned even when job is undefined, so that no earlier target job lingers.
      this.pro.targetJob = job;
      // Both requests run side by side, and the load fails if either does. A missing job and a job
      // whose transferPending is false take the same way out through turnAway().
      await (job?.transferPending
        ? Promise.all([this.pro.getInvitationsForJob(job.id), this.pro.getPointsForResidence(job.id)])
        : this.proNavigation.turnAway());
    });
  }

  protected resendInvitation(): Promise<boolean> {
    return this.navigation.navigateForward(`/pro-user/resend/${this.residenceId}`);
  }

  protected async revokeInvitation(): Promise<void> {
    // Taken before the confirmation, so the address that is revoked is the one that was known when
    // the button was pressed, even if the invitation changes while the dialog is open.
    const email = this.invitation?.email;
    if (!email) return;
    await this.action.runCovered(() => this.reopen(email), {
      confirm: () => this.promptReOpenJob(),
      done: async (result) => {
        // The job still waits for a customer, so the page stays and loads anew beside the alert.
        // With 'open' a toast comes before the dashboard, and with 'gone' the dashboard opens
        // without one.
        if (result === 'pending') return Promise.all([this.alerts.showGenericErrorAlert(), this.initialize()]);
        if (result === 'open') await this.tellRevoked();
        return this.proNavigation.backToDashboard();
      },
    });
  }

  private promptReOpenJob(): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('REOPEN')];
    return this.dialogs.ask({ header: 'REOPEN_JOB', message: 'ARE_YOU_SURE_REOPEN_JOB', buttons });
  }

  /** The job tells how it went: the customer may have been quicker, or a colleague has invited another address. */
  private async reopen(email: string): Promise<'open' | 'pending' | 'gone'> {
    // The answer is kept but does not decide alone: the reloaded job does. If this is false and
    // the job comes back with transferPending false, the result is still 'open'. isRevoked counts
    // only when the reload throws: true then gives 'gone', false passes the error on. An error
    // from the deletion itself skips the reload, as it lies outside the try block.
    const isRevoked = await this.residences.deleteUser(String(this.residenceId), email, true, false);
    try {
      const job = await lookUp(() => this.pro.reloadJob(this.residenceId));
      if (!job) return 'gone';
      return job.transferPending ? 'pending' : 'open';
    } catch (error) {
      // Nobody knows whether a colleague has invited another address: the dashboard shows it.
      if (isRevoked) return 'gone';
      // Neither the deletion nor the job's state is confirmed here, so the action has to treat the
      // whole attempt as failed.
      throw error;
    }
  }

  /**
   * The text is resolved first because the toast is handed a finished message; it stays for 2000
   * milliseconds, two seconds.
   */
  private async tellRevoked(): Promise<void> {
    const message = await this.dialogs.text('INVITATION_HAS_BEEN_REVOKED_CONTRACTOR');
    await presentToast(this.toasts, message, { position: 'bottom', duration: 2000 });
  }
}
