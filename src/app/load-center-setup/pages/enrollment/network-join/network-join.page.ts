/*
 * Brings the hub online in two steps: the hub is given its network, then the cloud join is
 * awaited. Each step has its own error code, and the failure texts are chosen by it. Everything
 * starts from ngOnInit, and the template shows the joining state until progressError holds a text.
 * The page watches two abort signals, one for leaving the page and one for the end of the whole
 * flow, and moves on by itself after success.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, OnInit, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../../core/util/async';
import { getErrorCode, rejectWith } from '../../../../core/util/errors';
import { WifiNetworkSelectionService } from '../../../../device-link/wifi/wifi-network-selection.service';
import { JoinViewComponent } from '../../../../enrollment/components/join-view.component';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { DeviceJoinErrorType, reachOfJoin } from '../../../../enrollment/models/join-process';
import {
  LoadCenterNetworkJoinType,
  sanitizeLoadCenterNetworkJoinType,
} from '../../../../load-center/models/breaker-setup';
import { pageAction } from '../../../../ui/pages/page-action';
import { setupPage } from '../../../models/enrollment-flow';
import { sanitizeNetworkJoinErrorMessage } from '../../../models/network-join';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/** Hands the hub its network, waits for it in the cloud and claims it. A page joins once; its failure stays. */
@Component({
  selector: 'app-load-center-enrollment-network-join',
  template: `
    @let error = progressError();
    <app-join-view
      [heading]="error ? '' : ('CONNECTING_TO_DEVICE' | translate)"
      [state]="error ? 'failed' : 'joining'"
      [progressMessage]="'TRANSFERRING_WIFI_SETTINGS_TO_LOAD_CENTER' | translate"
      [failureMessage]="failureMessage() | translate"
      [joinError]="error | translate"
      [recoveryText]="'RESTART_SETUP' | translate"
      (recover)="onStartRecoveryProcess()"
      (contactSupport)="navigation.navigateForward('/support/contact-us')"
    >
      <ion-buttons appLeaveSetup />
    </app-join-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [JoinViewComponent, LeaveSetupButtonComponent, TranslatePipe],
})
export class LoadCenterEnrollmentNetworkJoinPage implements OnInit {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly networks = inject(WifiNetworkSelectionService);
  protected readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });

  readonly joinType = input('');

  protected readonly progressError = signal('');
  protected readonly failureMessage = signal('');
  /**
   * Whatever does not sanitize to ETHERNET counts as Wi-Fi, and with it the handling of the
   * password.
   */
  private readonly isWired = computed(
    () => sanitizeLoadCenterNetworkJoinType(this.joinType()) === LoadCenterNetworkJoinType.ETHERNET,
  );

  /**
   * The route's joinType is not yet set in the constructor, so the join can't start there. Angular
   * calls this once for each page instance, which keeps a return to a kept page from ordering a
   * second join.
   */
  ngOnInit(): void {
    // Taken once, so that the join and both callbacks look at the flow this page began in, even if
    // the service holds another signal by then.
    const { flowEnded } = this.setup;
    const nextStep = this.setup.requiresManualResidenceSelection ? 'select-residence' : 'setup-complete';
    void this.action.run((left) => this.join(left, flowEnded), {
      // A flow that has ended must not pull the person to a further step, so success then leads
      // nowhere.
      done: () => flowEnded.aborted || this.navigation.navigateForward(setupPage(nextStep)),
      failed: (error) => {
        if (!flowEnded.aborted) this.showFailure(error);
      },
    });
  }

  /**
   * Goes back to the settings page, whose entry hook resets the connection and prepares the phone
   * again. A new attempt thus starts with reaching the hub, not with this join.
   */
  protected onStartRecoveryProcess(): Promise<boolean> {
    return this.navigation.navigateBack(setupPage('open-wifi-settings'));
  }

  /** Once the hub has its network, its access point is closed, and only a power cycle opens it again. */
  private showFailure(error: unknown): void {
    const reach = reachOfJoin(error, { isLinked: false });
    // The cloud code can only come from the second step, so it means that the hub has accepted its
    // network.
    const wasTold = getErrorCode(error) === DeviceJoinErrorType.CLOUD_JOIN;
    const lastWord = reach === 'unclaimed' ? 'LOAD_CENTER_NOT_ADDED' : 'LOAD_CENTER_NOT_HEARD_OF';
    // A failure of the first step gives COULD_NOT_TRANSFER_WIFI_SETTINGS whatever the reach is.
    // After the second step, a reach of unclaimed gives LOAD_CENTER_NOT_ADDED and any other
    // LOAD_CENTER_NOT_HEARD_OF.
    this.failureMessage.set(wasTold ? lastWord : 'COULD_NOT_TRANSFER_WIFI_SETTINGS');
    this.progressError.set(sanitizeNetworkJoinErrorMessage(error));
    // The password is blamed only if the hub did not get onto a Wi-Fi network. A hub that joined
    // but stayed unclaimed keeps it, and a wired one never had one.
    if (reach === 'not joined' && !this.isWired()) this.networks.rejectPassword();
  }

  private async join(...ends: AbortSignal[]): Promise<void> {
    const order = this.isWired() ? this.api.joinEthernetNetwork() : this.api.joinTargetNetwork();
    await rejectWith(order, DeviceJoinErrorType.WIFI_JOIN);
    // The first step can't be taken back, but the cloud join must not begin for a page or a flow
    // that is gone. The abort reason is thrown bare, without either of the two codes.
    ends.forEach((end) => end.throwIfAborted());
    await rejectWith(this.setup.performCloudJoinActions(), DeviceJoinErrorType.CLOUD_JOIN);
    // The hub takes any password, so only now it has proved right.
    if (!this.isWired()) await regardless(this.networks.savePasswordIfNecessary());
  }
}
