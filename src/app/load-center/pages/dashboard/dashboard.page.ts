/*
 * Keeps the residence's panels and energy figures fresh while the page is in view. Entering it
 * starts a load and subscribes to two triggers, a change of residence and the app's resume;
 * leaving it ends the subscription. All of these, and the overview's retry, go through initialize,
 * whose parameter decides whether the load runs behind an overlay.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { AppPlatform } from '../../../core/platform/app-platform';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { EnergyOverviewComponent } from '../../components/energy-overview.component';
import { PanelRowsComponent } from '../../components/panel-rows.component';
import { ResidenceEnergyConsumptionService } from '../../services/residence-energy-consumption.service';

/** The energy of the whole residence, and the way to each of its panels. */
@Component({
  selector: 'app-load-center-dashboard',
  template: `
    @let name = session.residence?.name || ('LOAD_CENTER_WITHOUT_HARLUND' | translate);
    <ion-header
      asksBeforeBack
      [heading]="'DASHBOARD_OF' | translate: { name }"
      (back)="navigation.navigateBack('/landing-tabs/devices')"
    />

    <ion-content>
      <div class="app-web">
        <app-energy-overview
          #overview
          [figures]="energy.figures"
          [load]="load"
          [supply]="session.hasMultipleLoadCenterPanels ? undefined : panels.head()"
          (retry)="initialize()"
        />
      </div>
      @if (!overview.showsConsumption()) {
        <app-panel-rows />
      }
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-block: var(--app-space-2) var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [EnergyOverviewComponent, IonContent, PageHeaderComponent, PanelRowsComponent, TranslatePipe],
})
export class LoadCenterDashboardPage {
  protected readonly session = inject(AppSessionService);
  protected readonly navigation = inject(NavController);
  protected readonly energy = inject(ResidenceEnergyConsumptionService);
  private readonly behindOverlay = waitingOverlay();
  /**
   * Holds the subscription from one entry to the next leave.
   */
  private readonly whileShown = new RxSubscriptionContext();

  protected readonly panels = this.session.residentialBreakerPanels;
  protected readonly load = pageLoad();

  /**
   * Ionic keeps a page alive beneath those pushed on top of it, so the work hangs on the view
   * hooks, which run at each visit, and not on the constructor.
   */
  ionViewWillEnter(): void {
    const outdated = merge(this.session.onOtherResidence, AppPlatform.resumeCycle);
    // Subscribed before the first load, so a trigger during that load is not missed. The arrow
    // function drops the emitted value, which initialize would otherwise take for its run
    // parameter.
    this.whileShown.set(outdated.subscribe(() => this.initialize()));
    this.initialize((load) => this.behindOverlay(load));
  }

  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  /** Only who comes to the page finds it covered. */
  protected initialize(run = (load: () => Promise<void>) => load()): void {
    const load = async () => {
      // One after the other: if the panels fail to load, the consumption is not asked for.
      await this.session.loadResidentialBreakerPanelsAndBreakers();
      await this.energy.loadConsumptionData();
    };
    void this.load.run(() => run(load));
  }
}
