import { CanActivateFn, Routes } from '@angular/router';

/** The same routes, each behind the guard. */
export function guarded(routes: Routes, guard: CanActivateFn): Routes {
  return routes.map((route) =>
    route.redirectTo === undefined ? { ...route, canActivate: [guard, ...(route.canActivate ?? [])] } : route,
  );
}
