import { inject } from '@angular/core';
import { RouteReuseStrategy } from '@angular/router';
import { buildEnvironment } from '../../../environments/build';

/** From now on test builds make every page anew, so that testers can follow one link after another to the same page. */
export function neverReuseRoutesInTestBuilds(): void {
  if (!buildEnvironment.production) inject(RouteReuseStrategy).shouldReuseRoute = () => false;
}
