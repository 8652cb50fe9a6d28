import { inject, Injectable } from '@angular/core';
import { delay, filter, Observable, of } from 'rxjs';
import { VantraSmartBleDevice } from '../../device-link/ble/vantra-smart-ble-device';
import { LoadCenterBleEnrollmentService } from '../services/transports/load-center-ble-enrollment.service';
import { MockLoadCenterBleServerService } from './mock-load-center-ble-server.service';

const SCAN_DELAY_MS = 50;
const PACKET_SIZE = 128;

/** Hears three hubs, each of which is the mock panel. */
@Injectable({ providedIn: 'root' })
export class MockLoadCenterBleEnrollmentService extends LoadCenterBleEnrollmentService {
  private readonly panel = inject(MockLoadCenterBleServerService);

  override async initializeForFullEnrollmentFlow(): Promise<void> {
    this.devices.driver.setMocked(true);
  }

  override async determineBluetoothAvailability(): Promise<boolean> {
    return true;
  }

  protected override async startScan(): Promise<Observable<VantraSmartBleDevice>> {
    return of(...this.devices.parseMany(this.panel.getAdvertisements())).pipe(filter(Boolean), delay(SCAN_DELAY_MS));
  }

  protected override async link(device: VantraSmartBleDevice): Promise<void> {
    this.panel.resetCachedAttributes();
    this.panel.responseEngine.interceptRequestsFor(device.socket);
    this.bleApi.jsonSocket.maxPacketSize = PACKET_SIZE;
  }
}
