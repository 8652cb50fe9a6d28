import { HttpInterceptorFn } from '@angular/common/http';
import { from, switchMap } from 'rxjs';
import { sleep } from '../core/util/async';

/** ms that a page may take to finish loading before the cloud is asked all the same */
const patience = 3000;

const isReturn = () => {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start?.type === 'back_forward';
};

/**
 * While a page loads that the browser's buttons have led to, the browser answers out of its cache, however old that is.
 * So the cloud is asked once the page has loaded.
 */
export const freshReplies: HttpInterceptorFn = (request, next) => {
  if (document.readyState === 'complete' || !request.headers.has('Authorization') || !isReturn()) return next(request);
  const hasLoaded = new Promise((loaded) => addEventListener('load', () => setTimeout(loaded), { once: true }));
  return from(Promise.race([hasLoaded, sleep(patience)])).pipe(switchMap(() => next(request)));
};
