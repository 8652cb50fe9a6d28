import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import type { IonRouterOutlet } from '@ionic/angular';
import { filter, firstValueFrom, Observable, timeout } from 'rxjs';

function routeKey(record: NavigationEnd | null | undefined): string {
  return String(record?.urlAfterRedirects ?? record?.url ?? '');
}

/** Remembers the way of the user through the app: the addresses to go back to, and the one entered last. */
@Injectable({ providedIn: 'root' })
export class ActivatedRouteCaptureService {
  private readonly router = inject(Router);
  private readonly backStack = signal<readonly NavigationEnd[]>([]);
  private readonly last = signal<NavigationEnd | null>(null);
  private readonly navigationEnds: Observable<NavigationEnd> = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd),
  );

  /** The outlet of the root frame, once there is one. */
  activeRouterOutlet?: Pick<IonRouterOutlet, 'canGoBack'>;

  constructor() {
    this.navigationEnds.pipe(takeUntilDestroyed()).subscribe((record) => this.consumeNavigationEndEvent(record));
  }

  get lastKnownRoute(): NavigationEnd | null {
    return this.last();
  }

  canGoBack(): boolean {
    return this.backStack().length > 1;
  }

  canOutletGoBack(): boolean {
    return this.activeRouterOutlet?.canGoBack() === true;
  }

  canGoBackDynamic(): boolean {
    return this.canGoBack() || this.canOutletGoBack();
  }

  clearBackStack(): void {
    this.backStack.set([]);
  }

  isLastEnteredRoute(record: NavigationEnd | null): boolean {
    return routeKey(record) === routeKey(this.last());
  }

  captureNextRoute(timeoutMs = 10000): Promise<NavigationEnd> {
    return firstValueFrom(this.navigationEnds.pipe(timeout({ first: timeoutMs })));
  }

  /** The route of a page part that is being created: the one under way, or the present one when it comes later. */
  async captureOwnRoute(): Promise<NavigationEnd> {
    const isUnderWay = this.router.currentNavigation() !== null;
    return (!isUnderWay && this.last()) || this.captureNextRoute();
  }

  /** Home ends every way back. Coming again to a known address goes back to it, however the user got there. */
  private consumeNavigationEndEvent(record: NavigationEnd): void {
    const key = routeKey(record);
    const stack = key.includes('landing-tabs') ? [] : this.backStack();
    const known = stack.findIndex((earlier) => routeKey(earlier) === key);
    this.backStack.set(known < 0 ? [...stack, record] : stack.slice(0, known + 1));
    this.last.set(record);
  }
}
