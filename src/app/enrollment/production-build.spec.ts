import { provideHttpClient } from '@angular/common/http';
import { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { buildEnvironment } from '../../environments/build';
import { ModelApi } from '../cloud/model-api';
import { Person } from '../cloud/models/person';
import { HcsAppApi } from '../cloud/services';
import { AppPlatform } from '../core/platform/app-platform';
import { fake } from '../core/util/fake.testing';
import { WifiNetworkPreferencesService } from '../device-link/wifi/wifi-network-preferences.service';
import { loadCenterSetupRoutes } from '../load-center-setup/load-center-setup.routes';
import { AccountManagerService } from '../session/account/account-manager.service';
import { AppSessionService } from '../session/app-session.service';
import { HcsAppManagerService } from '../session/hcs-app-manager.service';
import { WebappNativeDeeplinkUtilityService } from '../ui/deep-links/webapp-native-deeplink-utility.service';
import { ModalManagerService } from '../ui/modals/modal-manager.service';
import { enrollmentRoutes } from './enrollment.routes';
import { EnrollmentDeviceTypeSelectionPage } from './pages/device-type-selection/device-type-selection.page';
import { EnrollmentDownloadMobileAppPage } from './pages/download-mobile-app/download-mobile-app.page';
import { EnrollmentDeviceGenerationSelectionPage } from './pages/generation-selection/generation-selection.page';
import { VantraSmartEnrollmentContextService } from './services/vantra-smart-enrollment-context.service';

// What customers get. The journeys run in developers' builds, which hide nothing and guard nothing.

let restrictions: Record<string, string>;

beforeEach(() => {
  // This object is shared by the whole module graph, so `afterEach` has to put it back.
  buildEnvironment.production = true;
  // Reads `restrictions` when called and not now, which lets `rowsOf` set them after this setup.
  // `{ SMART_BRIDGE: 'BETA' }` becomes one record with the id `SMART_BRIDGE` and the restriction
  // `BETA`.
  const find = () => of(Object.entries(restrictions).map(([id, releaseRestriction]) => ({ id, releaseRestriction })));
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ animated: false }),
      provideTranslateService(),
      provideHttpClient(),
      provideRouter([...enrollmentRoutes, ...loadCenterSetupRoutes]),
      { provide: HcsAppApi, useValue: fake<ModelApi<'HcsApp'>>({ find }) },
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap: async () => true }) },
      { provide: ModalManagerService, useValue: {} },
      {
        provide: WifiNetworkPreferencesService,
        useValue: fake<WifiNetworkPreferencesService>({ loadCloudPreferences: async () => true }),
      },
    ],
  });
});

afterEach(() => {
  buildEnvironment.production = false;
  // Gives back the real platform getters and `window.open` that single tests replace.
  vi.restoreAllMocks();
});

/**
 * The order matters: the restrictions are in place before the manager loads them, and the role is
 * known before the page is created and builds its list.
 */
async function rowsOf(page: Type<{ ionViewWillEnter(): unknown }>, restricted: typeof restrictions, role: string) {
  restrictions = restricted;
  await TestBed.inject(HcsAppManagerService).initialize();
  // An empty role means a person with no mapping at all; `BETA` becomes a mapping named
  // `VANTRA_SMART_BETA`.
  const hcsRoleMappings = role ? [{ id: 1, hcsRole: { id: 1, name: `VANTRA_SMART_${role}` } }] : [];
  TestBed.inject(AccountManagerService).populateRoleMappingsFromPersonModel({ hcsRoleMappings } as Person);
  const fixture = TestBed.createComponent(page);
  // Called by hand, because Ionic's router outlet triggers this hook and `createComponent`
  // doesn't.
  await fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  const rows: HTMLElement[] = [...fixture.nativeElement.querySelectorAll('ion-item')];
  // Joins a row's heading and paragraph, as in `DEVICE_TYPE.DIMMER : FIRST_GENERATION / QDM05,
  // QDM01`. A row with a heading alone has no slash.
  return rows.map((row) => [...row.querySelectorAll('h2, p')].map((line) => line.textContent).join(' / '));
}

describe('the list of device kinds', () => {
  const [motion, bridge, panel, meter] = [
    'DEVICE_TYPE.DIMMER_MOTION_SENSOR',
    'DEVICE_TYPE.BRIDGE',
    'DEVICE_TYPE.LOAD_CENTER',
    'DEVICE_TYPE.LOAD_CENTER_MMA',
  ];

  // A kind in beta is hidden from a person without a role and shown to a beta tester. An internal
  // one stays hidden from the `ALPHA` role, which in turn sees the meter that the other cases
  // don't list.
  it.each([
    [{}, '', [motion, bridge, panel]],
    [{ SMART_BRIDGE: 'BETA' }, '', [motion, panel]],
    [{ SMART_BRIDGE: 'BETA' }, 'BETA', [motion, bridge, panel]],
    [{ MOTION_SENSING_DIMMER: 'INTERNAL' }, 'ALPHA', [bridge, panel, meter]],
  ])('with the restrictions %j and the role %j ends in %j', async (restricted, role, lastRows) => {
    const rows = await rowsOf(EnrollmentDeviceTypeSelectionPage, restricted, role);
    // Compares just the rows below the receptacle. Were that row absent, `indexOf` would give -1
    // and the slice would start at 0, so the whole list would be compared.
    expect(rows.slice(rows.indexOf('DEVICE_TYPE.RECEPTACLE') + 1)).toEqual(lastRows);
  });
});

describe('the generations', () => {
  const dimmers = (second: string) => [
    'DEVICE_TYPE.DIMMER : FIRST_GENERATION / QDM05, QDM01',
    `DEVICE_TYPE.DIMMER : SECOND_GENERATION / ${second}`,
  ];

  // With two-wire devices in beta, the `INTERNAL` role sees them as well: `QMS01` joins the second
  // generation and a no-neutral row appears. Without a role both are left out. A null model type
  // falls back to one generic row without model names.
  it.each([
    ['QDM01', '', dimmers('QDM02')],
    ['QDM01', 'INTERNAL', [...dimmers('QDM02, QMS01'), 'DEVICE_TYPE.DIMMER : NO_NEUTRAL / QDM04']],
    [
      'QPD01',
      'BETA',
      [
        'DEVICE_TYPE.PLUGIN : FIRST_GENERATION / QPS01, QPM01, QPD01',
        'DEVICE_TYPE.PLUGIN : SECOND_GENERATION / QPM02, QPD02',
      ],
    ],
    [null, '', ['DEVICE_TYPE.GENERIC : FIRST_GENERATION']],
  ])('of %s for the role %j, two-wire devices in beta', async (kind, role, rows) => {
    // Set before `rowsOf` creates the page, which takes the kind from this context.
    TestBed.inject(VantraSmartEnrollmentContextService).preliminaryModelType = kind;
    expect(await rowsOf(EnrollmentDeviceGenerationSelectionPage, { VS_2WIRE: 'BETA' }, role)).toEqual(rows);
  });
});

// In a browser the start page and the set-up steps lead to the download page, yet the generation
// selection stays reachable. In the phone app the start leads to the choice of a device kind.
it.each([
  ['/enrollment', false, 'download-mobile-app'],
  ['/enrollment/vantra-smart/enter-device-name', false, 'download-mobile-app'],
  ['/enrollment/load-center', false, 'download-mobile-app'],
  ['/enrollment/generation-selection', false, 'generation-selection'],
  ['/enrollment', true, 'device-type-selection'],
])('%s, in the phone app: %s, shows %s', async (address, isNativeShell, page) => {
  // Replaced before the navigation, since the routes decide by it.
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(isNativeShell);
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  await vi.waitFor(() => expect(router.url).toBe(`/enrollment/${page}`), 4000); // fetches the page
});

// Both badges are clicked in each case: a desktop browser opens two store addresses and hands
// nothing over, a phone's browser hands over twice and opens no store.
it.each([
  ['a desktop browser opens their stores', false, ['apps.apple.com', 'play.google.com'], 0],
  ["a phone's browser tries the installed app", true, [], 2],
])('for the two badges %s', async (_, isMobileWeb, hosts, handOvers) => {
  vi.spyOn(AppPlatform, 'isMobileWeb', 'get').mockReturnValue(isMobileWeb);
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const phoneApp = TestBed.inject(WebappNativeDeeplinkUtilityService);
  // Resolves to true, as when the installed app takes over, so the phone case covers a successful
  // hand-over and not the way on to a store.
  const handOver = vi.spyOn(phoneApp, 'triggerDeepLinkToNativeApp').mockResolvedValue(true);
  const fixture = TestBed.createComponent(EnrollmentDownloadMobileAppPage);
  await fixture.whenStable();
  for (const store of ['App Store', 'Google Play']) fixture.nativeElement.querySelector(`[alt="${store}"]`).click();
  // Compares hosts alone, in the order of the clicks, so the rest of a store address may change
  // without breaking this.
  expect(open.mock.calls.map(([address]) => new URL(address!).host)).toEqual(hosts);
  expect(handOver).toHaveBeenCalledTimes(handOvers);
});
