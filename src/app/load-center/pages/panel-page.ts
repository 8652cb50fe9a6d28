import { computed, Directive, inject, input } from '@angular/core';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { AppSessionService } from '../../session/app-session.service';
import { watchRows } from '../../session/real-time/watch-rows';
import { PageLoad } from '../../ui/pages/page-load';
import { leaveWithHome } from '../guards/leave-with-home';

/** A page about the panel that its address names. It follows that panel live, loads at each entry and leaves with its home. */
@Directive()
export abstract class PanelPage {
  protected readonly session = inject(AppSessionService);
  private readonly leaving = leaveWithHome();
  private readonly whileShown = new RxSubscriptionContext();

  readonly panelId = input('');
  /** Looked up at each read: every load puts new rows into the table. */
  readonly panel = computed(() => this.session.residentialBreakerPanels.get(this.panelId()));

  protected readonly load = new PageLoad(getLoggerForName('PanelPage'));

  constructor() {
    watchRows('ResidentialBreakerPanel', () => [this.panel()]);
  }

  get isShown(): boolean {
    return this.whileShown.isActive();
  }

  ionViewWillEnter(): void {
    this.whileShown.set(this.leaving.subscribe());
    this.initialize();
  }

  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  /** After a write that failed: it may have happened all the same, so the controls show what the cloud holds. */
  async reloadQuietly(): Promise<void> {
    await regardless(this.session.loadBreakerPanelInfoById(this.panelId()));
  }

  protected abstract initialize(): void;

  /** With its breakers. */
  protected async loadPanel({ focus = true } = {}): Promise<void> {
    await this.session.waitForBootstrap();
    await this.session.loadBreakerPanelInfoById(this.panelId(), focus);
  }
}
