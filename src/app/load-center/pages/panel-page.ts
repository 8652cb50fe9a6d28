import { computed, Directive, inject, input, signal } from '@angular/core';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';
import { watchRows } from '../../session/real-time/watch-rows';
import { PageLoad } from '../../ui/pages/page-load';

/** A page about the panel that its address names. It follows that panel live and loads at each entry. */
@Directive()
export abstract class PanelPage {
  protected readonly session = inject(AppSessionService);
  private readonly isEntered = signal(false);

  readonly panelId = input('');
  /** Looked up at each read: every load puts new rows into the table. */
  readonly panel = computed(() => this.session.residentialBreakerPanels.get(this.panelId()));

  protected readonly load = new PageLoad(getLoggerForName('PanelPage'));

  constructor() {
    watchRows('ResidentialBreakerPanel', () => [this.panel()]);
  }

  get isShown(): boolean {
    return this.isEntered();
  }

  ionViewWillEnter(): void {
    this.isEntered.set(true);
    this.initialize();
  }

  ionViewWillLeave(): void {
    this.isEntered.set(false);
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
