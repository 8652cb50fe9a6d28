import { EnvironmentProviders, inject, provideAppInitializer, Provider, Type } from '@angular/core';
import { CloudApiModule } from '../cloud/cloud-api.module';
import { AppPlatform } from '../core/platform/app-platform';
import { AndroidPermissionsPlugin, NullAndroidPermissionsPlugin } from '../core/platform/plugins/android-permissions';
import { DevicePlugin, NullDevicePlugin } from '../core/platform/plugins/device';
import { FilePlugin, NullFilePlugin } from '../core/platform/plugins/files';
import { HttpPlugin, NullHttpPlugin } from '../core/platform/plugins/http';
import { NullStoragePlugin, StoragePlugin } from '../core/platform/plugins/storage';
import { NativeStorageService } from '../core/storage/native-storage.service';
import { getLoggerForName } from '../core/util/logging';

const logger = getLoggerForName('CorePlatformModule');

/** The classes behind the phone's facilities. A facility without one does nothing. */
export interface CorePlatformOptions {
  storageClass?: Type<StoragePlugin>;
  androidPermissionsClass?: Type<AndroidPermissionsPlugin>;
  fileClass?: Type<FilePlugin>;
  deviceClass?: Type<DevicePlugin>;
  httpClass?: Type<HttpPlugin>;
}

export class CorePlatformModule {
  /** Also keeps the access token in the app's own store. */
  static forRoot(options: CorePlatformOptions = {}): (Provider | EnvironmentProviders)[] {
    const slots: [Type<object>, Type<object> | undefined][] = [
      [NullStoragePlugin, options.storageClass],
      [NullAndroidPermissionsPlugin, options.androidPermissionsClass],
      [NullFilePlugin, options.fileClass],
      [NullDevicePlugin, options.deviceClass],
      [NullHttpPlugin, options.httpClass],
    ];
    const supplied = slots.filter(([, plugin]) => plugin);
    return [
      supplied.map(([slot, plugin]) => ({ provide: slot, useExisting: plugin })),
      CloudApiModule.forRoot(NativeStorageService),
      provideAppInitializer(() => {
        const loading = loadPlugins(supplied.map(([slot]) => inject(slot)));
        // In a browser nothing that happens at the start depends on them.
        return AppPlatform.hasGlobalNativeShellInterface ? loading : undefined;
      }),
    ];
  }
}

/** A plugin may fetch what it will be asked for. */
interface Loadable {
  load?(): Promise<void>;
}

/** The app also starts without the plugins that fail. */
async function loadPlugins(plugins: (object & Loadable)[]): Promise<void> {
  const loads = plugins.map((plugin) => plugin.load?.().catch((error) => logger.error('plugin not available', error)));
  await Promise.all(loads);
}
