import { ActivatedRouteSnapshot, Router } from '@angular/router';

/** Whether the data of the page's route, or of one around it, has the mark. */
export function isRouteMarked({ routerState }: Router, mark: string): boolean {
  let route: ActivatedRouteSnapshot | null = routerState.snapshot.root;
  while (route && !route.data[mark]) route = route.firstChild;
  return !!route;
}
