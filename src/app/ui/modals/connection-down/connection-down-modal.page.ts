/*
 * Tells that the connection is gone and takes itself away once it is back. Entering the view waits
 * for the session's bootstrap and then looks at the connection, at once and again after each
 * coarse change, until the view is left. The buttons' methods run beside that watch: one rechecks
 * on request, the others navigate elsewhere and close the modal. All of them end in the same
 * dismissal, which may therefore be reached twice.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { defer, startWith, switchMap } from 'rxjs';
import { runWithLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { sleep } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { AppSessionService } from '../../../session/app-session.service';
import { ConnectionManagerService } from '../../../session/connection/connection-manager.service';
import { HarlundLogoComponent } from '../../brand/harlund-logo.component';
import { CommonSquareButtonComponent } from '../../components/common-square-button.component';
import { IllustrationComponent } from '../../components/illustration.component';
import { StartDialogsService } from '../../dialogs/start-dialogs.service';

const logger = getLoggerForName('ConnectionDownModalPage');

/** Says that the internet or the cloud can't be reached, and goes away when both can. */
@Component({
  selector: 'app-connection-down-modal',
  templateUrl: './connection-down-modal.page.html',
  styleUrl: './connection-down-modal.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    HarlundLogoComponent,
    IllustrationComponent,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class ConnectionDownModalPage {
  private readonly session = inject(AppSessionService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly loadings = inject(LoadingController);
  private readonly navigation = inject(NavController);
  private readonly startDialogs = inject(StartDialogsService);
  private readonly subscriptions = new RxSubscriptionContext();

  protected readonly connection = inject(ConnectionManagerService);

  ionViewWillEnter(): void {
    // The connection may have come back before this page listened.
    const changes = this.connection.onCoarseConnectionChange.pipe(startWith(undefined));
    // `defer` makes the call to the session part of the stream, so a throw or a rejection there
    // ends up in the error handler below. The changes are subscribed to only after the bootstrap,
    // and `startWith` makes the first check run right then.
    this.subscriptions.set(
      defer(() => this.session.waitForBootstrap())
        .pipe(switchMap(() => changes))
        .subscribe({
          next: () => this.checkConnectivity(),
          error: (error) => logger.fatal('initialize() FATAL: ', error),
        }),
    );
  }

  ionViewWillLeave(): void {
    this.subscriptions.clear();
  }

  /**
   * The pause of one second tests nothing itself. The state is read after it, so a connection that
   * returns within that second still closes the modal instead of raising the alert.
   */
  async checkInternetConnection(): Promise<void> {
    await runWithLoadingOverlay(this.loadings, () => sleep(1000));
    if (this.connection.isConnected) await this.dismissModal();
    else await this.startDialogs.showInternetStillDisconnectedAlert();
  }

  async goToContactSupport(): Promise<void> {
    // Navigation is awaited first, so the modal goes away over the new page. If navigating
    // rejects, the modal stays open.
    await this.navigation.navigateForward('/support/contact-us');
    await this.dismissModal();
  }

  async backToLogin(): Promise<void> {
    await this.navigation.navigateBack('/login');
    await this.dismissModal();
  }

  /** Closes this modal alone, and does nothing when it is closed already. */
  async dismissModal(): Promise<void> {
    await this.element.closest('ion-modal')?.dismiss();
  }

  private checkConnectivity(): void {
    if (!this.connection.isConnectedRaw) {
      logger.info('still not connected');
      return;
    }
    logger.info('internet reconnected, dismissing modal');
    // The caller is a plain subscriber callback that awaits nothing, so a failed dismissal has to
    // be caught here: the error handler of the subscription would not get it.
    this.dismissModal().catch((error) => logger.fatal('checkConnectivity() -> dismissModal() FATAL: ', error));
  }
}
