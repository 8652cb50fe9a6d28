/*
 * Assembles the root providers with which the application starts: change detection without zones,
 * error handling, routing, HTTP, the Capacitor plugins, the modal pages and the translations. The
 * three app initializers are called during bootstrap, and Angular waits for the promises or
 * observables that they return; it does not run them one after another, so none may count on an
 * earlier one having finished. The router's initial navigation is disabled, so bootstrapping alone
 * opens no page and the first navigation has to be started explicitly.
 */
import { APP_BASE_HREF, LocationStrategy } from '@angular/common';
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import {
  ApplicationConfig,
  ErrorHandler,
  inject,
  provideAppInitializer,
  provideBrowserGlobalErrorListeners,
  provideCheckNoChangesConfig,
  provideZonelessChangeDetection,
} from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withDisabledInitialNavigation,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { buildEnvironment } from '../../environments/build';
import { firstCalls } from '../cloud/first-calls';
import { freshReplies } from '../cloud/fresh-replies';
import { releasePagesAfterLastOverlay } from '../core/overlays/release-pages';
import { PhoneAndroidPermissionsPlugin } from '../core/platform/plugins/android-permissions.capacitor';
import { CapacitorDevicePlugin } from '../core/platform/plugins/device.capacitor';
import { CapacitorFilePlugin } from '../core/platform/plugins/files.capacitor';
import { PreferencesStoragePlugin } from '../core/platform/plugins/storage.capacitor';
import { keepStrayTapsOffSliders } from '../core/platform/stray-taps';
import { PageKeepingLocation } from '../ui/back/page-keeping-location';
import { DictionaryLoader } from '../ui/language/dictionary-loader';
import { WholeDictionary } from '../ui/language/whole-dictionary';
import { MODAL_PAGES } from '../ui/modals/modal-modules-bundle';
import { appRoutes } from './app.routes';
import { CorePlatformModule } from './core-platform.module';
import { modalPages } from './modal-pages';
import { AppErrorHandlerService } from './services/app-error-handler.service';

/**
 * With useExisting the ErrorHandler token leads to the same AppErrorHandlerService that others
 * inject; useClass would create a separate instance. Requests pass firstCalls before freshReplies,
 * and responses come back in the reverse order. Without zones a view needs a notification, such as
 * a changed signal or markForCheck, and in development the exhaustive check every 500 ms reports
 * bindings that changed without one. Route parameters, query and data are bound to component
 * inputs of the same name, so a name must be changed on both sides.
 */
export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideBrowserGlobalErrorListeners(),
    provideCheckNoChangesConfig({ exhaustive: true, interval: 500 }),
    { provide: ErrorHandler, useExisting: AppErrorHandlerService },
    { provide: APP_BASE_HREF, useValue: buildEnvironment.base_href },
    { provide: LocationStrategy, useClass: PageKeepingLocation },
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideIonicAngular({ mode: 'ios', useSetInputAPI: true }),
    provideRouter(appRoutes, withComponentInputBinding(), withDisabledInitialNavigation()),
    provideHttpClient(withInterceptors([firstCalls, freshReplies])),
    CorePlatformModule.forRoot({
      storageClass: PreferencesStoragePlugin,
      androidPermissionsClass: PhoneAndroidPermissionsPlugin,
      fileClass: CapacitorFilePlugin,
      deviceClass: CapacitorDevicePlugin,
    }),
    { provide: MODAL_PAGES, useValue: modalPages },
    provideTranslateService({
      fallbackLang: 'en-us',
      loader: provideTranslateLoader(DictionaryLoader),
    }),
    provideAppInitializer(() => inject(WholeDictionary).prepare()),
    provideAppInitializer(releasePagesAfterLastOverlay),
    provideAppInitializer(keepStrayTapsOffSliders),
  ],
};
