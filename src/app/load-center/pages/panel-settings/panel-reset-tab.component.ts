/*
 * Sends a panel's hub the order to forget its breakers or its accessories, and offers a system
 * reset on some builds. A row of the table names the methods to call, so run() and askAndReset()
 * serve both kinds of reset. The sequence is check, confirm, check again, order, wait, reload and
 * a last check, and the success alert appears only when all of it went through. An offline panel
 * breaks the sequence with an error that run() passes to the page's failure alert.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { injectLater } from '../../../core/inject-later';
import { HardbPlatform } from '../../../core/platform/hardb-platform';
import { regardless, sleep } from '../../../core/util/async';
import { refusal } from '../../../core/util/errors';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { PanelSettings } from './panel-settings';

/**
 * The values of ask and tell are method names of the alert service, and order is one of the load
 * center manager. With "as const" they keep their literal types, so the compiler checks the calls
 * by name and a renamed method fails the build.
 */
const resets = [
  {
    label: 'FACTORY_RESET_BREAKERS',
    ask: 'showFactoryResetBreakersConfirmation',
    order: 'factoryResetBreakersByPanelId',
    waitText: 'FACTORY_RESET_BREAKERS_PROCESSING',
    tell: 'showFactoryResetBreakersSuccessAlert',
  },
  {
    label: 'FACTORY_RESET_HSBMAS',
    ask: 'showFactoryResetHSBMAsConfirmation',
    order: 'factoryResetHSBMAsByPanelId',
    waitText: 'FACTORY_RESET_HSBMAS_PROCESSING',
    tell: 'showFactoryResetHSBMAsSuccessAlert',
  },
] as const;
/**
 * The union of the rows above, so it follows the table when a reset is added.
 */
type Reset = (typeof resets)[number];

/** The time for switching the breakers on again. A hub does not report the end of a reset. */
const RESET_MS = 15_000;

/** Has the hub forget its smart breakers or its metering accessories. */
@Component({
  selector: 'app-panel-reset-tab',
  template: `
    <div class="form">
      @for (reset of resets; track reset.label) {
        <ion-button fill="outline" color="app-red-base" (click)="run(reset)">{{ reset.label | translate }}</ion-button>
      }
      @if (canResetSystem) {
        <ion-button fill="outline" color="app-red-base" (click)="resetSystem()">
          {{ 'FACTORY_RESET_SYSTEM' | translate }}
        </ion-button>
      }
    </div>
  `,
  styleUrl: '../settings-form.scss',
  styles: `
    :host {
      margin-top: var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TranslatePipe],
})
export class PanelResetTabComponent {
  private readonly page = inject(PanelSettings);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly translate = injectTranslate();
  private readonly enrollment = injectLater(() =>
    import('../../../enrollment/services/enrollment-startup-flow-router.service').then(
      (m) => m.EnrollmentStartupFlowRouterService,
    ),
  );
  private readonly action = pageAction();

  protected readonly resets = resets;
  /**
   * Both must hold: the app runs in the native shell and the build is not a production one. It is
   * worked out once, when the tab is created.
   */
  protected readonly canResetSystem = inject(HardbPlatform).isNativeShell && !buildEnvironment.production;

  protected run(reset: Reset): Promise<void> {
    return this.action.run(() => this.askAndReset(reset), {
      // A declined confirmation yields false, which skips the success alert without counting as a
      // failure.
      done: (isReset) => isReset && this.alerts[reset.tell](this.page.panel()?.name ?? ''),
      failed: (error) => this.page.reportFailure(error),
    });
  }

  protected resetSystem(): Promise<void> {
    // No online check and no question are made here, and no panel id is passed; the wizard takes
    // over from this point.
    return this.action.run(async () => (await this.enrollment()).startLoadCenterBleFactoryResetWizard());
  }

  private async askAndReset({ ask, order, waitText }: Reset): Promise<boolean> {
    // Kept for the whole sequence, so that the order and the later reload concern the same panel.
    const panelId = this.page.panelId();
    this.assertOnline();
    if (!(await this.alerts[ask]())) return false;
    // The hub may have gone offline while the dialog was open, so the first check no longer
    // counts.
    this.assertOnline();
    // If the order fails, the error leaves the method here, before the wait and the success alert.
    await this.behindOverlay(() => this.manager[order](panelId));
    // A second overlay with the text of this reset covers the 15,000 ms, or 15 seconds, and the
    // reload after them. That reload fetches the online state for the check below.
    await this.behindOverlay(async () => {
      await sleep(RESET_MS);
      await regardless(this.manager.loadBreakerPanelInfoById(panelId));
    }, waitText);
    // The order is already out by now, so this refusal does not undo it; it keeps the success
    // alert from appearing for a hub that has not come back.
    this.assertOnline();
    return true;
  }

  /** An order for a hub that is away would wait in the cloud, and strike when nobody expects it. */
  private assertOnline(): void {
    // A panel without a row counts as offline too.
    if (!this.page.panel()?.online) throw refusal(this.translate('LOAD_CENTER_IS_OFFLINE'));
  }
}
