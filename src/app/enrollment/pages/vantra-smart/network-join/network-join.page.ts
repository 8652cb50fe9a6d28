/*
 * Sends the chosen Wi-Fi network to the device and follows the join until it is done or has
 * failed. The work runs on the first entry; later entries show the remembered outcome. A failure
 * is translated into how far the join got, and from that come the message, the fate of the
 * password and the error text. Whether the recover button returns to the choice of network or to
 * the start of the flow depends on whether the device can still be reached directly.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { getLoggerForName } from '../../../../core/util/logging';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { JoinState, JoinViewComponent } from '../../../components/join-view.component';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { describeJoinError, explainJoinFailure, reachOfJoin } from '../../../models/join-process';
import { CompositeIotDeviceEnrollmentUtilityService } from '../../../services/device-enrollment-utility.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VantraSmartEnrollmentNetworkJoinPage');

/**
 * A minute and a half, used to pace the progress display and not as a limit for the join.
 */
const ESTIMATED_JOIN_MS = 90_000;

/** Gives the device its network and claims it, once: who comes back finds the outcome. */
@Component({
  selector: 'app-vantra-smart-enrollment-network-join',
  template: `
    <app-join-view
      [heading]="'CONNECTING_TO_DEVICE' | translate"
      [state]="state()"
      [progress]="progress.elapsedRatio"
      [progressMessage]="
        (state() === 'joined' ? 'DEVICE_HAS_WIFI_SETTINGS' : 'TRANSFERRING_WIFI_SETTINGS_TO_DEVICE') | translate
      "
      [failureMessage]="failureMessageKey() | translate"
      [joinError]="joinError() || ('UNKNOWN_EXCEPTION_OCCURRED' | translate)"
      [isLocalNetworkJoinError]="isLocalNetworkJoinError()"
      [recoveryText]="(canRetrySendingCredentials() ? 'TRY_AGAIN' : 'RESTART_SETUP') | translate"
      (recover)="
        canRetrySendingCredentials() ? wizard.navigateBackToWifiSelection() : wizard.navigateBackToStartOfFlow()
      "
      (contactSupport)="wizard.navigateToSupportContactInfo()"
      (next)="wizard.onNetworkJoinComplete()"
    >
      @if (state() !== 'joining') {
        <ion-buttons appLeaveSetup />
      }
    </app-join-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [JoinViewComponent, LeaveSetupButtonComponent, TranslatePipe],
})
export class VantraSmartEnrollmentNetworkJoinPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly utility = inject(CompositeIotDeviceEnrollmentUtilityService);
  private readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly selection = inject(WifiNetworkSelectionService);
  private readonly join = pageAction({ endsWithPage: true });
  /** What a later visit shows. None before the first. */
  private outcome?: JoinState;

  protected readonly progress = new EstimatedProgressTimer(ESTIMATED_JOIN_MS);
  protected readonly state = signal<JoinState>('joining');
  protected readonly joinError = signal('');
  /**
   * Also decides isLocalNetworkJoinError, which compares it with one particular key. Renaming that
   * key in only one of the places silently turns off the hint about a local network error.
   */
  protected readonly failureMessageKey = signal('');
  /** A device that closed its access point, or broke its link, has to be reached anew. */
  protected readonly canRetrySendingCredentials = computed(
    () => this.context.doesTargetApiSupportP2pConnections() && !this.context.hasDeviceFallenSilent,
  );
  protected readonly isLocalNetworkJoinError = computed(
    () => this.failureMessageKey() === 'DOUBLE_CHECK_WIFI_CREDENTIALS',
  );

  async ionViewWillEnter(): Promise<void> {
    if (this.outcome) return this.state.set(this.outcome);
    // Recorded before the work starts, so that no second entry can begin another join while this
    // one is unfinished. Success overwrites it in performJoinActions.
    this.outcome = 'failed';
    await this.join.run((left) => this.performJoinActions(left), {
      failed: (error) => this.showFailure(error),
    });
  }

  /** A password that may be wrong is typed anew: dots would hide the slip. */
  private showFailure(error: unknown): void {
    // Stricter than isDirect below: a device that supports direct connections but has fallen
    // silent gives isDirect true and isLinked false. The explanation needs both to tell a lost
    // link from a device that never had one.
    const isLinked = this.canRetrySendingCredentials();
    const isDirect = this.context.doesTargetApiSupportP2pConnections();
    const reach = reachOfJoin(error, { isLinked });
    // Read before rejectPassword is called further down, so the message describes the attempt that
    // failed.
    const hasPassword = this.selection.wifiPassword !== '';
    this.joinError.set(describeJoinError(error));
    this.failureMessageKey.set(explainJoinFailure(reach, { isDirect, isLinked, hasPassword }));
    this.state.set('failed');
    // Other failures say nothing against the password, so it is kept for them and need not be
    // typed again.
    if (reach === 'not joined') this.selection.rejectPassword();
  }

  private async performJoinActions(left: AbortSignal): Promise<void> {
    this.progress.start();
    try {
      // The steps are merely logged. What counts is the promise: it resolves when the stream
      // completes, and rejects when it fails, which leads to showFailure.
      await this.utility.performBlockingJoinActions(left).forEach((step) => logger.debug('join step: ', step));
    } finally {
      // In a finally, so the display is brought to its end after a failure too, and the failure
      // view appears only after that.
      await this.progress.complete();
    }
    // Set even if the person has left, so that a later visit does not report a failure. The state
    // signal stays at 'joining' here, and the next entry sets it from this field.
    this.outcome = 'joined';
    if (!left.aborted) await this.wizard.onNetworkJoinComplete();
  }
}
