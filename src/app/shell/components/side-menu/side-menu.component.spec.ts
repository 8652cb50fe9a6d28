/*
 * Tests the class of the side menu without drawing its template: the instance is made inside an
 * injection context, so that inject and the constructor's effect work although there is no view.
 * One test lets the overlay and the menu fail during a sign-out, the other presses the secret
 * button and follows whether log files are offered.
 */
import { provideHttpClient } from '@angular/common/http';
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { LoadingController } from '@ionic/angular/loading-controller';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { buildEnvironment } from '../../../../environments/build';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { LogManagerService } from '../../../support/services/log-manager.service';
import { MODAL_PAGES } from '../../../ui/modals/modal-modules-bundle';
import { CorePlatformModule } from '../../core-platform.module';
import { SideMenuComponent } from './side-menu.component';

/**
 * An ElementRef normally comes from the node that a component is rendered on; there is none here,
 * so the body is provided in its place. The empty objects do only as long as no test calls a
 * method on them.
 */
function create(): SideMenuComponent {
  TestBed.configureTestingModule({
    providers: [
      { provide: ElementRef, useValue: new ElementRef(document.body) },
      { provide: LogManagerService, useValue: {} },
      { provide: MODAL_PAGES, useValue: {} },
      provideHttpClient(),
      provideIonicAngular({ animated: false }),
      provideRouter([]),
      provideTranslateService(),
      CorePlatformModule.forRoot(),
    ],
  });
  return TestBed.runInInjectionContext(() => new SideMenuComponent());
}

// The environment is one object shared by all tests here, so a production flag left on would
// change the next menu created.
afterEach(() => {
  buildEnvironment.production = false;
  vi.restoreAllMocks();
});

it('signs out also when neither the overlay opens nor the menu closes', async () => {
  const menu = create();
  // The rejection leaves the sign-out without an overlay, so there is nothing to present or
  // dismiss, and the remaining steps still have to run.
  vi.spyOn(TestBed.inject(LoadingController), 'create').mockRejectedValue('no overlay');
  vi.spyOn(TestBed.inject(MenuController), 'close').mockRejectedValue('no menu');
  const logout = vi.spyOn(TestBed.inject(AccountManagerService), 'logout').mockResolvedValue(true);
  const navigate = vi.spyOn(TestBed.inject(NavController), 'navigateRoot').mockResolvedValue(true);
  await menu.onLogout();
  expect(logout).toHaveBeenCalledOnce();
  expect(navigate).toHaveBeenCalledWith('/login');
});

// The last three values are the offers expected before any press, after one and after two. On
// another cloud the production build starts with false, the first press gives true and the second
// false again.
it.each([
  ['a development build always offers', false, true, [true, true, true]],
  ['the usual cloud never offers', true, true, [false, false, false]],
  ['on another cloud the secret button offers and hides', true, false, [false, true, false]],
])('%s the log files', (_, production, hasProdSelected, offers) => {
  // Has to be set before the menu is created, because the button's signal takes its first value
  // from it.
  buildEnvironment.production = production;
  const menu = create();
  vi.spyOn(TestBed.inject(BaseUrlManagerService), 'hasProdSelected', 'get').mockReturnValue(hasProdSelected);
  for (const isOffered of offers) {
    expect(menu.showLogSendButton).toBe(isOffered);
    menu.toggleShowLogSendButton();
  }
});
