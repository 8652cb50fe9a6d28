/*
 * Drives the back services and controls through a real router and Ionic outlet, with small pages
 * that answer a wish to go back in different ways. Before each test the root component is drawn
 * and its outlet handed to ActivatedRouteCaptureService. Tests then walk with go(), press with
 * pressBack(), and read the address, the modal in front or the events collected.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  provideZonelessChangeDetection,
  signal,
  viewChild,
} from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { provideRouter, Router, withComponentInputBinding } from '@angular/router';
import { IonApp, IonRouterOutlet, ModalController, NavController, provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { LevelFilter, RxConsole } from '../../core/util/logging';
import { ActivatedRouteCaptureService } from './activated-route-capture.service';
import { CustomBackActionService, CustomBackEvent } from './custom-back-action.service';
import { CustomBackButtonComponent } from './custom-back-button.component';
import { CustomBackListenerDirective } from './custom-back-listener.directive';
import { CustomBackTriggerDirective } from './custom-back-trigger.directive';

@Component({
  imports: [CustomBackButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<app-custom-back-button fallbackRouterLink="/landing-tabs/devices" [fallbackAsRoot]="true" />',
})
class PlainPage {}

/**
 * Kept outside the page so that a test can let the button appear long after the page was entered.
 */
const isLoaded = signal(false);

@Component({
  imports: [CustomBackButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '@if (isLoaded()) { <app-custom-back-button /> }',
})
class SlowPage {
  readonly isLoaded = isLoaded;
}

/**
 * Shared with WizardPage, whose field is the same array; beforeEach() therefore empties it in
 * place.
 */
const asked: CustomBackEvent[] = [];

@Component({
  imports: [CustomBackButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<app-custom-back-button id="wizard" [preventDefault]="true" (back)="asked.push($event)" />',
})
class WizardPage {
  readonly asked = asked;
}

@Component({
  imports: [CustomBackListenerDirective, CustomBackTriggerDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<button appCustomBackTrigger appCustomBackListener (back)="close()">Close</button>',
})
class ClosableComponent {
  private readonly modalController = inject(ModalController);
  close(): void {
    void this.modalController.dismiss();
  }
}

@Component({
  imports: [IonApp, IonRouterOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<ion-app><ion-router-outlet /></ion-app>',
})
class RootComponent {
  readonly outlet = viewChild.required(IonRouterOutlet);
}

describe('back navigation', () => {
  let root: ComponentFixture<RootComponent>;
  let router: Router;
  let backAction: CustomBackActionService;

  beforeEach(async () => {
    asked.length = 0;
    TestBed.configureTestingModule({
      providers: [
        provideZonelessChangeDetection(),
        provideIonicAngular({ animated: false }),
        provideTranslateService(),
        provideRouter(
          [
            { path: 'slow', component: SlowPage },
            { path: 'wizard', component: WizardPage },
            { path: 'landing-tabs/devices', component: PlainPage },
            ...['a', 'b', 'login'].map((path) => ({ path, component: PlainPage })),
          ],
          withComponentInputBinding(),
        ),
      ],
    });
    root = TestBed.createComponent(RootComponent);
    // Draws the view, which has to exist before outlet() is read below: a required viewChild
    // throws until then.
    root.autoDetectChanges();
    router = TestBed.inject(Router);
    backAction = TestBed.inject(CustomBackActionService);
    // canOutletGoBack() is false as long as no outlet is set, and a page with others behind it
    // would then pass for a root page.
    TestBed.inject(ActivatedRouteCaptureService).activeRouterOutlet = root.componentInstance.outlet();
  });

  async function go(...paths: string[]): Promise<void> {
    for (const path of paths) {
      await TestBed.inject(NavController).navigateForward(path);
      await root.whenStable();
    }
  }

  async function pressBack(): Promise<void> {
    // Enters below the handler that initialize() sets up, so neither the key's priority nor
    // goBackInOverlay() takes part.
    await backAction.emitHardwareBackEvent();
    // emitHardwareBackEvent() is done once the listeners have been called, not when the navigation
    // or dismissal they began is over.
    await new Promise((resolve) => setTimeout(resolve, 50));
    await root.whenStable();
  }

  it('a press acts on the page entered last, and on the one before when the user is there again', async () => {
    await go('/landing-tabs/devices', '/a', '/b');
    await pressBack();
    expect(router.url).toBe('/a');
    await pressBack();
    expect(router.url).toBe('/landing-tabs/devices');
  });

  it('leaves a page that was opened alone for its fallback', async () => {
    await TestBed.inject(NavController).navigateRoot('/login');
    // The back stack now holds /login and /a, so canGoBackDynamic() is true; pop() has to answer
    // false, with no page behind in the outlet, before execute() takes the fallback.
    await TestBed.inject(NavController).navigateRoot('/a');
    await root.whenStable();
    await pressBack();
    expect(router.url).toBe('/landing-tabs/devices');
  });

  it('a button that comes later than its page belongs to that page, not to the next', async () => {
    await go('/a', '/slow');
    // No navigation is under way by now, the case in which captureOwnRoute() gives the address
    // entered last, /slow.
    isLoaded.set(true);
    await root.whenStable();
    await go('/b');
    await pressBack();
    expect(router.url).toBe('/slow');
    await pressBack();
    expect(router.url).toBe('/a');
  });

  it('hands the wish to the page that decides itself', async () => {
    await go('/a', '/wizard');
    await pressBack();
    // The address stays and one event arrives: with preventDefault the button reports the wish and
    // leaves the page to act on it.
    expect([router.url, asked.length]).toEqual(['/wizard', 1]);
    (document.querySelector('#wizard ion-button') as HTMLElement).click();
    expect(asked.map((event) => [event.buttonId, event.isHardwareSource])).toEqual([
      ['', true],
      ['wizard', false],
    ]);
  });

  it('a tap stays out of the log, whose console would keep the page that was left', async () => {
    const logged: unknown[] = [];
    const log = RxConsole.enable(LevelFilter.TRACE, ({ optionalParams }) => logged.push(...optionalParams));
    await go('/a', '/wizard');
    (document.querySelector('#wizard ion-button') as HTMLElement).click();
    log.unsubscribe();
    // Proves that the tap arrived; without it an empty result below would say nothing.
    expect(asked.length).toBe(1);
    // Looks one level into each logged value, where a whole CustomBackEvent would show its click
    // as $event. The ?? {} is for null and undefined, on which Object.values() throws.
    expect(logged.filter((value) => Object.values(value ?? {}).some((part) => part instanceof Event))).toEqual([]);
  });

  it('closes the modal in front and leaves the page behind it alone', async () => {
    await go('/a', '/b');
    const rootBacks: CustomBackEvent[] = [];
    backAction.onRootBack.subscribe((event) => rootBacks.push(event));
    backAction.enableRootBack();
    const modalController = TestBed.inject(ModalController);
    const behind = await modalController.create({ component: ClosableComponent });
    await behind.present();
    // Both modals listen; topListeningModal() picks this later one, so the first press closes it
    // and the one behind is left to the second press.
    await (await modalController.create({ component: ClosableComponent })).present();
    await pressBack();
    expect(await modalController.getTop()).toBe(behind);
    await pressBack();
    expect(await modalController.getTop()).toBeUndefined();
    expect([router.url, rootBacks]).toEqual(['/b', []]);
    await pressBack();
    expect(router.url).toBe('/a');
  });

  it('tells of a press on a root page', async () => {
    await go('/login');
    const rootBacks: CustomBackEvent[] = [];
    backAction.onRootBack.subscribe((event) => rootBacks.push(event));
    // Not counted: rootBackEnabled is still false, and onRootBack checks it as the event passes.
    await backAction.emitHardwareBackEvent();
    backAction.enableRootBack();
    await backAction.emitHardwareBackEvent();
    expect(rootBacks.length).toBe(1);
  });

  // Going back needs more than one address on the stack. /a, /b, /login, /a finds /a at index 0
  // and keeps slice(0, 1), one entry; home starts anew with itself alone; home and then /a makes
  // two.
  it.each<[string, string[], boolean]>([
    ['home ends the way back', ['/a', '/landing-tabs/devices'], false],
    ['a known address cuts the way back to it', ['/a', '/b', '/login', '/a'], false],
    ['any other address lengthens it', ['/landing-tabs/devices', '/a'], true],
  ])('%s', async (_, paths, canGoBack) => {
    const routes = TestBed.inject(ActivatedRouteCaptureService);
    for (const path of paths) await router.navigateByUrl(path);
    expect(routes.canGoBack()).toBe(canGoBack);
    expect(routes.lastKnownRoute?.url).toBe(paths.at(-1));
  });
});
