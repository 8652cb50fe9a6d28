/*
 * Collects what is needed to talk to devices directly, without the app's pages. Services are taken
 * from the injector of the running app, so a caller shares their state with the app, while the
 * device and panel classes are handed over unbuilt. The local phone build loads this on demand and
 * passes in the injector once the app has started.
 */
import { Injector } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { NativeHttpClient } from '../app/core/platform/plugins/native-http-client';
import { WifiControl } from '../app/core/platform/plugins/wifi-control';
import { VantraBleDeviceManagerService } from '../app/device-link/ble/vantra-ble-device-manager.service';
import { DeviceOtaJsonApi } from '../app/device-link/device-api/device-ota-json-api';
import { JsonSocketTransportLayer } from '../app/device-link/device-api/json-socket-transport-layer';
import { NgVantraSmartIotDeviceApi } from '../app/device-link/device-api/vantra-smart-iot-device-api';
import { VantraVoiceBleApi } from '../app/device-link/device-api/vantra-voice-ble-api';
import { LoadCenterDirectConnectionApi } from '../app/device-link/panel-api/load-center-direct-connection-api';
import { NgIotNetworkManager } from '../app/device-link/wifi/iot-network-manager';
import { WifiDirectConnectionStateMachineService } from '../app/device-link/wifi/wifi-direct-connection-state-machine.service';
import { HttpClientMaskService } from '../app/session/connection/http-client-mask.service';

/**
 * Derived from the function, so a new member there shows up in the type by itself.
 */
export type DeviceLink = ReturnType<typeof deviceLinkOf>;

/** The running app's own services, and the classes of which a caller makes its own. */
export function deviceLinkOf(injector: Injector) {
  // Lookups happen at once, and a service without a provider makes the whole call throw. The two
  // RxJS functions come along because a caller that reaches this through the window object has no
  // imports of its own.
  return {
    bluetooth: injector.get(VantraBleDeviceManagerService),
    wifiDirect: injector.get(WifiDirectConnectionStateMachineService),
    wifiControl: injector.get(WifiControl),
    networkManager: injector.get(NgIotNetworkManager),
    accessPointApi: injector.get(NgVantraSmartIotDeviceApi),
    httpMask: injector.get(HttpClientMaskService),
    nativeHttp: injector.get(NativeHttpClient),
    DeviceOtaJsonApi,
    JsonSocketTransportLayer,
    LoadCenterDirectConnectionApi,
    VantraVoiceBleApi,
    firstValueFrom,
    map,
  };
}
