/*
 * Bundles the two mock transports with a cloud that answers by itself, so a set-up can run through
 * in a browser. Most cloud steps only wait or return a fixed result; the forced update is passed
 * to the manager's own mock.
 */
import { inject, Injectable } from '@angular/core';
import { sleep } from '../../core/util/async';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { PanelCloud } from '../services/panel-cloud.service';
import { PanelSetupTarget } from '../services/panel-setup-target.service';
import { MockLoadCenterBleEnrollmentService } from './mock-load-center-ble-enrollment.service';
import { MockLoadCenterWifiServerService } from './mock-load-center-wifi-server.service';

const PAUSE_MS = 1000;

/** The panel of a developer's browser. Neither a hub nor the cloud hears of its set-up. */
@Injectable({ providedIn: 'root' })
export class MockPanelSetupTargetService implements PanelSetupTarget {
  private readonly manager = inject(LoadCenterManagerService);

  readonly wifi = inject(MockLoadCenterWifiServerService);
  readonly bluetooth = inject(MockLoadCenterBleEnrollmentService);
  readonly discoverySeconds = 20;

  readonly cloud: PanelCloud = {
    discoverPanelById: async () => {
      await sleep(PAUSE_MS);
      // Ready at the first query, so a caller that polls for this status needs no second round.
      return { residentialBreakerPanel: { status: 'READY' } };
    },
    claimPanel: () => sleep(PAUSE_MS),
    startForcedUpdateProcessById: (panelId) => this.manager.mockForcedUpdateProcessById(panelId),
    // Resolves at once and removes nothing, unlike the steps that pause.
    removePanelById: async () => {},
  };

  /**
   * Resolves after the pause and has no failing path, so a join through this target succeeds.
   */
  finishNetworkJoin(): Promise<void> {
    return sleep(PAUSE_MS);
  }
}
