import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { openExternal } from '../../core/platform/open-external';
import { getLoggerForName } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';

const logger = getLoggerForName('WebappRoutingService');

/** Leads from the marketing pages to the other pages of the web site. */
@Injectable({ providedIn: 'root' })
export class WebappRoutingService {
  private readonly navController = inject(NavController);
  private readonly baseUrls = inject(BaseUrlManagerService);

  /** "pro" is a page of the cloud and opens in a new tab; any other route takes the place of the page stack. */
  async navigateToRoute(route: string): Promise<boolean | void> {
    logger.debug('navigateToRoute():', route);
    if (route === 'pro') return openExternal(`${this.baseUrls.currentBaseUrl}/${route}`);
    return this.navController.navigateRoot(route);
  }
}
