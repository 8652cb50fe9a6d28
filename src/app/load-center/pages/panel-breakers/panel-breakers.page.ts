/*
 * Shows a panel's breakers in two tabs, the grid of slots and the consumption graph. Entering or
 * pulling down runs reload, which fetches the panel behind an overlay and then calls
 * showCachedBreakers; that opens the manager's cache to the grid and hands the same panel to
 * BreakerConsumption. The tab decides whether consumption is watched, and so whether its figures
 * are requested. Tapping a slot leads to a wizard or to a page for that slot.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { TranslatePipe } from '@ngx-translate/core';
import { DisplayRestrictionService } from '../../../core/platform/display-restriction.service';
import { getLoggerForName } from '../../../core/util/logging';
import { BreakerPositionAssignmentWizardUtilityService } from '../../../load-center-setup/services/breaker-position-assignment-wizard-utility.service';
import { BreakerPositionConflictWizardUtilityService } from '../../../load-center-setup/services/breaker-position-conflict-wizard-utility.service';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { ConflictResolutionCardComponent } from '../../components/conflict-resolution-card.component';
import { LoadCenterBreakerConsumptionGraphComponent } from '../../components/load-center-breaker-consumption-graph.component';
import { LoadCenterPanelViewComponent } from '../../components/load-center-panel-view.component';
import { PanelOfflineCardComponent } from '../../components/panel-offline-card.component';
import { BreakerSlotType } from '../../models/breaker';
import {
  getDisplayableBreakersFromList,
  hasBreakerPositionConflicts,
  hasUnPositionedBreakers,
} from '../../models/breaker-groups';
import { sanitizePanelSize } from '../../models/panel';
import { BreakerPanelSlot } from '../../models/panel-layout';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { PanelPage } from '../panel-page';
import { BreakerConsumption } from './breaker-consumption';

const logger = getLoggerForName('LoadCenterPanelBreakersPage');

type PanelBreakersTab = 'PANEL' | 'CONSUMPTION';

/** The breakers of one panel: live in their places, and what each has used in this billing cycle. */
@Component({
  selector: 'app-load-center-panel-breakers',
  templateUrl: './panel-breakers.page.html',
  styleUrl: './panel-breakers.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [BreakerConsumption],
  imports: [
    ConflictResolutionCardComponent,
    IonContent,
    IonLabel,
    IonRefresher,
    IonRefresherContent,
    IonSegment,
    IonSegmentButton,
    IonSelect,
    IonSelectOption,
    ListSpinnerComponent,
    LoadCenterBreakerConsumptionGraphComponent,
    LoadCenterPanelViewComponent,
    LoadFailureComponent,
    NgTemplateOutlet,
    PageHeaderComponent,
    PanelOfflineCardComponent,
    TranslatePipe,
  ],
})
export class LoadCenterPanelBreakersPage extends PanelPage {
  private readonly loadCenter = inject(LoadCenterManagerService);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction();
  protected readonly conflictWizard = inject(BreakerPositionConflictWizardUtilityService);
  protected readonly assignmentWizard = inject(BreakerPositionAssignmentWizardUtilityService);
  protected readonly display = inject(DisplayRestrictionService);
  /**
   * Provided by this component, so each page instance has its own figures and view mode.
   */
  protected readonly consumption = inject(BreakerConsumption);

  protected readonly selectedTab = signal<PanelBreakersTab>('PANEL');
  private isReloading = false;
  /**
   * Tells a panel without breakers from one not loaded yet, which the cached list alone would not
   * show. It turns true with the first successful load and stays so.
   */
  private readonly areBreakersKnown = signal(false);

  /**
   * Undefined before the first load, and an empty array for a panel that has none.
   */
  protected readonly breakers = computed(() =>
    this.areBreakersKnown()
      ? getDisplayableBreakersFromList(this.loadCenter.getCachedBreakersByPanelId(this.panelId()))
      : undefined,
  );
  /**
   * An empty list still counts as a grid, since an array is truthy.
   */
  protected readonly hasGrid = computed(() => !!this.panel() && !!this.breakers());

  /**
   * Worked out again whenever the panel or its breakers change. Before the first load the list is
   * empty.
   */
  protected readonly banners = computed(() => {
    const [size, breakers] = [sanitizePanelSize(this.panel()?.panelSize), this.breakers() ?? []];
    return {
      conflicts: hasBreakerPositionConflicts(size, breakers),
      unPositioned: hasUnPositionedBreakers(size, breakers),
    };
  });

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    // Lets the next entry reload even if the present one is still under way; otherwise the guard
    // in reload would skip it.
    this.isReloading = false;
    // Stops further requests for figures while the page is out of view. The selected tab is kept,
    // and initialize resumes watching from it.
    void this.consumption.watch(false);
  }

  protected initialize(): void {
    // Leaving switched the watching off, so it is restored first. Were it still off when reload
    // hands over the breakers, loadFor would return without asking for figures.
    this.showTab(this.selectedTab());
    this.assignmentWizard.reset();
    void this.reload();
  }

  protected showTab(tab: PanelBreakersTab): void {
    this.selectedTab.set(tab);
    void this.consumption.watch(tab === 'CONSUMPTION');
  }

  /** The energy figures follow behind the overlay: the breakers neither wait for them nor fail with them. */
  protected async reload(): Promise<void> {
    if (this.isReloading) {
      logger.warn('reload already in progress, skipping overlapped call');
      return;
    }
    this.isReloading = true;
    // The success callback runs once loadPanel is through. A failure is not caught here but read
    // from load.didFail further down.
    await this.load.run(
      () => this.behindOverlay(() => this.loadPanel()),
      () => this.showCachedBreakers(),
    );
    this.isReloading = false;
    // A grid that is on screen stays after a failure, with what was saved on the way back to it.
    if (this.load.didFail && this.hasGrid()) this.showCachedBreakers();
  }

  /**
   * Closes the refresher once reload returns, which is at once if another reload is running.
   */
  protected async onPullRefresh(refresher: IonRefresher): Promise<void> {
    await this.reload();
    await refresher.complete();
  }

  /**
   * A slot without overlap answers false with no prompt and opens directly. One with an overlap
   * asks first: yes starts the conflict wizard, and no opens the slot as if there were no
   * conflict.
   */
  protected onGenericBreakerSlotSelect(slot: BreakerPanelSlot): Promise<void> {
    const wantsToResolve = async () =>
      slot.hasOverlap && this.conflictWizard.showPositionConflictResolutionConfirmationPrompt(slot.position);
    return this.action.run(wantsToResolve, {
      done: (isWanted) => (isWanted ? this.conflictWizard.startWizardForPanelId(this.panelId()) : this.openSlot(slot)),
    });
  }

  /**
   * The panel's own dashboard makes sense just for a panel that was found; without one, the way
   * back leads to the general dashboard.
   */
  protected back(): Promise<boolean> {
    if (this.panel()) return this.navigation.navigateBack(['/load-center/panel-dashboard', this.panelId()]);
    logger.warn(`jumping to load center dashboard (invalid panel id -> ${this.panelId()})`);
    return this.navigation.navigateBack('/load-center/dashboard');
  }

  /**
   * Position 7, if empty, on panel p1 leads to
   * /load-center/panel-breakers/p1/create-virtual-breaker/7, while a slot with breaker b2 leads to
   * .../p1/breaker-settings/b2. The assertion relies on a primary breaker being present in each
   * slot that is not EMPTY.
   */
  private openSlot({ position, primaryBreaker, primaryBreakerType }: BreakerPanelSlot): Promise<boolean> {
    const target =
      primaryBreakerType === BreakerSlotType.EMPTY
        ? ['create-virtual-breaker', position]
        : ['breaker-settings', primaryBreaker!.id];
    return this.navigation.navigateForward(['/load-center/panel-breakers', this.panelId(), ...target]);
  }

  /**
   * Serves a successful reload and also a failed one with a grid on screen, so it must work from
   * the cache alone.
   */
  private showCachedBreakers(): void {
    this.areBreakersKnown.set(true);
    // Not awaited, so reload ends without the figures. The call drops the former ones, and new
    // ones are requested now or, if the consumption tab is closed, when it opens.
    void this.consumption.loadFor(
      this.panelId(),
      this.loadCenter.getCachedDisplayableBreakersByPanelId(this.panelId()),
    );
  }
}
