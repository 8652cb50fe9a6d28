import { provideHttpClient } from '@angular/common/http';
import { APP_BASE_HREF } from '@angular/common';
import {
  ApplicationConfig,
  ErrorHandler,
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
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { buildEnvironment } from '../../environments/build';
import { CapacitorDevicePlugin } from '../core/platform/plugins/capacitor-device.plugin';
import { CapacitorFilePlugin } from '../core/platform/plugins/capacitor-file.plugin';
import { PhoneAndroidPermissionsPlugin } from '../core/platform/plugins/phone-android-permissions.plugin';
import { PreferencesStoragePlugin } from '../core/platform/plugins/preferences-storage.plugin';
import { CorePlatformModule } from '../session/core-platform.module';
import { AppErrorHandlerService } from './app-error-handler.service';
import { appRoutes } from './app.routes';
import { DictionaryLoader } from './dictionary-loader';
import { provideIonic } from './provide-ionic';

export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideBrowserGlobalErrorListeners(),
    provideCheckNoChangesConfig({ exhaustive: true, interval: 500 }),
    { provide: ErrorHandler, useExisting: AppErrorHandlerService },
    { provide: APP_BASE_HREF, useValue: buildEnvironment.base_href },
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    provideIonic({ mode: 'ios', useSetInputAPI: true, innerHTMLTemplatesEnabled: true }),
    provideRouter(appRoutes, withComponentInputBinding(), withDisabledInitialNavigation()),
    provideHttpClient(),
    CorePlatformModule.forRoot({
      storageClass: PreferencesStoragePlugin,
      androidPermissionsClass: PhoneAndroidPermissionsPlugin,
      fileClass: CapacitorFilePlugin,
      deviceClass: CapacitorDevicePlugin,
    }),
    provideTranslateService({
      fallbackLang: 'en-us',
      loader: provideTranslateLoader(DictionaryLoader),
    }),
  ],
};
