import { Observable } from 'rxjs';
import { PanelRequest } from '../../../device-link/panel-api/load-center-direct-connection-api';

export interface PanelResponse {
  /** an HTTP status */
  code: number;
  body: unknown;
}

/** Carries requests to a hub that is not on the home's network yet. */
export interface LoadCenterEnrollmentTransport {
  initializeForFullEnrollmentFlow(): Promise<void>;
  /** The stream's first item is the response. */
  sendTransportRequest(request: PanelRequest): Observable<PanelResponse>;
}
