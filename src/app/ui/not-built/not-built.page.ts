import { Route } from '@angular/router';

/** A route whose page is still missing. */
export function notBuilt(path: string, pageName: string): Route {
  return {
    path,
    data: { pagePath: path, pageName },
    loadComponent: () => import('./not-built-notice.page').then((m) => m.NotBuiltPage),
  };
}
