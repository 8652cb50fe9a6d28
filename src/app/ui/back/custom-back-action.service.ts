import { inject, Injectable, signal } from '@angular/core';
import { Config } from '@ionic/angular/config';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, finalize, map, Observable, Subject } from 'rxjs';
import { openOverlays } from '../../core/overlays/open-overlays';
import { getLoggerForName, LevelFilter } from '../../core/util/logging';
import { RxSubscriptionContext } from '../../core/util/subscriptions';
import { injectTranslate } from '../language/inject-translate';
import { ActivatedRouteCaptureService } from './activated-route-capture.service';

const logger = getLoggerForName('CustomBackActionService', { minLevel: LevelFilter.DEBUG });

/** The user asks to go back, by the phone's key or by a control of the page. */
export interface CustomBackEvent {
  /** The click, or nothing for the key. */
  $event: Event | null;
  buttonId: string;
  isHardwareSource: boolean;
}

export type NavigationOptions = Parameters<NavController['navigateRoot']>[1];

/** An event and the topmost of the modals that listen for it, which then has it for itself. */
interface BackRequest {
  event: CustomBackEvent;
  modal?: Element;
}

/** Carries every wish to go back to whoever answers it, and goes back. */
@Injectable({ providedIn: 'root' })
export class CustomBackActionService {
  /** Ahead of everything that the screen framework does on the key. */
  static readonly hardwareBackButtonPriority = 9999;

  private readonly platform = inject(Platform);
  private readonly config = inject(Config);
  private readonly navController = inject(NavController);
  private readonly translate = injectTranslate();
  private readonly routes = inject(ActivatedRouteCaptureService);
  private readonly requests = new Subject<BackRequest>();
  private readonly listeners = new Set<Element>();
  private readonly isRootBackEnabled = signal(false);
  private readonly hardwareButton = new RxSubscriptionContext();

  readonly onBack: Observable<CustomBackEvent> = this.requests.pipe(map(({ event }) => event));

  /** Events on a root page, with nothing to go back to and no modal that takes them. */
  readonly onRootBack: Observable<CustomBackEvent> = this.requests.pipe(
    filter(({ modal }) => !modal && this.rootBackEnabled && !this.routes.canOutletGoBack()),
    map(({ event }) => event),
  );

  async initialize(): Promise<void> {
    this.hardwareButton.set(
      this.platform.backButton.subscribeWithPriority(CustomBackActionService.hardwareBackButtonPriority, () => {
        if (!this.goBackInOverlay()) void this.emitHardwareBackEvent();
      }),
    );
  }

  /** The events meant for a listening element: all, or none while a modal in front of it listens too. */
  onBackFor(element: Element): Observable<CustomBackEvent> {
    return new Observable((subscriber) => {
      this.listeners.add(element);
      return this.requests
        .pipe(
          filter(({ modal }) => !modal || modal.contains(element)),
          map(({ event }) => event),
          finalize(() => this.listeners.delete(element)),
        )
        .subscribe(subscriber);
    });
  }

  get rootBackEnabled(): boolean {
    return this.isRootBackEnabled();
  }

  enableRootBack(): void {
    this.isRootBackEnabled.set(true);
  }

  disableRootBack(): void {
    this.isRootBackEnabled.set(false);
  }

  async emitBackEvent(event: CustomBackEvent): Promise<void> {
    // Not the event: a console that has the click keeps the page that was left.
    logger.debug(`emitBackEvent(): ${event.buttonId}`);
    this.requests.next({ event, modal: this.topListeningModal() });
  }

  emitHardwareBackEvent($event: Event | null = null): Promise<void> {
    return this.emitBackEvent({ $event, buttonId: '', isHardwareSource: true });
  }

  /**
   * Whatever covers the page takes the wish for itself, which is then true. A modal may answer it in its own way;
   * anything else goes, if a tap beside it closes it too.
   */
  goBackInOverlay(): boolean {
    const top = openOverlays().at(-1);
    if (!top) {
      // In a wide window the menu stands beside the page and covers nothing.
      const menu = document.querySelector<HTMLIonMenuElement>('ion-menu.show-menu:not(.menu-pane-visible)');
      void menu?.close();
      return !!menu;
    }
    if ([...this.listeners].some((listener) => top.contains(listener))) void this.emitHardwareBackEvent();
    else if (top.backdropDismiss) void top.dismiss(undefined, 'backdrop');
    return true;
  }

  /** Goes back a page. Where there is none, goes to the fallback route, backwards or as the new root. */
  async execute(fallbackRoute?: string, asRoot = false, options?: NavigationOptions): Promise<boolean> {
    if (this.routes.canGoBackDynamic() && (await this.navController.pop())) return true;
    this.routes.clearBackStack();
    if (fallbackRoute) {
      return asRoot
        ? this.navController.navigateRoot(fallbackRoute, options)
        : this.navController.navigateBack(fallbackRoute, options);
    }
    logger.warn('no default route was given and the back stack is empty, attempting default action...');
    await this.navController.pop();
    return true;
  }

  executeAsync(...args: Parameters<CustomBackActionService['execute']>): void {
    this.execute(...args).catch((error) => logger.fatal('executeAsync() FATAL: ', error));
  }

  get targetIcon(): string {
    return this.config.get('backButtonIcon', 'ios-arrow-back');
  }

  get targetText(): string {
    const text = this.config.get('backButtonText') ?? this.translate('BACK');
    return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();
  }

  /** Later modals stand later in the document, in front of the earlier ones. */
  private topListeningModal(): Element | undefined {
    const modals = [...this.listeners].map((listener) => listener.closest('ion-modal')).filter((modal) => !!modal);
    return modals.reduce<Element | undefined>((top, modal) => {
      const isInFront = !top || top.compareDocumentPosition(modal) & Node.DOCUMENT_POSITION_FOLLOWING;
      return isInFront ? modal : top;
    }, undefined);
  }
}
