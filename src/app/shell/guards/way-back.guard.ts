import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';
import { WayBackService } from '../services/way-back.service';
import { guarded } from './guarded';

/**
 * Pages about one home or its things. The browser's Back passes them while another one is chosen, or once theirs has
 * gone, and whoever is without a home is led from them to make one.
 */
export function ofChosenHome(routes: Routes): Routes {
  const marked = routes.map((route) => ({ ...route, data: { ...route.data, needsHome: true } }));
  return guarded(marked, ({ data, params }) => {
    const wayBack = inject(WayBackService);
    const { residences } = inject(AppSessionService);
    const { entry, home } = wayBack;
    // "null" stands for the chosen one.
    const named = Number(params['residenceId']);
    const hasGone = entry && named && !residences.isEmpty() && !residences.has(named);
    const isOpen = [undefined, home].includes(entry?.home) || named === home;
    return (isOpen && !hasGone) || !!data['followsHome'] || wayBack.pass();
  });
}

/** The steps of wizards. The browser's Back passes them once a wizard has ended. */
export function closedAfterWizard(routes: Routes): Routes {
  return guarded(routes, () => {
    const wayBack = inject(WayBackService);
    const ended = wayBack.entry?.endedWizards;
    return ended === undefined || ended === inject(WizardEndService).endedWizards || wayBack.pass();
  });
}

/** The way into the app. The browser's Back passes its pages once it has led to a home, until somebody signs out. */
export function closedAfterSignIn(routes: Routes): Routes {
  return guarded(routes, () => {
    const wayBack = inject(WayBackService);
    const { entry } = wayBack;
    // Not the home of a reloaded page: that may have been somebody else's.
    const { personId, residenceId } = inject(AppSessionService);
    return !entry || !residenceId || personId === null || entry.home === residenceId || wayBack.pass();
  });
}
