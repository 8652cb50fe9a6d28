import { inject, Injectable } from '@angular/core';
import { innerErrorOf, statusOf } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { optObject } from '../../core/util/values';
import { WifiDirectConnectionStateMachineService } from '../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { DEFAULT_BREAKER_DISCOVERY_TIMEOUT } from '../../load-center/models/breaker-setup';
import { PanelCloud, PanelCloudService } from './panel-cloud.service';
import { LoadCenterBleEnrollmentService } from './transports/load-center-ble-enrollment.service';
import { LoadCenterEnrollmentTransport } from './transports/load-center-enrollment-transport';
import { LoadCenterWifiEnrollmentService } from './transports/load-center-wifi-enrollment.service';

const logger = getLoggerForName('PanelSetupTargetService');

/** The panel that a flow sets up, chosen when the flow starts: one in the house, or the one that developers play with. */
export interface PanelSetupTarget {
  readonly wifi: LoadCenterEnrollmentTransport;
  readonly bluetooth: LoadCenterBleEnrollmentService;
  readonly cloud: PanelCloud;
  /** Seconds for which the hub searches for breakers. */
  readonly discoverySeconds: number;
  /** After the order to join a network, with whatever came back for it. Ends when the phone is online again. */
  finishNetworkJoin(reply: unknown, flowEnded: AbortSignal): Promise<void>;
}

@Injectable({ providedIn: 'root' })
export class PanelSetupTargetService implements PanelSetupTarget {
  private readonly directConnection = inject(WifiDirectConnectionStateMachineService);

  readonly wifi = inject(LoadCenterWifiEnrollmentService);
  readonly bluetooth = inject(LoadCenterBleEnrollmentService);
  readonly cloud = inject(PanelCloudService);
  readonly discoverySeconds = DEFAULT_BREAKER_DISCOVERY_TIMEOUT;

  async finishNetworkJoin(reply: unknown, flowEnded: AbortSignal): Promise<void> {
    if (isHubsRefusal(reply)) throw reply;
    if (!isAck(reply)) logger.warn('the hub may have joined without an answer: ', reply);
    await this.directConnection.waitForOnlineState(undefined, flowEnded);
  }
}

const isAck = (reply: unknown) => optObject(reply).messageType === 'ACK';

/** A failure that the hub itself has told, by its status or by an error record. Noise on the line is neither. */
function isHubsRefusal(reply: unknown): boolean {
  if (reply instanceof Error || isAck(reply)) return false;
  const status = statusOf(reply) ?? Number(optObject(reply).code);
  return status === 0 ? false : status >= 400 || !!innerErrorOf(reply).code;
}
