import { Injectable } from '@angular/core';
import { map, Observable, throwError, timer } from 'rxjs';
import { sleep } from '../../core/util/async';
import { HttpLikeRequest } from '../../core/util/http-like';
import type { DeviceUpdateServer } from './wiced-http-server.service';
import type { WifiLocalUpdateTarget } from './wifi-local-update-target';

/** Stands in for a device's update server in a browser: it takes every image, and installs none. */
@Injectable({ providedIn: 'root' })
export class MockWicedHttpServerService implements DeviceUpdateServer {
  start(): Promise<void> {
    return sleep(100);
  }

  addressOf(target: WifiLocalUpdateTarget): string {
    return target.wifiLocalOtaGetDeviceIPAddress();
  }

  request({ method }: HttpLikeRequest): Observable<{ status: number; data: string }> {
    return method === 'POST' ? timer(50).pipe(map(() => ({ status: 200, data: '' }))) : throwError(() => 'unknown API');
  }

  hasInstalled(): boolean {
    return true;
  }
}
