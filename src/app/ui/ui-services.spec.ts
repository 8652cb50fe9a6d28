import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ActionSheetController } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { buildEnvironment, buildSettings } from '../../environments/build';
import { ProjectAppId } from '../account/models/project-app-id';
import { answeredOverlay } from '../core/overlays/overlay.testing';
import { AppPlatform } from '../core/platform/app-platform';
import { AppStoreRouterService, AppStoreTarget } from '../core/platform/app-store-router.service';
import { NativeStorageService } from '../core/storage/native-storage.service';
import { HarlundDomainType } from '../core/util/domains';
import { fake } from '../core/util/fake.testing';
import { StringPivotMap } from '../core/util/pivot-map';
import { AppSessionService } from '../session/app-session.service';
import { BaseUrlManagerService } from '../session/connection/base-url-manager.service';
import { ProjectManagerService } from '../session/project-manager.service';
import { SecretButtonDirective } from './directives/secret-button.directive';
import { toAppLanguage } from './language/app-language';
import { createZenDeskDictionary } from './language/zen-desk-links';
import { LandingPageTabsService, LandingPageTabType, LandingTabTourSegment } from './tabs/landing-page-tabs.service';
import { LandingTabsAddButtonDirective } from './tabs/landing-tabs-add-button.directive';

describe('secret button', () => {
  @Component({
    imports: [SecretButtonDirective],
    changeDetection: ChangeDetectionStrategy.OnPush,
    template: '<p appSecretButton (secretButtonActivated)="activations.push($event)">Version</p>',
  })
  class VersionComponent {
    readonly activations: Event[] = [];
  }

  it.each([
    ['seven quick taps', [7], 1],
    ['fourteen quick taps', [14], 2],
    ['six taps and one after a pause', [6, 1], 0],
    ['a new sequence after a pause', [6, 7], 1],
  ])('%s', (_, series, activations) => {
    vi.useFakeTimers();
    const fixture = TestBed.createComponent(VersionComponent);
    for (const taps of series) {
      for (let tap = 0; tap < taps; tap++) {
        vi.advanceTimersByTime(2900);
        fixture.nativeElement.querySelector('p').click();
      }
      vi.advanceTimersByTime(3001);
    }
    vi.useRealTimers();
    expect(fixture.componentInstance.activations.length).toBe(activations);
  });
});

it('the language follows the phone, and two of the help links follow the language', () => {
  expect(['es-419', 'fr-FR', 'de-DE', 'en-GB', '', null].map(toAppLanguage)).toEqual([
    'es-mx',
    'fr-ca',
    'en-us',
    'en-us',
    'en-us',
    'en-us',
  ]);
  const links = Object.entries(createZenDeskDictionary(toAppLanguage('fr')));
  expect(links.filter(([, link]) => link.includes('/hc/fr/')).map(([name]) => name)).toEqual(['main', 'homekit']);
});

it.each([
  [true, AppStoreTarget.AMAZON_ALEXA, 'market://details?id=com.amazon.dee.app'],
  [true, 'other' as AppStoreTarget, `market://details?id=${buildEnvironment.bundle_id}`],
  [false, AppStoreTarget.AMAZON_ALEXA, `itms-apps://${buildSettings.appStore.host}/app/944011620`],
])('on Android %s, the store page of %s is %s', (isAndroid, target, link) => {
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(isAndroid);
  expect(AppStoreRouterService.getDynamicStoreDeepLinkForTarget(target)).toBe(link);
  vi.restoreAllMocks();
});

describe("the maker's apps", () => {
  const baseUrlManager = { selectedCloudType: HarlundDomainType.QA };
  let projects: ProjectManagerService;
  beforeEach(() => {
    baseUrlManager.selectedCloudType = HarlundDomainType.QA;
    TestBed.configureTestingModule({
      providers: [{ provide: BaseUrlManagerService, useValue: fake<BaseUrlManagerService>(baseUrlManager) }],
    });
    projects = TestBed.inject(ProjectManagerService);
  });

  it('are known by their id; anything else is this app', () => {
    const changes: unknown[] = [];
    projects.appIdChanged.subscribe((id) => changes.push(id));
    for (const id of ['nexara', 'nexara', 'NEXARA', '0', undefined, 'hcs']) projects.currentAppId = id;
    expect(changes).toEqual([ProjectAppId.NEXARA, ProjectAppId.VANTRA_SMART, ProjectAppId.HCS]);
  });

  it('have the addresses of the cloud selected at the start', () => {
    baseUrlManager.selectedCloudType = HarlundDomainType.PROD;
    const { makerDomain, nexaraHost } = buildSettings.projects;
    projects.currentAppId = ProjectAppId.HCS;
    expect(projects.projectInfo.url).toBe(`https://hcsqa.${makerDomain}`);
    expect(projects.returnPrefixedProjectUrl('hcs', makerDomain)).toBe(`https://hcs.${makerDomain}`);
    expect(projects.returnPrefixedProjectUrl('', nexaraHost, false)).toBe(`https://${nexaraHost}`);
  });
});

describe('home tabs', () => {
  const stored = new Map<string, unknown>();
  const panels = new StringPivotMap();
  const create = vi.fn(async (_: { buttons: { role: string }[] }) => answeredOverlay({ role: 'room' }));
  let tabs: LandingPageTabsService;
  beforeEach(() => {
    stored.clear();
    TestBed.configureTestingModule({
      providers: [
        provideZonelessChangeDetection(),
        provideTranslateService(),
        { provide: ActionSheetController, useValue: { create } },
        { provide: AppSessionService, useValue: fake<AppSessionService>({ residentialBreakerPanels: panels }) },
        {
          provide: NativeStorageService,
          useValue: {
            getItemOrDefault: async (key: string, fallback: unknown) => stored.get(key) ?? fallback,
            set: (key: string, value: unknown) => stored.set(key, value),
          },
        },
      ],
    });
    tabs = TestBed.inject(LandingPageTabsService);
  });

  it('are toured once, step by step', async () => {
    tabs.exitTabTour();
    expect(stored.size).toBe(0);
    tabs.resetTabTour();
    await tabs.loadStorageValues();
    const steps = Array.from({ length: 4 }, () => {
      const step = [tabs.isTabTourActive, tabs.tabTourSegment, tabs.tabTourAdvanceButtonKey];
      tabs.advanceTabTour();
      return step;
    });
    expect(steps[0]).toEqual([true, LandingTabTourSegment.residenceTab, 'NEXT']);
    expect(steps[3]).toEqual([true, LandingTabTourSegment.sideMenu, 'DONE']);
    await tabs.loadStorageValues();
    expect([tabs.isTabTourActive, stored.get('landingTabsTourCompleted')]).toEqual([false, true]);
  });

  it('offer breakers only where there is a panel', async () => {
    expect((await tabs.promptForDevicesTabActionSheetSelection()).role).toBe('room');
    panels.upsert({ id: 'panel' });
    await tabs.promptForDevicesTabActionSheetSelection();
    expect(create.mock.calls.map(([{ buttons }]) => buttons.map((button) => button.role))).toEqual([
      ['device', 'room', 'cancel'],
      ['device', 'room', 'breakers', 'cancel'],
    ]);
  });

  it('let only the page of the selected tab add something', async () => {
    @Component({
      imports: [LandingTabsAddButtonDirective],
      changeDetection: ChangeDetectionStrategy.OnPush,
      template: `@for (type of types; track type) {
        <p [appLandingTabsAddButton]="type" (add)="added.push($event)"></p>
      }`,
    })
    class TabPagesComponent {
      readonly types = [LandingPageTabType.devices, LandingPageTabType.schedules];
      readonly added: LandingPageTabType[] = [];
    }
    const pages = TestBed.createComponent(TabPagesComponent);
    pages.detectChanges();
    for (const type of [LandingPageTabType.schedules, LandingPageTabType.activities, 7]) {
      tabs.selectedTabType = type;
      await tabs.onAddModel();
    }
    expect(pages.componentInstance.added).toEqual([LandingPageTabType.schedules, LandingPageTabType.devices]);
  });
});
