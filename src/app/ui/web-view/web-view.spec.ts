/*
 * Two services are tried here without a page around them. For the frame, a table gives window
 * width, address, device and sign-in, and each row builds WebappViewStateService from fakes, runs
 * setView() and compares the parts it shows as a string of words. For the footer, keyboard events
 * are sent to the window under a fake clock, because FooterManagerService decides after a delay of
 * 1000 ms.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular';
import { NEVER } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { ProjectManagerService } from '../../session/project-manager.service';
import { FooterManagerService } from './footer-manager.service';
import { WebappViewStateService } from './webapp-view-state.service';

afterEach(() => {
  // The spies sit on static getters of AppPlatform, which all the tests share, so they would
  // otherwise leak into the next one.
  vi.restoreAllMocks();
  vi.useRealTimers();
});

// The widths 992 and 991 lie on either side of the desktop limit. On the wide phone isWebappActive
// is false, so header and footer fall away, while the menu asks for width and sign-in but not for
// a browser: the result is 'menu'.
it.each<[string, { width: number; url: string; isPhone?: boolean; isTablet?: boolean; isLoggedIn?: boolean }, string]>([
  [
    'a home page in a wide browser',
    { width: 1200, url: '/landing-tabs/devices', isLoggedIn: true },
    'header footer menu',
  ],
  ['the same page, signed out', { width: 992, url: '/landing-tabs/devices' }, 'header footer'],
  ['the same page on a tablet', { width: 1100, url: '/a', isLoggedIn: true, isTablet: true }, 'header footer'],
  ['a marketing page', { width: 1200, url: '/wa/landing-page', isLoggedIn: true }, 'header'],
  ['a page in a narrow browser', { width: 991, url: '/login', isLoggedIn: true }, ''],
  ['a web site page in a narrow browser', { width: 800, url: '/reset-password?access_token=x' }, 'header'],
  ['the terms on a phone', { width: 390, url: '/terms', isPhone: true, isLoggedIn: true }, 'header'],
  ['a page on a phone as wide as a desktop', { width: 992, url: '/a', isPhone: true, isLoggedIn: true }, 'menu'],
])(
  'around %s there is: %s',
  async (_, { width, url, isPhone = false, isTablet = false, isLoggedIn = false }, frame) => {
    vi.spyOn(AppPlatform, 'hasGlobalNativeShellInterface', 'get').mockReturnValue(isPhone);
    vi.spyOn(AppPlatform, 'isTablet', 'get').mockReturnValue(isTablet);
    // With NEVER for both event sources, setView() runs just for the constructor and for the call
    // below.
    const projects = { defaultProject: () => undefined, appIdChanged: NEVER, isMyHarlund: true };
    TestBed.configureTestingModule({
      providers: [
        { provide: Platform, useValue: fake<Platform>({ ready: async () => 'dom', width: () => width }) },
        { provide: Router, useValue: fake<Router>({ url, events: NEVER }) },
        { provide: AppSessionService, useValue: {} },
        {
          provide: AccountManagerService,
          useValue: fake<AccountManagerService>({ isLoggedIn, hasAccessTokenId: isLoggedIn }),
        },
        { provide: ProjectManagerService, useValue: fake<ProjectManagerService>(projects) },
      ],
    });
    const view = TestBed.inject(WebappViewStateService);
    // The constructor starts a run of its own without waiting for it; awaiting this one ensures
    // that the view is set before it is read.
    await view.setView();
    // Parts that are not shown become false and are filtered out, so a bare page gives an empty
    // string.
    const shown = [view.showGlobalHeader && 'header', view.showGlobalFooter && 'footer', view.showSplitPane && 'menu'];
    expect(shown.filter(Boolean).join(' ')).toBe(frame);
    expect(view.isWebappActive).toBe(!isPhone);
  },
);

it('the footer makes room for the keyboard of a phone', async () => {
  vi.useFakeTimers();
  const platform = { isNativeShell: true };
  TestBed.configureTestingModule({ providers: [{ provide: HardbPlatform, useValue: fake<HardbPlatform>(platform) }] });
  const footer = TestBed.inject(FooterManagerService);
  // The call is not awaited, since its delay ends only when the fake clock is moved on by the same
  // 1000 ms.
  const focusInput = async () => {
    footer.hideFooter();
    void footer.hideFooterIfNecessary();
    await vi.advanceTimersByTimeAsync(1000);
    return footer.isFooterActive;
  };
  // No keyboard has been announced yet, so the check after the delay brings the hidden footer
  // back.
  expect(await focusInput()).toBe(true);
  window.dispatchEvent(new Event('keyboardDidShow'));
  expect(await focusInput()).toBe(false);
  window.dispatchEvent(new Event('keyboardDidHide'));
  expect(footer.isFooterActive).toBe(true);
  window.dispatchEvent(new Event('keyboardDidShow'));
  expect(await focusInput()).toBe(false);
  // A reset shows the footer but leaves the keyboard marked as visible, so the last check below
  // depends on isNativeShell alone.
  footer.resetFooterState();
  expect(footer.isFooterActive).toBe(true);
  platform.isNativeShell = false;
  expect(await focusInput()).toBe(true);
});
