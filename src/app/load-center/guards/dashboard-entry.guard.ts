import { inject } from '@angular/core';
import { Router, UrlTree } from '@angular/router';
import { AppSessionService } from '../../session/app-session.service';

/** A home with just one panel has nothing to choose: it goes straight to that panel. */
export async function loadCenterDashboardEntryGuard(): Promise<true | UrlTree> {
  const session = inject(AppSessionService);
  const router = inject(Router);
  await session.waitForBootstrap();
  const panels = session.residentialBreakerPanels;
  return panels.size() === 1 ? router.createUrlTree(['/load-center/panel-dashboard', panels.head()!.id]) : true;
}
