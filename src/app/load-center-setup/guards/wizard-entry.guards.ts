import { inject } from '@angular/core';
import { Router, UrlTree } from '@angular/router';
import { injectLater } from '../../core/inject-later';
import { regardless } from '../../core/util/async';
import { AppSessionService } from '../../session/app-session.service';
import { breakerWizardPage } from '../models/enrollment-flow';

/** What the browser's history keeps of a wizard's page, for a reload and the way back. */
function historyEntry(): { panelId?: string } {
  const router = inject(Router);
  const { extras } = router.currentNavigation()!;
  return (extras.state ??= router.navigated ? {} : { ...history.state });
}

/**
 * The steps after the discovery live on what it found. A reload or another panel's wizard loses that, so the panel searches
 * anew.
 */
export async function breakerWalkGuard(): Promise<true | UrlTree> {
  const [entry, router] = [historyEntry(), inject(Router)];
  const setup = await injectLater(() =>
    import('../services/load-center-enrollment-utility.service').then((m) => m.LoadCenterEnrollmentUtilityService),
  )();
  const { panelId } = entry;
  if (!setup.hasBreakerSetupEntries || (panelId && panelId !== setup.cachedPanelId)) {
    return router.createUrlTree(
      panelId ? [breakerWizardPage('breaker-discovery'), panelId] : ['/landing-tabs/devices'],
    );
  }
  entry.panelId = setup.cachedPanelId;
  return true;
}

/** The position wizards work on the chosen panel, which a reload has yet to fetch. */
export async function chosenPanelGuard(): Promise<true | UrlTree> {
  const [entry, router, session] = [historyEntry(), inject(Router), inject(AppSessionService)];
  const panels = session.residentialBreakerPanels;
  await session.waitForBootstrap();
  if (!panels.hasFocus()) {
    await regardless(session.lazyLoadResidentialComponents(() => session.loadResidentialBreakerPanelsAndBreakers()));
  }
  if (panels.has(entry.panelId)) panels.setFocusByKey(entry.panelId);
  entry.panelId = panels.focusKey;
  return panels.hasFocus() || router.createUrlTree(['/landing-tabs/devices']);
}
