import { Injectable } from '@angular/core';
import { firstValueFrom, Observable, throwError, timeout } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { assert } from '../../core/util/errors';
import { HttpLikeRequest, NgHttpClientLikeMethod } from '../../core/util/http-like';
import { isPopulatedString } from '../../core/util/values';
import { WiFiServerConfig } from './wifi-server-config';

const REPLY_TIMEOUT_MS = 10_000;

/** Whether the device answered the last request to it. */
export enum IotNetworkDirectConnectionState {
  UNKNOWN = 'UNKNOWN',
  CONNECTED = 'CONNECTED',
  DISCONNECTED = 'DISCONNECTED',
}

/** The way to a device while the phone is on its access point, and the test that the phone is back online. */
@Injectable({ providedIn: 'root' })
export class NgIotNetworkManager {
  /** Taken to be the address that the panel's hub has on its access point. */
  readonly serverConfig = new WiFiServerConfig({ protocol: 'http', host: '10.10.0.1', port: 13107 });

  /** Carries a request and gives the reply's body. Whoever connects to a device chooses the HTTP client by it. */
  onRequest: (request: HttpLikeRequest) => Observable<unknown> = () => throwError(() => new Error('no_request_hook'));

  private state = IotNetworkDirectConnectionState.UNKNOWN;

  get directConnectionState(): IotNetworkDirectConnectionState {
    return this.state;
  }

  resetDirectConnectionState(): void {
    this.state = IotNetworkDirectConnectionState.UNKNOWN;
  }

  async sendToDevice(method: NgHttpClientLikeMethod, route: string, body?: string): Promise<unknown> {
    try {
      const reply = await this.send({ method, url: this.serverConfig.getCompleteUrl(route), body });
      this.state = IotNetworkDirectConnectionState.CONNECTED;
      return reply;
    } catch (error) {
      this.state = IotNetworkDirectConnectionState.DISCONNECTED;
      throw error;
    }
  }

  /** Rejects unless the chosen cloud answers. */
  async assertIsOnline(): Promise<void> {
    const url = `${CloudApiSettings.getPath()}/apiversion`;
    assert(isPopulatedString(await this.send({ method: NgHttpClientLikeMethod.GET, url })), 'not_online');
  }

  private send(request: HttpLikeRequest): Promise<unknown> {
    return firstValueFrom(this.onRequest(request).pipe(timeout(REPLY_TIMEOUT_MS)));
  }
}
