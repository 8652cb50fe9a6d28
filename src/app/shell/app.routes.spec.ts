/*
 * Checks the route table as plain data, without a router: nested routes are flattened into full
 * addresses, which are then searched for duplicates and for redirects that lead to no page.
 */
import { Route } from '@angular/router';
import { appRoutes } from './app.routes';
import { featureRoutes } from './feature.routes';

const flat = (routes: Route[], parent = ''): Route[] =>
  routes.flatMap((route) => {
    // Empty parts drop out, so parent 'a' with path '' stays 'a' and gets no trailing slash.
    const whole = (path?: string) => [parent, path].filter(Boolean).join('/');
    const path = whole(route.path);
    const redirectTo = typeof route.redirectTo === 'string' ? whole(route.redirectTo) : undefined;
    return [{ ...route, path, redirectTo } as Route, ...flat(route.children ?? [], path)];
  });

describe('route table', () => {
  // A lazy import can't be flattened, so featureRoutes are put in directly.
  const routes = flat([...appRoutes.filter((route) => !route.loadChildren), ...featureRoutes]);

  it('names every address once', () => {
    const leaves = routes.filter((route) => !route.children).map((route) => route.path);
    expect(leaves.filter((path, index) => leaves.indexOf(path) !== index)).toEqual([]);
  });

  it('redirects only to pages, for the router follows no second redirect', () => {
    const paths = routes.filter((route) => !route.redirectTo).map((route) => route.path);
    const targets = routes.map((route) => route.redirectTo).filter((target) => typeof target === 'string');
    // A parameter stands for one segment: 'room/:id' accepts 'room/7' but not 'room/7/edit'.
    const leadsTo = (target: string) =>
      paths.some((path) => new RegExp(`^${path!.replace(/:\w+/g, '[^/]+')}$`).test(target));
    expect(targets.filter((target) => !leadsTo(target))).toEqual([]);
  });
});
