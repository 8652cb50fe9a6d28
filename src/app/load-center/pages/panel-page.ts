import { computed, Directive, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavController } from '@ionic/angular/nav-controller';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { statusOf } from '../../core/util/errors';
import { PivotMapChange } from '../../core/util/pivot-map';
import { AppSessionService } from '../../session/app-session.service';
import { watchRows } from '../../session/real-time/watch-rows';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../ui/pages/page-action';
import { pageLoad } from '../../ui/pages/page-load';

/**
 * A page about the panel that its address names. It follows that panel live and loads at each entry. A panel that was
 * deleted, or is in another home than the chosen one, ends it.
 */
@Directive()
export abstract class PanelPage {
  protected readonly session = inject(AppSessionService);
  protected readonly navigation = inject(NavController);
  protected readonly alerts = inject(AlertDialogManagerService);
  private readonly isEntered = signal(false);
  /** The one in which the panel was loaded. */
  private home?: number;

  readonly panelId = input('');
  /** Looked up at each read: every load puts new rows into the table. */
  readonly panel = computed(() => this.session.residentialBreakerPanels.get(this.panelId()));

  protected readonly load = pageLoad();
  private readonly saves = pageAction({ mayOverlap: true });

  constructor() {
    watchRows('ResidentialBreakerPanel', () => [this.panel()]);
    this.session.residentialBreakerPanels.changes
      .pipe(takeUntilDestroyed())
      .subscribe((change) => this.endWithoutPanel(change));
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

  /** For saves that their fields show by themselves. */
  orReport(save: Promise<unknown>): Promise<void> {
    return this.saves.run(() => save, { failed: (error) => this.reportFailure(error) });
  }

  async reportFailure(error: unknown): Promise<void> {
    await this.alerts.showLoadCenterPropertyChangeErrorAlert(error);
  }

  protected abstract initialize(): void;

  /** With its breakers. */
  protected async loadPanel({ focus = true } = {}): Promise<void> {
    await this.session.waitForBootstrap();
    this.home = this.session.residenceId;
    await this.session.loadBreakerPanelInfoById(this.panelId()).catch((error: unknown) => {
      // Another try would not bring it back.
      if (statusOf(error) === 404) void this.leaveForGood();
      throw error;
    });
    // Whoever has left may be in a wizard of another panel.
    if (focus && this.isShown) this.session.residentialBreakerPanels.setFocusByKey(this.panelId());
    // A reload finds the home that was chosen last, maybe in another tab. Its rate and calendar are not this panel's.
    const owner = this.panel()?.residenceId;
    if (owner && this.home && owner !== this.home) this.session.forgetPanel(this.panelId());
  }

  private endWithoutPanel({ action, keys }: PivotMapChange): void {
    const { residentialBreakerPanels, residenceId } = this.session;
    if (!this.isShown || this.home !== residenceId || residentialBreakerPanels.has(this.panelId())) return;
    if (action === 'deleted' && keys.includes(this.panelId())) void this.leaveForGood();
    // A load of the home that lacks the panel: only the cloud can tell whether it was deleted.
    else if (action === 'reset' && this.load.isLoaded) this.initialize();
  }

  /** Nothing in the browser's history leads back here. */
  private async leaveForGood(): Promise<void> {
    if (!this.isShown) return;
    this.isEntered.set(false);
    await leaveOverlays(() => this.navigation.navigateBack('/landing', { replaceUrl: true }));
  }
}
