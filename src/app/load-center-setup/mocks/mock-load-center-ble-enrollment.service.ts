/*
 * Replaces the radio parts of the Bluetooth enrollment with devices in memory, while the rest is
 * inherited. A scan turns the mock panel's advertisements into devices whose requests its response
 * engine answers, and linking to one opens a socket to that same panel.
 */
import { inject, Injectable } from '@angular/core';
import { delay, Observable, of } from 'rxjs';
import { MockBleDevice } from '../../device-link/ble/mock-ble-device';
import { VantraSmartBleDevice } from '../../device-link/ble/vantra-smart-ble-device';
import { LoadCenterBleEnrollmentService } from '../services/transports/load-center-ble-enrollment.service';
import { MockLoadCenterBleServerService } from './mock-load-center-ble-server.service';

const SCAN_DELAY_MS = 50;
const PACKET_SIZE = 128;

/** Hears three hubs, each of which is the mock panel. */
@Injectable({ providedIn: 'root' })
export class MockLoadCenterBleEnrollmentService extends LoadCenterBleEnrollmentService {
  private readonly panel = inject(MockLoadCenterBleServerService);

  override async determineBluetoothAvailability(): Promise<boolean> {
    return true;
  }

  protected override async startScan(): Promise<Observable<VantraSmartBleDevice>> {
    const { responseEngine } = this.panel;
    // The three devices share one response engine, so whichever is chosen, the same state answers.
    const hubs = this.panel
      .getAdvertisements()
      .map((advertisement) => MockBleDevice.advertise(this.devices, advertisement, responseEngine));
    // The delay makes the devices arrive after the subscription has returned; all three come
    // together after 50 ms, and then the stream completes.
    return of(...hubs).pipe(delay(SCAN_DELAY_MS));
  }

  protected override async link(device: VantraSmartBleDevice): Promise<void> {
    // Each link starts from fresh data, so names and positions written over an earlier connection
    // are gone.
    this.panel.resetCachedAttributes();
    await device.openSocketConnection();
    this.bleApi.jsonSocket.maxPacketSize = PACKET_SIZE;
  }
}
