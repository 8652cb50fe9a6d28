/*
 * Holds the reason for the latest login request in one signal and looks up the way back from it
 * whenever that is needed. Call setLoginRoute first: it decides what the getters and
 * navigateBackToSourceContext find later.
 */
import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('LoginRoutingService');

/** Why the login page was opened. */
export enum LoginSourceContext {
  STANDARD = 'STANDARD',
  /** Another company's app asks for the person's consent to link accounts. */
  OAUTH = 'OAUTH',
}

/**
 * A context without an entry, such as STANDARD, gives undefined: hasRoute is then false and
 * navigateBackToSourceContext returns without moving.
 */
const backRoutes: Partial<Record<LoginSourceContext, string>> = {
  [LoginSourceContext.OAUTH]: '/google-app-flip',
};

/** Remembers where a successful login leads back to. */
@Injectable({ providedIn: 'root' })
export class LoginRoutingService {
  private readonly navigation = inject(NavController);
  private readonly source = signal(LoginSourceContext.STANDARD);

  get sourceContext(): LoginSourceContext {
    return this.source();
  }

  get dynamicBackRouteFromSourceContext(): string | undefined {
    return backRoutes[this.sourceContext];
  }

  get currentRoute(): string | undefined {
    return this.dynamicBackRouteFromSourceContext;
  }

  get hasRoute(): boolean {
    return !!this.currentRoute;
  }

  async navigateBackToSourceContext(): Promise<void> {
    const route = this.currentRoute;
    if (!route) return;
    logger.info(`navigateBackToSourceContext(): ${this.sourceContext} -> ${route}`);
    await this.navigation.navigateBack(route);
  }

  async setLoginRoute(context = LoginSourceContext.STANDARD, navigate = true): Promise<boolean | LoginSourceContext> {
    // The context is stored even when navigate is false; the promise then gives that context
    // instead of the navigation's result.
    this.source.set(context);
    return navigate ? this.navigation.navigateForward('/login') : context;
  }
}
