import { inject } from '@angular/core';
import { Router, UrlTree } from '@angular/router';
import { injectLater } from '../../core/inject-later';
import { regardless } from '../../core/util/async';
import { AppSessionService } from '../../session/app-session.service';

const devicesTab = () => inject(Router).parseUrl('/landing-tabs/devices');

/** The steps after the discovery live on what it found, and a reload loses that. */
export async function breakerWalkGuard(): Promise<true | UrlTree> {
  const wayOut = devicesTab();
  const setup = await injectLater(() =>
    import('../services/load-center-enrollment-utility.service').then((m) => m.LoadCenterEnrollmentUtilityService),
  )();
  return setup.hasBreakerSetupEntries || wayOut;
}

/** The position wizards work on the chosen panel, which a reload has yet to fetch. */
export async function chosenPanelGuard(): Promise<true | UrlTree> {
  const wayOut = devicesTab();
  const session = inject(AppSessionService);
  const panels = session.residentialBreakerPanels;
  await session.waitForBootstrap();
  if (!panels.hasFocus()) {
    await regardless(session.lazyLoadResidentialComponents(() => session.loadResidentialBreakerPanelsAndBreakers()));
  }
  return panels.hasFocus() || wayOut;
}
