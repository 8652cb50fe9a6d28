import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { NativeHttpSerializer } from '../../core/platform/plugins/native-http-client';
import { sleep } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { HttpLikeRequest } from '../../core/util/http-like';
import { Semver } from '../../core/util/semver';
import { HttpClientMaskService } from '../../session/connection/http-client-mask.service';
import { isDeviceAddress } from '../models/local-ota-transfer';
import { WifiLocalUpdateTarget } from './wifi-local-update-target';

const START_MS = 3000;

/** The small web server with which a device takes its firmware. A transfer uses one from its beginning to its end. */
export interface DeviceUpdateServer {
  start(target: WifiLocalUpdateTarget, stop: AbortSignal): Promise<void>;
  addressOf(target: WifiLocalUpdateTarget): string;
  request(request: HttpLikeRequest): Observable<{ data: unknown }>;
  /** Whether a device that is back runs the new firmware. */
  hasInstalled(target: WifiLocalUpdateTarget, version: string): boolean;
}

@Injectable({ providedIn: 'root' })
export class WicedHttpServerService implements DeviceUpdateServer {
  private readonly http = inject(HttpClientMaskService);

  async start(target: WifiLocalUpdateTarget, stop: AbortSignal): Promise<void> {
    await target.wifiLocalOtaOnPrepareDeviceForTransfer(stop);
    await sleep(START_MS);
  }

  addressOf(target: WifiLocalUpdateTarget): string {
    const address = target.wifiLocalOtaGetDeviceIPAddress();
    assert(isDeviceAddress(address), 'invalid_ip');
    return address;
  }

  request(request: HttpLikeRequest): Observable<{ data: unknown }> {
    // The client serves the whole app, so another caller may have changed its serializer since the last piece.
    this.http.setUseNativeMask(true, NativeHttpSerializer.raw);
    return this.http.request(request);
  }

  /** One that threw the image away comes back too. */
  hasInstalled(target: WifiLocalUpdateTarget, version: string): boolean {
    return Semver.gte(target.wifiLocalOtaGetDeviceVersion(), version);
  }
}
