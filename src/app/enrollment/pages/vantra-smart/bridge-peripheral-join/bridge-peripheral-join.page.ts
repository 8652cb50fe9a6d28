/*
 * Runs the join between a bridge and its two-wire devices, and shows it as joining, joined or
 * failed. The first entry starts the work by itself; later entries show what came of it, and
 * further attempts come from the recover button. The mode in the address is handed to the wizard
 * service for the work as well as for the step that follows, and it also picks the texts. Two
 * plain flags remember across visits that the join was started and that it succeeded.
 */
import { ChangeDetectionStrategy, Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getErrorCode } from '../../../../core/util/errors';
import { EstimatedProgressTimer } from '../../../../core/util/estimated-progress-timer';
import { getLoggerForName } from '../../../../core/util/logging';
import { pageAction } from '../../../../ui/pages/page-action';
import { JoinState, JoinViewComponent } from '../../../components/join-view.component';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { BridgePeripheralJoinMode } from '../../../models/enrollment-steps';
import { DeviceJoinErrorType } from '../../../models/join-process';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';

const logger = getLoggerForName('VantraSmartEnrollmentBridgePeripheralJoinPage');

/**
 * Two minutes, in milliseconds. It paces the progress display; nothing on this page ends a join
 * that takes longer.
 */
const ESTIMATED_JOIN_MS = 120000;

/** Has a bridge take in the chosen two-wire device and claims it, or claims all that a new bridge still holds. */
@Component({
  selector: 'app-vantra-smart-enrollment-bridge-peripheral-join',
  template: `
    <app-join-view
      [heading]="'CONNECTING_TO_SMART_BRIDGE' | translate"
      [state]="state()"
      [progress]="progress.elapsedRatio"
      [progressMessage]="progressMessageKey() | translate"
      [failureMessage]="
        (didClaimFail() ? 'COULD_NOT_ADD_DEVICE_TO_HOME' : 'COULD_NOT_CONNECT_BRIDGE_TO_DEVICE') | translate
      "
      [joinError]="joinError() || ('UNKNOWN_ERROR_OCCURRED' | translate)"
      [startOverText]="'START_OVER' | translate"
      (recover)="performJoinActions()"
      (startOver)="wizard.navigateBackToStartOfFlow()"
      (contactSupport)="wizard.navigateToSupportContactInfo()"
      (next)="wizard.onDynamicBridgePeripheralJoinActionsComplete(mode())"
    >
      @if (state() !== 'joining') {
        <ion-buttons appLeaveSetup />
      }
    </app-join-view>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [JoinViewComponent, LeaveSetupButtonComponent, TranslatePipe],
})
export class VantraSmartEnrollmentBridgePeripheralJoinPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  private readonly action = pageAction();
  /**
   * Set before the join begins, not after it, so that coming back while it is still running does
   * not start a second one. The recover button does not consult it.
   */
  private didPerformAutoJoin = false;
  /**
   * Survives leaving the page, unlike the abort signal of a single visit. When the join leads
   * straight onwards, state is still 'joining', and this flag lets the next entry correct it to
   * 'joined'.
   */
  private hasJoined = false;

  /** From the address. */
  readonly mode = input<string>();

  protected readonly state = signal<JoinState>('joining');
  /**
   * Code of the last failure. CLOUD_JOIN makes didClaimFail true for a single device as well,
   * which changes the message from a failed connection to the bridge into a failed addition to the
   * home.
   */
  protected readonly joinError = signal('');
  /** The bridge has the device by then. The leftover devices of a new bridge only have to be claimed. */
  protected readonly didClaimFail = computed(
    () => this.mode() === BridgePeripheralJoinMode.MULTI || this.joinError() === DeviceJoinErrorType.CLOUD_JOIN,
  );
  protected readonly progress = new EstimatedProgressTimer(ESTIMATED_JOIN_MS);
  /**
   * The joined state is tested first because it has one text for both modes; the mode matters only
   * while the text still speaks of a transfer.
   */
  protected readonly progressMessageKey = computed(() => {
    if (this.state() === 'joined') return 'BRIDGE_SETTINGS_TRANSFERRED';
    return this.mode() === BridgePeripheralJoinMode.MULTI
      ? 'TRANSFERRING_BRIDGE_SETTINGS_TO_DEVICES'
      : 'TRANSFERRING_BRIDGE_SETTINGS_TO_DEVICE';
  });

  constructor() {
    // Ionic can keep a page alive after it is left, so the timer is tied to the destruction of the
    // page and not to the end of a visit.
    inject(DestroyRef).onDestroy(() => this.progress.stop());
  }

  async ionViewWillEnter(): Promise<void> {
    if (this.hasJoined) this.state.set('joined');
    if (this.didPerformAutoJoin) return;
    this.didPerformAutoJoin = true;
    await this.performJoinActions();
  }

  /** The outcome is kept for who comes back to the page; only the way onwards ends with the visit. */
  protected performJoinActions(): Promise<void> {
    return this.action.run(async (left) => {
      this.state.set('joining');
      this.progress.start();
      try {
        await this.wizard.performDynamicBridgePeripheralJoinActions(this.mode());
        // Waited for before success is recorded, so the progress display finishes before the page
        // moves on.
        await this.progress.complete();
        this.hasJoined = true;
        // If the person has left meanwhile, the wizard must not pull them onwards. The page then
        // shows 'joined' on their return, and its next button takes the step that was held back.
        if (left.aborted) this.state.set('joined');
        else await this.wizard.onDynamicBridgePeripheralJoinActionsComplete(this.mode());
      } catch (error) {
        logger.warn('could not join: ', error);
        // complete() was not reached if the join itself failed, so the timer would otherwise go on
        // counting behind the failure view.
        this.progress.stop();
        this.joinError.set(getErrorCode(error, ''));
        this.state.set('failed');
      }
    });
  }
}
