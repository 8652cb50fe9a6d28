/*
 * Shows one panel's energy figures and opens the pages for its breakers, events and settings. The
 * base class calls initialize() at each entry, and the constructor repeats that call when the app
 * resumes while the page is shown. A run puts in the figures the energy service has at hand, loads
 * the panel, warns once if it is offline, and then loads the figures themselves. A panel load that
 * fails ends the run before the warning and the energy load.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../../../core/platform/app-platform';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../load-center-setup/services/load-center-breaker-setup-wizard-utility.service';
import { IconComponent } from '../../../ui/components/icon.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { RealTimeDiagnosticsModalService } from '../../../ui/modals/real-time-diagnostics-modal.service';
import { EnergyOverviewComponent } from '../../components/energy-overview.component';
import { LoadCenterEnergyStatisticCellComponent } from '../../components/load-center-energy-statistic-cell.component';
import { PanelOfflineCardComponent } from '../../components/panel-offline-card.component';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { LoadCenterPanelEnergyConsumptionService } from '../../services/load-center-panel-energy-consumption.service';
import { PanelPage } from '../panel-page';

/** The home screen of one panel: its energy, its state, and the way to its breakers, events and settings. */
@Component({
  selector: 'app-load-center-panel-dashboard',
  templateUrl: './panel-dashboard.page.html',
  styleUrl: './panel-dashboard.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnergyOverviewComponent,
    IconComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadCenterEnergyStatisticCellComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    PanelOfflineCardComponent,
    TranslatePipe,
  ],
})
export class LoadCenterPanelDashboardPage extends PanelPage {
  protected readonly loadCenter = inject(LoadCenterManagerService);
  protected readonly breakerSetup = inject(LoadCenterBreakerSetupWizardUtilityService);
  protected readonly diagnostics = inject(RealTimeDiagnosticsModalService);
  private readonly energy = inject(LoadCenterPanelEnergyConsumptionService);
  private readonly modals = inject(ModalManagerService);

  /**
   * A linked signal, because it must both start over when panelId changes and accept the set() in
   * initialize(), which a computed would not.
   */
  protected readonly figures = linkedSignal(() => this.energy.figuresOf(this.panelId()));
  /**
   * The row is undefined until the panel is loaded, and is handed on like that.
   */
  protected readonly isUpdating = computed(() => this.loadCenter.isPanelUpdating(this.panel()));

  /**
   * Set once and not reset, so entering this same page instance again, or resuming the app, does
   * not repeat the warning.
   */
  private didShowOfflineModal = false;

  constructor() {
    // The resume subscription has to be made in the constructor: takeUntilDestroyed() without an
    // argument needs the injection context. A page that is not shown skips the resume, since its
    // next entry loads anyway.
    super();
    // What was used since the pause would be missing from the cost, which names today's date.
    AppPlatform.resumeCycle.pipe(takeUntilDestroyed()).subscribe(() => this.isShown && this.initialize());
  }

  protected initialize(): void {
    this.figures.set(this.energy.figuresOf(this.panelId())); // others, once the phone has changed its time zone
    void this.load.run(async () => {
      await this.loadPanel();
      // isShown is asked again because the person may have left during the load. A missing row
      // counts as offline here.
      if (!this.panel()?.online && this.isShown && !this.didShowOfflineModal) {
        // Set before the await, so that a second run starting while the modal opens does not open
        // another.
        this.didShowOfflineModal = true;
        await this.modals.openLoadCenterOfflineWarningModal();
      }
      await this.energy.loadFiguresOf(this.panelId());
    });
  }

  protected open(page: 'panel-breakers' | 'panel-events' | 'panel-settings'): void {
    // The id is a route segment of its own: 'panel-events' with id 'p1' leads to
    // /load-center/panel-events/p1.
    this.navigation.navigateForward(['/load-center', page, this.panelId()]);
  }

  protected back(): void {
    // With several panels the way back is their common dashboard; with a single one it is the
    // devices tab.
    const { hasMultipleLoadCenterPanels } = this.session;
    this.navigation.navigateBack(hasMultipleLoadCenterPanels ? '/load-center/dashboard' : '/landing-tabs/devices');
  }
}
