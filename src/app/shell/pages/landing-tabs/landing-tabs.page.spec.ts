/*
 * Tests when the landing page wakes its selected tab and when it tells it that it is being left.
 * The page is built as a plain object with stubbed services, and the tests call Ionic's lifecycle
 * hooks by hand. What the tab hears is collected in order in `told`, so one comparison checks both
 * the calls and their sequence.
 */
import { TestBed } from '@angular/core/testing';
import { MenuController } from '@ionic/angular';
import { HomeKitFlowService } from '../../../homekit/services/homekit-flow.service';
import { ScheduleService } from '../../../scenes/services/schedule.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { LandingPageTabsService } from '../../../ui/tabs/landing-page-tabs.service';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { LandingTabsPage } from './landing-tabs.page';

/** The page itself, without its view; `told` is what the selected tab and the back key heard. */
function setUp(waitForBootstrap = async () => {}) {
  const told: string[] = [];
  const tab = {
    onTabRootViewWillEnter: () => told.push('enter'),
    onTabRootViewWillLeave: () => told.push('leave'),
  };
  // The empty stubs are enough because the code reads little from them: `isHomeKitFlowActive` is
  // undefined on `{}`, so the HomeKit branch is skipped.
  const provide = (token: unknown, value: object) => ({ provide: token, useValue: value });
  TestBed.configureTestingModule({
    providers: [
      provide(AppSessionService, { waitForBootstrap }),
      provide(ScheduleService, { setSortedSchedules: async () => {} }),
      provide(CustomBackActionService, { enableRootBack() {}, disableRootBack() {} }),
      provide(LandingPageTabsService, { selectedTab: tab, loadStorageValues: async () => {} }),
      provide(HomeKitFlowService, {}),
      provide(MenuController, {}),
      provide(WebappViewStateService, {}),
    ],
  });
  // The page calls `inject()` in its field initializers, which works only inside an injection
  // context.
  return { told, page: TestBed.runInInjectionContext(() => new LandingTabsPage()) };
}

/**
 * A timeout runs after all pending promise callbacks, so the awaits in the page's `initialize()`
 * are through by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

describe('LandingTabsPage', () => {
  it('tells the selected tab when another page covers the tabs and when it is gone, but not at the first visit', async () => {
    const { told, page } = setUp();
    page.ionViewWillEnter();
    await settle();
    // The first visit stays silent because the page hasn't been left yet.
    expect(told).toEqual([]);
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    await settle();
    expect(told).toEqual(['leave', 'enter']);
  });

  it('wakes no tab when it was left again before the start had ended', async () => {
    // Replaced by the promise's `resolve` as soon as `ionViewWillEnter()` asks for the bootstrap,
    // so `end()` below releases the waiting page.
    let end = () => {};
    const { told, page } = setUp(() => new Promise((resolve) => (end = resolve)));
    page.ionViewWillEnter();
    page.ionViewWillLeave();
    end();
    await settle();
    // By the time the bootstrap ends the page is hidden, so 'enter' is missing.
    expect(told).toEqual(['leave']);
  });

  it('wakes the tab also when the schedules could not be loaded', async () => {
    // Rejects at the bootstrap, the first await; a failure in any later load ends in the same
    // `catch`.
    const { told, page } = setUp(() => Promise.reject(new Error('no cloud')));
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    await settle();
    expect(told).toEqual(['leave', 'enter']);
  });
});
