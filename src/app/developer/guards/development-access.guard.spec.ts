/*
 * Runs the real guard and the real developer routes in a router with a mocked location, while
 * session and base URLs are fakes. Each test calls `start`, navigates and looks at the address it
 * ends up on. The build flag is shared by the whole module, so it is reset after each test.
 */
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { afterEach, expect, it } from 'vitest';
import { buildEnvironment } from '../../../environments/build';
import { sleep } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { AppSessionService } from '../../session/app-session.service';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { developerRoutes } from '../developer.routes';

/** An app that is just starting: the stored choice of cloud counts only once the start has ended. */
function start(production: boolean, storedCloud: 'PROD' | 'QA') {
  buildEnvironment.production = production;
  // Starts out as the opposite of a stored QA, so a guard that didn't wait for the start would
  // refuse and fail the test.
  const baseUrls = { hasProdSelected: true };
  let started: Promise<unknown>;
  // One promise serves all calls. A fresh one per call would write the stored cloud back over a
  // choice that a test makes later.
  const waitForBootstrap = () => (started ??= sleep(0).then(() => (baseUrls.hasProdSelected = storedCloud === 'PROD')));
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: 'login', children: [] }, ...developerRoutes]),
      provideLocationMocks(),
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap }) },
      { provide: BaseUrlManagerService, useValue: fake<BaseUrlManagerService>(baseUrls) },
    ],
  });
  return { router: TestBed.inject(Router), baseUrls };
}

afterEach(() => (buildEnvironment.production = false));

// The first row gets in by its build alone, the second only through the stored cloud.
it.each([
  ["a developers' build on the production cloud", false, 'PROD'],
  ["a published build whose stored cloud is the testers'", true, 'QA'],
] as const)('opens as the first address of %s', async (_, production, storedCloud) => {
  const { router } = start(production, storedCloud);
  await router.navigateByUrl('/development');
  expect(router.url).toBe('/development/dashboard');
});

it('is an unknown first address to a published build on the production cloud', async () => {
  // NG04002 is Angular's error for an address that no route matches: canMatch refused it.
  await expect(start(true, 'PROD').router.navigateByUrl('/development/rssi-testing')).rejects.toThrow('NG04002');
});

// From "/login" the refusal comes from canActivate, from the dashboard from canActivateChild.
// canMatch lets both pass, as the router has navigated before.
it.each(['/login', '/development/dashboard'])('leaves %s in place once the production cloud is chosen', async (url) => {
  const { router, baseUrls } = start(true, 'QA');
  await router.navigateByUrl('/development/dev-pages');
  await router.navigateByUrl(url);
  baseUrls.hasProdSelected = true;
  expect(await router.navigateByUrl('/development/image-roster')).toBe(false);
  expect(router.url).toBe(url);
});
