import { inject, Injectable } from '@angular/core';
import { map, Observable } from 'rxjs';
import { getLoggerForName } from '../../../core/util/logging';
import { PanelRequest } from '../../../device-link/panel-api/load-center-direct-connection-api';
import { WifiDirectConnectionStateMachineService } from '../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiServerConfig } from '../../../device-link/wifi/wifi-server-config';
import { HttpClientMaskService } from '../../../session/connection/http-client-mask.service';
import { LoadCenterEnrollmentUtilityService } from '../load-center-enrollment-utility.service';
import { LoadCenterEnrollmentTransport, PanelResponse } from './load-center-enrollment-transport';

const logger = getLoggerForName('LoadCenterWifiEnrollmentService');

const NO_STATUS = -1234;

/** The way to a hub over its own access point. */
@Injectable({ providedIn: 'root' })
export class LoadCenterWifiEnrollmentService implements LoadCenterEnrollmentTransport {
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly http = inject(HttpClientMaskService);
  private readonly directConnection = inject(WifiDirectConnectionStateMachineService);

  private readonly server = new WiFiServerConfig({ protocol: 'http', host: '10.10.0.1', port: 13107 });

  async initializeForFullEnrollmentFlow(): Promise<void> {
    const { flowEnded } = this.setup;
    this.http.setUseNativeMask(true);
    this.http.revertTemporaryNativeTimeout(); // a failed wait for the internet leaves its short one behind
    await this.directConnection.disableInternetConnectionServicesAndInitialize();
    if (flowEnded.aborted) await this.directConnection.enableInternetConnectionServicesAndReset();
  }

  sendTransportRequest(given: PanelRequest): Observable<PanelResponse> {
    const request = { ...given, url: this.server.getCompleteUrl(given.url) };
    logger.debug(`${request.method} ${request.url}`);
    return this.http.request(request).pipe(map(({ status, body }) => ({ code: status ?? NO_STATUS, body })));
  }
}
