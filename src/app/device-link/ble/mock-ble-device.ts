import { concat, NEVER, Observable, of } from 'rxjs';
import { ByteDuplex } from '../json-socket/json-socket';
import { BleCentralDriverService } from './ble-central-driver.service';
import { CharacteristicRef, PeripheralRecord } from './peripheral-record';
import { VantraBleDeviceManagerService } from './vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from './vantra-smart-ble-device';

const PACKET_SIZE = 1024;

/** Answers what a socket sends, by the socket itself. */
interface MockServer {
  interceptRequestsFor(socket: ByteDuplex): void;
}

/** A peripheral that no radio reaches: its links always stand, and a mock server answers its socket. */
export class MockBleDevice extends VantraSmartBleDevice {
  override readonly hasCertificate = false;
  override mtu = PACKET_SIZE;

  constructor(
    driver: BleCentralDriverService,
    id: string,
    private readonly server: MockServer,
  ) {
    super(driver, id);
  }

  /** Has a scan hear it, at its first sighting and every later one. */
  static advertise(
    manager: VantraBleDeviceManagerService,
    record: PeripheralRecord,
    server: MockServer,
  ): MockBleDevice {
    const { deviceCache, driver } = manager;
    if (!deviceCache.get(record.id)) deviceCache.set(record.id, new MockBleDevice(driver, record.id, server));
    return manager.parse(record) as MockBleDevice;
  }

  override async openSocketConnection(): Promise<void> {
    await this.socket.open();
    this.server.interceptRequestsFor(this.socket);
  }

  override connect(): Observable<PeripheralRecord> {
    const connection = concat(of({ id: this.id, services: [], characteristics: [] }), NEVER);
    this.registerTerminalConnectionState(connection);
    return connection;
  }

  override async disconnect(): Promise<void> {
    this.emitConnectionStateEvent('Central Disconnected', true);
  }

  override startBufferNotification(_: CharacteristicRef, onStarted?: () => void): Observable<ArrayBuffer> {
    onStarted?.();
    return NEVER;
  }

  /** The server has taken the bytes from the socket. */
  override async writeBuffer(): Promise<void> {}
}
