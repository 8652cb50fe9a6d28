/*
 * Shows the outside services as cards and runs the actions that the cards offer. The cards are
 * computed from the service and rebuilt when the texts change. The August and Schlage links are
 * loaded on entering and again when the app resumes, each with its own load state, and their rows
 * are watched for as long as the page exists.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AppPlatform } from '../../../core/platform/app-platform';
import { getLoggerForName } from '../../../core/util/logging';
import { AppSessionService } from '../../../session/app-session.service';
import { watchRows } from '../../../session/real-time/watch-rows';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { PageLoad, pageLoad } from '../../../ui/pages/page-load';
import { ConnectionAction, ConnectionType } from '../../models/connection';
import { HarlundConnectionsService } from '../../services/harlund-connections.service';

const logger = getLoggerForName('ConnectionsPage');

@Component({
  selector: 'app-connections',
  templateUrl: './connections.page.html',
  styleUrl: './connections.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, LoadFailureComponent, PageHeaderComponent, TranslatePipe],
})
export class ConnectionsPage {
  private readonly session = inject(AppSessionService);
  private readonly service = inject(HarlundConnectionsService);
  private readonly action = pageAction({ endsWithPage: true });
  /** The cards are built again when a dictionary arrives. */
  private readonly dictionary = toSignal(inject(TranslateService).stream('INTEGRATIONS'), { equal: () => false });

  /**
   * Keyed by the enum's values. A service without an entry has no link to load, and `loadLink`
   * then does nothing.
   */
  protected readonly linkLoads: Partial<Record<ConnectionType, PageLoad>> = {
    AUGUST: pageLoad(),
    SCHLAGE: pageLoad(),
  };
  protected readonly connections = computed(() => {
    // Read only so that the cards depend on it; the value itself is not used. Its `equal` denies
    // sameness, so each emission triggers a rebuild, even one with the same texts.
    this.dictionary();
    return this.service.getAll();
  });

  /**
   * `takeUntilDestroyed` without an argument needs the injection context that the constructor has.
   * The subscription ends when the page is destroyed, not when it is left, so a page that Ionic
   * keeps in its stack reloads on resume too.
   */
  constructor() {
    watchRows('AugustIntegration', () => this.session.augustIntegrations.values());
    watchRows('SchlageIntegration', () => this.session.schlageIntegrations.values());
    // People also come back from a lock service without its link into the app.
    AppPlatform.resumeCycle.pipe(takeUntilDestroyed()).subscribe(() => void this.ionViewWillEnter());
  }

  async ionViewWillEnter(): Promise<void> {
    // The two loads run side by side, so neither waits for the other.
    await Promise.all([this.loadLink(ConnectionType.AUGUST), this.loadLink(ConnectionType.SCHLAGE)]);
  }

  protected async loadLink(type: ConnectionType): Promise<void> {
    await this.linkLoads[type]?.run(async () => {
      // Any type but August is treated as Schlage here. That holds because `linkLoads` has just
      // these two entries; a third would need its own branch.
      await (type === ConnectionType.AUGUST
        ? this.session.loadAugustIntegrationsForCurrentResidence()
        : this.session.loadSchlageIntegrationsForCurrentResidence());
    });
  }

  protected executeConnectionAction(action: ConnectionAction): Promise<void> {
    logger.info('executeConnectionAction(): ', action.text);
    // Called through an arrow function so that `execute` keeps the action as its `this`.
    return this.action.run(() => action.execute());
  }
}
