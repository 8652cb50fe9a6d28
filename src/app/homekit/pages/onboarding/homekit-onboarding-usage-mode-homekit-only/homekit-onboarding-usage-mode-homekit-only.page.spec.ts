/*
 * Checks where the last onboarding step leads, depending on whether the homes load and whether the
 * person leaves meanwhile. The page class is created without its template, with fakes that write
 * alerts and navigations into one list. Comparing that list at the end checks both what happened
 * and in which order.
 */
import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { fake } from '../../../../core/util/fake.testing';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { StartDialogsService } from '../../../../ui/dialogs/start-dialogs.service';
import { VantraHomeKitAccessoryManagerService } from '../../../services/vantra-home-kit-accessory-manager.service';
import { HomekitOnboardingUsageModeHomekitOnlyPage } from './homekit-onboarding-usage-mode-homekit-only.page';

describe('the last step into HomeKit mode', () => {
  // The columns are the title, whether the homes load, whether the person goes back during the
  // loading, and the expected entries. The two last rows expect an empty list: after going back,
  // neither success nor failure may show.
  it.each([
    ['loaded homes lead to the devices', true, false, ['/homekit/landing']],
    ['homes that fail to load end the mode', false, false, ['alert', '/login']],
    ['loaded homes lead nowhere once the person has gone back', true, true, []],
    ['a failure is not told once the person has gone back', false, true, []],
  ])('%s', async (_, didStart, goesBack, expected) => {
    const host = document.createElement('div');
    const seen: string[] = [];
    // Records the step and resolves to true, as push returns the new length, which is at least 1.
    const go = async (route: string) => !!seen.push(route);
    // The mode stays active in these cases, so in the rows with a return it is the abort signal
    // alone that has to stop the page.
    const manager = fake<VantraHomeKitAccessoryManagerService>({
      isHomeKitFlowActive: true,
      enableHomeKitFlow: async () => true,
      // With the permission already there, the page does not ask for access and needs no overlay.
      // That is why an empty object will do for the loading controller.
      loadCachedPermissionStatus: async () => true,
      initialize: async () => {
        // Ionic sends this event to the host element of a page that is being left. Sending it
        // inside initialize puts the departure in the middle of the loading, before the result is
        // known.
        if (goesBack) host.dispatchEvent(new Event('ionViewWillLeave'));
        return didStart;
      },
    });
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: ElementRef, useValue: new ElementRef(host) },
        {
          provide: VantraHomeKitAccessoryManagerService,
          useValue: fake<VantraHomeKitAccessoryManagerService>(manager),
        },
        {
          provide: AlertDialogManagerService,
          useValue: fake<AlertDialogManagerService>({ showNoHomekitHomesAlert: () => go('alert') }),
        },
        {
          provide: NavController,
          useValue: fake<NavController>({
            // Both kinds of navigation are recorded alike, by their address. The conversion is
            // needed because the controller also accepts a UrlTree.
            navigateForward: (url) => go(String(url)),
            navigateRoot: (url) => go(String(url)),
          }),
        },
        { provide: StartDialogsService, useValue: {} },
        { provide: LoadingController, useValue: {} },
      ],
    });
    // The class calls inject while its fields are set up, which works just inside an injection
    // context.
    const page = TestBed.runInInjectionContext(() => new HomekitOnboardingUsageModeHomekitOnlyPage());

    // Bracket access reaches the protected method, which the template calls in the app.
    await page['onContinue']();

    expect(seen).toEqual(expected);
  });
});
