/*
 * Runs the search for breakers as a small state machine: `mode` picks a row of `views`, and that
 * row decides the title, the buttons and what they do. Entering resets the mode and begins to load
 * the panel without waiting; a search waits for that load, reads the breakers known so far,
 * follows the progress and hands both lists to the set-up service. Whether the page then shows a
 * success or an empty result is read back from that service. From there the person goes on to the
 * first breaker of the walk, searches again, or returns to whoever started the wizard with an exit
 * code.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { fromEvent, lastValueFrom, takeUntil, tap } from 'rxjs';
import { regardless } from '../../../../core/util/async';
import { errorText, getErrorCode } from '../../../../core/util/errors';
import { getLoggerForName } from '../../../../core/util/logging';
import { ratioOf, ratioToPercent } from '../../../../core/util/ratio';
import { NothingFoundComponent } from '../../../../enrollment/components/nothing-found.component';
import { PanelOfflineCardComponent } from '../../../../load-center/components/panel-offline-card.component';
import { AppSessionService } from '../../../../session/app-session.service';
import { watchRows } from '../../../../session/real-time/watch-rows';
import { IllustrationComponent } from '../../../../ui/components/illustration.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { errorSummary } from '../../../../ui/dialogs/error-text';
import { pageAction } from '../../../../ui/pages/page-action';
import { BreakerSetupExitCode, breakerWizardPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterAddBreakersWizardBreakerDiscoveryPage');

/**
 * A search goes from any of the other modes to `discoveryInProgress` and ends in one of the last
 * three. Entering the page leads back to `intro`.
 */
type BreakerDiscoveryViewMode =
  'intro' | 'discoveryInProgress' | 'discoveryComplete' | 'noBreakersDiscovered' | 'discoveryError';

/**
 * The texts are translation keys. The template ties behaviour to them, so a new row has to fit its
 * event bindings.
 */
interface View {
  title: string;
  main: string;
  /**
   * Whatever the text, a button given here starts a new search. Without it the place is free for
   * skipping.
   */
  alternative?: string;
  /** Only within a panel's set-up. */
  canSkip?: true;
  /**
   * Turns the cancel button from skipping into going back. Where both are allowed, skipping moves
   * to the alternative button.
   */
  canCancel?: true;
}

/**
 * With no breakers found during a panel's set-up, the buttons are SCAN_AGAIN, SKIP_FOR_NOW and
 * CANCEL; outside a set-up the middle text is empty. After a success SCAN_AGAIN takes the
 * alternative place, so skipping falls to the cancel button.
 */
const views: Record<BreakerDiscoveryViewMode, View> = {
  intro: { title: 'CONNECTED', main: 'SCAN_FOR_DEVICES', canSkip: true },
  discoveryInProgress: { title: 'DISCOVERING', main: '' },
  discoveryComplete: { title: '', main: 'CONTINUE_WITH_SETUP', alternative: 'SCAN_AGAIN', canSkip: true },
  noBreakersDiscovered: { title: 'ERROR', main: 'SCAN_AGAIN', canSkip: true, canCancel: true },
  discoveryError: { title: 'ERROR', main: 'SCAN_AGAIN', canCancel: true },
};

/** The panel searches for its smart breakers and metering accessories. */
@Component({
  selector: 'app-load-center-add-breakers-wizard-breaker-discovery',
  template: `
    @let view = views[mode()];
    @let canSkip = view.canSkip && wizard.hasEnrollmentSourceContext;
    <app-wizard-page
      backRoute="/landing-tabs/devices"
      asksBeforeBack
      [hidesBack]="mode() === 'discoveryInProgress'"
      [heading]="(isOffline() ? 'ADD_BREAKERS' : view.title) | translate"
      [isConfirmDisabled]="isOffline()"
      [confirmText]="view.main | translate"
      [alternativeText]="view.alternative ?? (canSkip && view.canCancel ? 'SKIP_FOR_NOW' : '') | translate"
      [cancelText]="(view.canCancel ? 'CANCEL' : 'SKIP_FOR_NOW') | translate"
      [withoutCancel]="!view.canCancel && !canSkip"
      (confirm)="mode() === 'discoveryComplete' ? onContinue() : onStartBreakerDiscovery()"
      (alternative)="view.alternative ? onStartBreakerDiscovery() : onSkipBreakerDiscovery()"
      (cancel)="view.canCancel ? onBack() : onSkipBreakerDiscovery()"
      (back)="onBack()"
    >
      @switch (isOffline() || mode()) {
        @case (true) {
          <app-panel-offline-card />
        }
        @case ('intro') {
          <p class="lead-in">{{ 'CONNECTED_TO' | translate }}</p>
          <h2>{{ panelId() }}</h2>
          <p>{{ 'DISCOVER_BREAKERS_MESSAGE_PART_1' | translate }}</p>
          <p>{{ 'DISCOVER_BREAKERS_MESSAGE_PART_2' | translate }}</p>
        }
        @case ('discoveryInProgress') {
          <p>{{ 'LOAD_CENTER_BREAKER_DISCOVERY_MESSAGE_PART_1' | translate }}</p>
          <p>{{ 'LOAD_CENTER_BREAKER_DISCOVERY_MESSAGE_PART_2' | translate }}</p>
          <div class="percent">{{ percent() }}%</div>
          <ion-progress-bar [value]="ratio()" [attr.aria-label]="'DISCOVERING' | translate" />
        }
        @case ('discoveryComplete') {
          @let breakerCount = setup.breakerSetupStandardCount;
          @let accessoryCount = setup.breakerSetupMeteringAccessoryCount;
          @let breakers =
            (breakerCount === 1 ? 'ONE_BREAKER' : 'NUMBER_OF_BREAKERS') | translate: { count: breakerCount };
          @let accessories =
            (accessoryCount === 1 ? 'ONE_METERING_ACCESSORY' : 'NUMBER_OF_METERING_ACCESSORIES')
              | translate: { count: accessoryCount };
          <app-illustration name="enrollment/flashing-LED-breaker" size="lg" />
          <h2>{{ 'SMART_DEVICES_FOUND' | translate }}</h2>
          <p>
            {{
              (accessoryCount ? 'BREAKER_DISCOVERY_SUCCESS_WITH_METERING_ACCESSORIES' : 'BREAKER_DISCOVERY_SUCCESS')
                | translate: { breakers, accessories }
            }}
          </p>
          <p>{{ 'LOAD_CENTER_BREAKER_DISCOVER_WALK_THROUGH_MESSAGE' | translate }}</p>
        }
        @case ('discoveryError') {
          <app-nothing-found titleKey="LOAD_CENTER_BREAKER_DISCOVERY_FAILED" messageKey="" />
          <p>{{ failure() | translate }}</p>
        }
        @case ('noBreakersDiscovered') {
          <app-nothing-found titleKey="LOAD_CENTER_NO_BREAKERS_FOUND" messageKey="" />
        }
      }
    </app-wizard-page>
  `,
  styleUrl: '../../../../enrollment/components/wizard-text.scss',
  styles: `
    .lead-in {
      margin-bottom: var(--app-space-1);
    }
    h2 {
      overflow-wrap: anywhere;
    }
    .percent {
      margin-block: var(--app-space-7) var(--app-space-4);
      font: var(--app-type-readout-xl);
      text-align: center;
    }
    ion-progress-bar {
      max-width: 22rem;
      margin-inline: auto;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IllustrationComponent,
    IonProgressBar,
    NothingFoundComponent,
    PanelOfflineCardComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterAddBreakersWizardBreakerDiscoveryPage {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  protected readonly setup = inject(LoadCenterEnrollmentUtilityService);

  readonly panelId = input('');

  /**
   * A template reaches only members of its class, so the constant is passed on here.
   */
  protected readonly views = views;
  protected readonly mode = signal<BreakerDiscoveryViewMode>('intro');
  protected readonly ratio = signal(0);
  /**
   * Rounded for the readout only; the bar takes the ratio as it is.
   */
  protected readonly percent = computed(() => Math.round(ratioToPercent(this.ratio())));
  /**
   * Goes through the translate pipe, so it may hold an error code that serves as a key.
   */
  protected readonly failure = signal('');
  private readonly panel = computed(() => this.session.residentialBreakerPanels.get(this.panelId()));
  /** A panel in the cloud can only search while it is connected. */
  protected readonly isOffline = computed(() => {
    // A connection lost during a search or after a success doesn't replace the view with the
    // offline card. A panel that the session doesn't know isn't taken for offline either.
    const offersSearch = !['discoveryInProgress', 'discoveryComplete'].includes(this.mode());
    return offersSearch && !this.wizard.hasEnrollmentSourceContext && !!this.panel() && !this.panel()!.online;
  });
  /** Whether this visit could read the panel. */
  private readonly panelLoad = signal(Promise.resolve(false));

  constructor() {
    // A function, because the input still has its default in the constructor. The panel can only
    // be looked up later.
    watchRows('ResidentialBreakerPanel', () => [this.panel()]);
  }

  ionViewWillEnter(): void {
    // Ionic can keep the page alive and enter it again, so the outcome of an earlier visit has to
    // be cleared here and not in the constructor.
    this.mode.set('intro');
    this.wizard.resumeForPanelId(this.panelId());
    // Logs and yields false, so the stored promise doesn't reject while nobody is waiting for it.
    // The next search takes the false as a reason to load again.
    const failed = (error: unknown) => (logger.warn('could not load the panel: ', errorSummary(error)), false);
    this.panelLoad.set(this.loadPanel().then(() => true, failed));
  }

  /** No breaker is being set up here. The page of the last one, which leaves after this, then ends its blinking. */
  ionViewDidEnter(): void {
    this.wizard.initializeBreakerSetupContextFromBreakerId('');
  }

  protected onStartBreakerDiscovery(): Promise<void> {
    return this.action.run((left) => this.scan(left), {
      // Runs after `scan` has stored its result in the service, which is why the service can be
      // asked whether there is anything to walk.
      done: () => this.mode.set(this.setup.hasBreakerSetupEntries ? 'discoveryComplete' : 'noBreakersDiscovered'),
      failed: (error) => {
        // The code goes first, then the text of the error, then a general key. With `||` an empty
        // code or text falls through as well.
        this.failure.set(getErrorCode(error) || errorText(error) || 'UNKNOWN_ERROR_OCCURRED_TITLE');
        this.mode.set('discoveryError');
      },
    });
  }

  protected onContinue(): Promise<void> {
    // Starting the walk doesn't depend on the outcome of this step.
    const prepare = () => regardless(this.setup.normalizeBreakerIteratorStates());
    return this.action.runCovered(prepare, {
      done: () => this.navigation.navigateForward(breakerWizardPage('breaker-setup/0')),
    });
  }

  protected onSkipBreakerDiscovery(): Promise<boolean> {
    // Kept apart from the failure code, so that whoever started the wizard can tell a skipped
    // search from one that was broken off.
    return this.wizard.navigateBackToSourceContext(BreakerSetupExitCode.ERROR_DISCOVERY_SKIPPED);
  }

  protected onBack(): Promise<boolean> {
    // Serves the back button and the cancel button alike, and reports a failure even when no
    // search was started.
    return this.wizard.navigateBackToSourceContext(BreakerSetupExitCode.ERROR_DISCOVERY_FAILURE);
  }

  private async loadPanel(): Promise<void> {
    // The load starts as soon as the page is entered, which may be before the session is ready.
    await this.session.waitForBootstrap();
    await this.setup.loadBreakerPanelInfoFromApiById(this.panelId());
  }

  /** When the page is left the panel goes on searching, but nobody takes the result. */
  private async scan(left: AbortSignal): Promise<void> {
    const panelId = this.panelId();
    // Otherwise a second search would open with the bar where the last one stopped.
    this.ratio.set(0);
    this.mode.set('discoveryInProgress');
    // Loads again when the load on entering failed, or when the shared service holds another panel
    // by now. This time an error isn't caught here but ends the search in `discoveryError`.
    if (!(await this.panelLoad()) || this.setup.cachedPanelId !== panelId) await this.loadPanel();
    // Has to be read before the search, since it is what the found breakers are compared with.
    const previous = await this.setup.loadPanelBreakersByPanelId(panelId);
    // An abort that has already happened fires no further event, so `takeUntil` below would miss
    // it.
    left.throwIfAborted();
    // The last value carries the breakers; if it has none, the list is empty. An error of the
    // stream rejects and ends the search.
    const { discoveredBreakers = [] } = await lastValueFrom(
      this.setup.runBreakerDiscoveryProcessByPanelId(panelId).pipe(
        takeUntil(fromEvent(left, 'abort')),
        tap(({ progress, max }) => this.ratio.set(ratioOf(progress, max))),
      ),
    );
    // Leaving completes the stream early, and `lastValueFrom` then resolves with the latest
    // progress value as if it were the result. Without this check a search cut short would be
    // stored as one that found nothing.
    left.throwIfAborted();
    this.setup.initializeBreakerSetupIteratorAndMapCacheWithDiffs(previous, discoveredBreakers);
  }
}
