/*
 * Renders three support views with faked services and checks what depends on the person's
 * situation: the help link, the target of the way back and the phone number. Each test goes
 * through show(), which sets up the injector and draws the view once. Services are taken from the
 * injector only after that, because TestBed accepts no more providers once it has been used.
 */
import { Provider, signal, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, expect, it, vi } from 'vitest';
import { fake } from '../../core/util/fake.testing';
import { HomeKitFlowService } from '../../homekit/services/homekit-flow.service';
import { ProService } from '../../pro/services/pro.service';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { SupportContactCardComponent } from '../components/support-contact-card.component';
import { supportContacts } from '../models/support-contacts';
import { SupportContactUsPage } from './support-contact-us/support-contact-us.page';
import { SupportDashboardPage } from './support-dashboard/support-dashboard.page';

/**
 * The providers of the test come last, so they win over the defaults. The first change detection
 * has already run when the page is returned.
 */
function show(component: Type<unknown>, ...providers: Provider[]) {
  TestBed.configureTestingModule({ providers: [provideRouter([]), provideTranslateService(), ...providers] });
  const fixture = TestBed.createComponent(component);
  fixture.detectChanges();
  return { fixture, page: fixture.nativeElement as HTMLElement };
}

// window.open is shared by the tests, so its spy has to be removed after each one.
afterEach(() => vi.restoreAllMocks());

// The account is signed in exactly where the HomeKit flow is off. The second row thereby also
// shows that the flow is asked before the account, as /login would be the target otherwise.
it.each([
  ['the cloud', false, '/categories/', '/landing-tabs'],
  ['HomeKit', true, 'HomeKit', '/homekit/landing'],
])('with homes of %s, help and the way back are theirs', (_, isHomeKitFlowActive, help, home) => {
  // Keeps a real window from opening and records the address that the click asks for.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { fixture, page } = show(
    SupportDashboardPage,
    { provide: AccountManagerService, useValue: fake<AccountManagerService>({ isLoggedIn: !isHomeKitFlowActive }) },
    { provide: HomeKitFlowService, useValue: fake<HomeKitFlowService>({ isHomeKitFlowActive }) },
  );
  const back = vi.spyOn(TestBed.inject(NavController), 'navigateBack').mockResolvedValue(true);
  // The first item is the one that leads to the help pages.
  page.querySelector('ion-item')!.click();
  // Fires the event straight on the page's first child, so the test needs no knowledge of the
  // header's own markup.
  fixture.debugElement.children[0].triggerEventHandler('back');
  // Compares the first argument of each call only; navigation options are left aside.
  expect([open.mock.lastCall?.[0], back.mock.lastCall?.[0]]).toEqual([expect.stringContaining(help), home]);
});

it('shows installers their own phone line, as long as they work for an organization', () => {
  const organizationId = signal<number | null>(3);
  // The signal itself serves as the getter. The page reads a plain property, yet its template
  // comes to depend on the signal, so set(null) below is enough to have the OnPush page drawn
  // again.
  const pro = Object.defineProperty({}, 'organizationId', { get: organizationId });
  const { fixture, page } = show(
    SupportContactUsPage,
    { provide: ProService, useValue: fake<ProService>(pro) },
    { provide: AccountManagerService, useValue: fake<AccountManagerService>({ isLoggedIn: true }) },
  );
  // Of the coloured buttons, the second carries the phone number.
  expect(page.querySelectorAll('ion-button[color]')[1].textContent).toContain(supportContacts.proPhone);
  organizationId.set(null);
  fixture.detectChanges();
  expect(page.querySelectorAll('ion-button[color]')[1].textContent).toContain(supportContacts.consumerPhone);
});

it('dials digits only from the contact card', () => {
  const links = [...show(SupportContactCardComponent).page.querySelectorAll('a')].map(({ href }) => href);
  // 1-800-555-0142 has 11 digits; a dash left in the link would break the match.
  expect(links).toEqual([`mailto:${supportContacts.email}`, expect.stringMatching(/^tel:\d{11}$/)]);
});
