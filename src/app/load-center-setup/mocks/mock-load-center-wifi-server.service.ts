/*
 * Carries requests from the HTTP transport over a socket in memory to the mock panel's response
 * engine, which sends the replies back the same way. The panel is the one the Bluetooth mock uses,
 * so both transports see the same records.
 */
import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { HttpTransport } from '../../device-link/json-socket/http-transport';
import { JsonSocket } from '../../device-link/json-socket/json-socket';
import { PanelRequest } from '../../device-link/panel-api/load-center-direct-connection-api';
import { LoadCenterEnrollmentTransport, PanelResponse } from '../services/transports/load-center-enrollment-transport';
import { MockLoadCenterBleServerService } from './mock-load-center-ble-server.service';

/** Stands in for the hub's access point: HTTP-like requests reach the mock panel over a socket in memory. */
@Injectable({ providedIn: 'root' })
export class MockLoadCenterWifiServerService implements LoadCenterEnrollmentTransport {
  private readonly panel = inject(MockLoadCenterBleServerService);
  private readonly socket = new JsonSocket({ maxPacketSize: 1024 });

  readonly http = new HttpTransport();

  constructor() {
    // Gives the transport its socket before any request can be sent through it.
    this.http.setSocketRequestSource(this.socket);
    this.enable();
  }

  async initializeForFullEnrollmentFlow(): Promise<void> {
    // Runs again for each full flow, so a second set-up does not begin with the first one's data.
    this.enable();
  }

  sendTransportRequest(request: PanelRequest): Observable<PanelResponse> {
    return this.http.request(request);
  }

  enable(): void {
    // Also clears what was written over Bluetooth, as the records are shared.
    this.panel.resetCachedAttributes();
    this.panel.responseEngine.interceptRequestsFor(this.socket.bufferLayer);
  }
}
