import { inject, Injectable } from '@angular/core';
import { HttpTransport } from '../../device-link/json-socket/http-transport';
import { JsonSocket } from '../../device-link/json-socket/json-socket';
import { MockLoadCenterBleServerService } from './mock-load-center-ble-server.service';

/** Stands in for the hub's access point: HTTP-like requests reach the mock panel over a socket in memory. */
@Injectable({ providedIn: 'root' })
export class MockLoadCenterWifiServerService {
  private readonly panel = inject(MockLoadCenterBleServerService);
  private readonly socket = new JsonSocket({ maxPacketSize: 1024 });

  readonly http = new HttpTransport();

  constructor() {
    this.http.setSocketRequestSource(this.socket);
    this.enable();
  }

  enable(): void {
    this.panel.resetCachedAttributes();
    this.panel.responseEngine.interceptRequestsFor(this.socket.bufferLayer);
  }
}
