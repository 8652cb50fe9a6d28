import { inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRouteSnapshot, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, merge } from 'rxjs';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { AppSessionService } from '../../session/app-session.service';
import { devicesTab } from './entry-page';

/**
 * A page belongs to the home that was chosen when it opened. Another one chosen beside it ends the page, unless its
 * route says with `followsHome` that it shows the new one by itself.
 */
@Injectable({ providedIn: 'root' })
export class PageHomeService {
  private readonly router = inject(Router);
  private readonly navController = inject(NavController);
  private readonly session = inject(AppSessionService);

  constructor() {
    const arrivals = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    merge(arrivals, this.session.onAppBootstrap)
      .pipe(takeUntilDestroyed())
      .subscribe(() => history.replaceState({ ...history.state, home: this.session.residenceId }, ''));
  }

  /** The home of the page that the browser's buttons are leading to, if they are. */
  get homeBehind(): number | undefined {
    return this.router.currentNavigation()?.extras.state?.['home'];
  }

  async choose(residenceId: number): Promise<void> {
    if (residenceId === this.session.residenceId) return;
    await this.session.setResidenceFocus(residenceId);
    await this.leaveFormerHome();
  }

  /** What covers the page ends too, a question as well as a modal. */
  private async leaveFormerHome(): Promise<void> {
    await leaveOverlays(async () => this.followsHome || this.navController.navigateRoot(devicesTab));
  }

  private get followsHome(): boolean {
    let route: ActivatedRouteSnapshot | null = this.router.routerState.snapshot.root;
    while (route && !route.data['followsHome']) route = route.firstChild;
    return !!route;
  }
}
