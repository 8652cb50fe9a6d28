/*
 * Joins the route lists of the features into one and wraps groups of them in guards. The helpers
 * return copies, put their guard ahead of those a route already has and leave redirects unguarded.
 * They nest from the inside out: a step of the home wizard ends up with the sign-out guard first,
 * then the one for the chosen home, then the one for ended wizards, then its own.
 */
import { Routes } from '@angular/router';
import { globalSettingsRoutes } from '../account/account.routes';
import { developerRecordRoutes, developerRoutes } from '../developer/developer.routes';
import { devicesRoutes } from '../devices/devices.routes';
import { enrollmentRoutes } from '../enrollment/enrollment.routes';
import { firmwareRoutes } from '../firmware/firmware.routes';
import { homekitRoutes } from '../homekit/homekit.routes';
import { googleAppFlipRoute, integrationsRoutes } from '../integrations/integrations.routes';
import { loadCenterRoutes, panelDirectoryRoute } from '../load-center/load-center.routes';
import { breakerWizardRoutes, loadCenterSetupRoutes } from '../load-center-setup/load-center-setup.routes';
import { proRoutes } from '../pro/pro.routes';
import {
  homeWizardRoutes,
  residenceSettingsRoutes,
  residencesRoutes,
  residenceWizardRoutes,
} from '../residences/residences.routes';
import { automationWizardRoutes, scenesRoutes } from '../scenes/scenes.routes';
import { supportRoutes } from '../support/support.routes';
import { closedAfterSignOut } from './guards/signed-out.guard';
import { closedAfterWizard, ofChosenHome } from './guards/way-back.guard';

/**
 * The router takes the first route that matches, so the order of the lists counts. Which group a
 * list stands in decides who may open it: the wizard that makes a residence is outside
 * `ofChosenHome`, since somebody without a home has to reach it, and enrollment, support and the
 * lists beside them stay open after a sign-out.
 */
export const featureRoutes: Routes = [
  ...closedAfterSignOut([
    ...globalSettingsRoutes,
    ...residencesRoutes,
    ...proRoutes,
    ...firmwareRoutes,
    panelDirectoryRoute,
    ...closedAfterWizard(residenceWizardRoutes),
    ...ofChosenHome([
      ...closedAfterWizard([...homeWizardRoutes, ...automationWizardRoutes, ...breakerWizardRoutes]),
      ...residenceSettingsRoutes,
      ...devicesRoutes,
      ...scenesRoutes,
      ...loadCenterRoutes,
      ...integrationsRoutes,
    ]),
  ]),
  ...enrollmentRoutes,
  ...loadCenterSetupRoutes,
  ...homekitRoutes,
  googleAppFlipRoute,
  ...supportRoutes,
  ...developerRoutes,
  // After those, or it would take the area's own address and show nothing.
  ...closedAfterSignOut(developerRecordRoutes),
];
