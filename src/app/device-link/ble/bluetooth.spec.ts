import { computed } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { ScanResult } from '@capacitor-community/bluetooth-le';
import { lastValueFrom, toArray } from 'rxjs';
import { AppPlatform } from '../../core/platform/app-platform';
import { BLE_CLIENT } from './ble-central-driver.service';
import { MockBleDevice } from './mock-ble-device';
import { VantraBleDeviceManagerService } from './vantra-ble-device-manager.service';

const done = <A extends unknown[]>() => vi.fn((..._: A) => Promise.resolve());
const makePlugin = () => ({
  isEnabled: vi.fn(() => Promise.resolve(true)),
  requestEnable: done(),
  requestLEScan: done<[object, (result: Partial<ScanResult>) => void]>(),
  stopLEScan: done(),
  connect: done<[string, () => void, object]>(),
  disconnect: done(),
  discoverServices: done(),
  getServices: () => Promise.resolve([{ uuid: 'service', characteristics: [{ uuid: 'characteristic' }] }]),
  getConnectedDevices: () => Promise.resolve([]),
  getMtu: vi.fn(() => Promise.resolve(185)),
  startNotifications: done(),
  stopNotifications: done(),
  write: done(),
});

let plugin: ReturnType<typeof makePlugin>;
let manager: VantraBleDeviceManagerService;

const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const advertise = (deviceId: string, name?: string, rssi = -60) =>
  plugin.requestLEScan.mock.lastCall![1]({ device: { deviceId, name }, rssi });
const dropLink = () => plugin.connect.mock.lastCall![1]();
const chunk = new ArrayBuffer(1);

function dimmer(advertising?: number[]) {
  const device = manager.parse({ id: 'dimmer', name: 'HARDS-Dimmer 1A01', rssi: -70, advertising })!;
  device.configureVantraVoiceSocket();
  return device;
}

/** Lets the next call wait until the returned function is called. */
function holdBack(operation: { mockImplementationOnce(call: () => Promise<void>): unknown }): () => Promise<unknown> {
  let release!: () => void;
  const held = new Promise<void>((resolve) => (release = resolve));
  operation.mockImplementationOnce(() => held);
  return () => (release(), pass());
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  vi.spyOn(AppPlatform, 'isAndroid', 'get').mockReturnValue(true);
  plugin = makePlugin();
  TestBed.configureTestingModule({ providers: [{ provide: BLE_CLIENT, useValue: () => Promise.resolve(plugin) }] });
  manager = TestBed.inject(VantraBleDeviceManagerService);
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('scans', () => {
  it('gives one object a peripheral, skips a record without an id, and ends after 30 s', async () => {
    const found = lastValueFrom((await manager.startCustomScan(1.5)).pipe(toArray()));
    advertise('a', 'HDV_3F', -70);
    advertise('');
    advertise(' a ', 'HDV_3F', -71);
    await pass(29_999);
    expect(manager.driver.scanning).toBe(true);
    await pass(1);
    const [first, second, ...more] = await found;
    expect([first === second, more, manager.driver.scanning]).toEqual([true, [], false]);
    expect(first).toMatchObject({ rssi: -71, averageRssi: -70, displayName: 'Voice Dimmer 003F' });
    expect(plugin.requestLEScan.mock.calls).toMatchObject([[{ allowDuplicates: true }, expect.anything()]]);
    expect(plugin.stopLEScan).toHaveBeenCalledOnce();

    const shown = computed(() => [first.averageRssi, first.safeName]);
    await manager.startCustomScan();
    expect(shown()).toEqual([0, 'HDV_3F']);
    advertise('a', 'HDV_40', -40);
    expect(shown()).toEqual([-40, 'HDV_40']);
  });

  it.each([
    ['Permission denied.', 'LOCATION_NOT_PERMITTED'],
    ['BLE permission denied', 'LOCATION_NOT_PERMITTED'],
    ['Already scanning.', 'INTERNAL_ERROR'],
  ])('a scan that is refused with "%s" rejects with %s', async (text, code) => {
    plugin.requestLEScan.mockRejectedValueOnce(new Error(text));
    await expect(manager.startCustomScan()).rejects.toMatchObject({ code });
  });

  it('a scan that is stopped while it starts ends, and leaves the radio off', async () => {
    const release = holdBack(plugin.requestLEScan);
    const starting = manager.startCustomScan();
    await pass();
    void manager.stopScanSafe();
    await release();
    expect(await lastValueFrom((await starting).pipe(toArray()))).toEqual([]);
    expect([manager.driver.scanning, plugin.stopLEScan.mock.calls.length]).toEqual([false, 1]);
  });

  it('a scan without a time-out runs on, having switched the radio on when told to', async () => {
    plugin.isEnabled.mockResolvedValueOnce(false);
    manager.driver.autoEnableOperatingSystemDriver = true;
    const ids: string[] = [];
    manager.driver.startScanWithOptions(['bc00'], {}, 0).subscribe(({ id }) => ids.push(id));
    await pass(3_600_000);
    advertise('a');
    expect([ids, manager.driver.scanning, plugin.requestEnable.mock.calls.length]).toEqual([['a'], false, 1]);
    expect(plugin.requestLEScan.mock.lastCall![0]).toMatchObject({
      services: ['0000bc00-0000-1000-8000-00805f9b34fb'],
    });
  });

  it("in a crowd only strangers are forgotten, and a device's enrollment keeps it off the list for 30 s", async () => {
    const device = dimmer();
    await device.markAsEnrolled();
    const focus = manager.parse({ id: 'chosen' }, true);
    manager.parseMany(Array.from({ length: 150 }, (_, index) => ({ id: `${index}`, name: 'Gadget', rssi: -80 })));
    expect([manager.deviceCache.size(), manager.focus === focus, dimmer() === device]).toEqual([100, true, true]);
    await pass(29_000);
    expect(device.isEnrollable).toBe(false);
    await pass(2000);
    expect(device.isEnrollable).toBe(true);
    expect(dimmer([2, 0x2b, 0]).isEnrollable).toBe(false);
  });
});

describe('the socket', () => {
  it.each([
    [185, 150],
    [104, 101],
    [-1, 20],
  ])('on a link of MTU %i writes %i bytes', async (linkMtu, mtu) => {
    plugin.getMtu.mockResolvedValue(linkMtu);
    await dimmer().openSocketConnection();
    expect(dimmer().mtu).toBe(mtu);
  });

  it('opens once, when notifications are confirmed, and closes when the link drops', async () => {
    const device = dimmer();
    const confirm = holdBack(plugin.startNotifications);
    const opened = vi.fn();
    void Promise.all([device.openSocketConnection(), device.openSocketConnection()]).then(opened);
    await pass();
    expect(opened).not.toHaveBeenCalled();
    await confirm();
    await device.openSocketConnection();
    await device.socket.transmit(chunk);
    expect(plugin.connect).toHaveBeenCalledOnce();
    expect(device).toMatchObject({ connected: true, discovery: { services: ['service'] } });

    dropLink();
    expect([device.connected, device.socket.isOpen()]).toEqual([false, false]);
    await expect(device.socket.transmit(chunk)).rejects.toThrow('socket_closed');
    expect(plugin.write).toHaveBeenCalledOnce();
  });

  it.each(['connect', 'getMtu', 'startNotifications'] as const)('disconnects when %s fails', async (step) => {
    plugin[step].mockRejectedValueOnce('refused');
    await expect(dimmer().openSocketConnection()).rejects.toBe('refused');
    expect(plugin.disconnect).toHaveBeenCalled();
    expect(dimmer().connected).toBe(false);
    await dimmer().openSocketConnection();
    expect(dimmer().socket.isOpen()).toBe(true);
  });

  it('makes the next link without waiting for the end of one that never stood', async () => {
    const silence = () => new Promise<void>(() => undefined);
    plugin.connect.mockImplementationOnce(silence);
    plugin.disconnect.mockImplementation(silence);
    const lost = expect(dimmer().openSocketConnection()).rejects.toThrow();
    await pass(10_000);
    await lost;
    await dimmer().openSocketConnection();
    expect(dimmer().socket.isOpen()).toBe(true);
  });

  it('ends a connection that comes after the time-out', async () => {
    const connect = holdBack(plugin.connect);
    await Promise.all([expect(dimmer().openSocketConnection()).rejects.toThrow('Timeout'), pass(10_000)]);
    plugin.disconnect.mockClear();
    await connect();
    expect(plugin.disconnect).toHaveBeenCalledOnce();
    expect(dimmer().socket.isOpen()).toBe(false);
  });

  it('keeps the pause between writes', async () => {
    const { socket } = dimmer();
    socket.hooks.maxSendInterval = 100;
    await socket.open();
    void Promise.all([socket.transmit(chunk), socket.transmit(chunk)]);
    await pass(99);
    expect(plugin.write).toHaveBeenCalledOnce();
    await pass(1);
    expect(plugin.write).toHaveBeenCalledTimes(2);
  });

  it('a close refreshes the services at the next connection, and changes nothing that scans told', async () => {
    const device = dimmer([2, 0x2b, 0]);
    await device.openSocketConnection();
    plugin.disconnect.mockRejectedValueOnce('gone');
    await Promise.all([device.closeActiveSocketAndDisconnect(), pass(500)]);
    expect(plugin.discoverServices).not.toHaveBeenCalled();
    await device.openSocketConnection();
    expect(plugin.discoverServices).toHaveBeenCalledOnce();
    await device.refreshCache();
    expect(device).toMatchObject({ averageRssi: -70, isVantraSmartGen2: true, hasMeshAdvertisingData: true });
  });

  it('links, answers and lets go of a played device without the plugin', async () => {
    const engine = { interceptRequestsFor: vi.fn() };
    const device = MockBleDevice.advertise(manager, { id: 'played', name: 'HARDS-Plug 0001', rssi: -50 }, engine);
    await device.openSocketConnection();
    expect(engine.interceptRequestsFor).toHaveBeenCalledWith(device.socket);
    await Promise.all([device.socket.transmit(chunk), device.writeOtaData(chunk)]);
    expect([device.isVantraSmartGen2, device.socket.isOpen()]).toEqual([true, true]);
    await Promise.all([device.closeActiveSocketAndDisconnect(), pass(500)]);
    expect([device.connected, device.socket.isOpen()]).toEqual([false, false]);
    expect(Object.values(plugin).filter((call) => vi.isMockFunction(call) && call.mock.calls.length)).toEqual([]);
  });
});

it('connects again after each drop until it is told to disconnect', async () => {
  const device = dimmer();
  await device.autoConnect();
  dropLink();
  await pass(1000);
  expect(plugin.connect).toHaveBeenCalledTimes(2);
  await device.disconnect();
  dropLink();
  await pass(60_000);
  expect(plugin.connect).toHaveBeenCalledTimes(2);
});

it('rejects what the plugin denies or lacks', async () => {
  const device = Object.assign(dimmer(), { connected: true });
  await expect(device.isConnected()).rejects.toThrow('Not connected.');
  expect(device.connected).toBe(false);
  await expect(manager.driver.queueCleanup('a')).rejects.toThrow('invalid_api:queueCleanup');
});
