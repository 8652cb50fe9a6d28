import { inject, Injectable } from '@angular/core';
import { CanActivate, CanActivateChild, CanMatch, Router } from '@angular/router';
import { buildEnvironment } from '../../../environments/build';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';

/** A published app opens the developer pages only while it talks to a cloud for testers. */
@Injectable({ providedIn: 'root' })
export class DevelopmentAccessGuard implements CanMatch, CanActivate, CanActivateChild {
  private readonly router = inject(Router);
  private readonly session = inject(AppSessionService);
  private readonly baseUrls = inject(BaseUrlManagerService);

  /**
   * As the app's first address a closed area counts as unknown, which leads home instead of to an empty screen.
   * Later it is refused on activation, which unlike an unknown address is no error.
   */
  async canMatch(): Promise<boolean> {
    return this.router.navigated || this.canActivate();
  }

  async canActivate(): Promise<boolean> {
    if (!buildEnvironment.production) return true;
    // The first address is opened before the stored choice of cloud is read.
    await this.session.waitForBootstrap();
    return !this.baseUrls.hasProdSelected;
  }

  canActivateChild(): Promise<boolean> {
    return this.canActivate();
  }
}
