import { inject, Injectable } from '@angular/core';
import { CanActivate, CanActivateChild } from '@angular/router';
import { AppSessionService } from '../../session/app-session.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';

/** Keeps the pages of the web site out of the phone app, except while it starts. */
@Injectable({ providedIn: 'root' })
export class WebappOnlyGuard implements CanActivate, CanActivateChild {
  private readonly session = inject(AppSessionService);
  private readonly viewState = inject(WebappViewStateService);

  canActivate(): boolean {
    return !this.session.didBootstrap || this.viewState.isWebappActive;
  }

  canActivateChild(): boolean {
    return this.canActivate();
  }
}
