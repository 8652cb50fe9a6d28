/*
 * Tests the Bluetooth enrollment transport against a simulated device, from finding it to joining
 * a network. The real transport and context run, while the calls of the device API are spied on
 * and answer from one mutable `status` object. A test usually changes that object, connects,
 * starts an operation and lets `outcomeOf` run the fake clock to the end. How often the device was
 * asked is checked as closely as the outcome, since the polling limits are part of the behavior.
 */
import { TestBed } from '@angular/core/testing';
import { from, lastValueFrom, toArray } from 'rxjs';
import { sleep } from '../../../core/util/async';
import { getErrorCode } from '../../../core/util/errors';
import { fake } from '../../../core/util/fake.testing';
import { RxDuplex } from '../../../core/util/streams';
import { VantraBleDeviceManagerService } from '../../../device-link/ble/vantra-ble-device-manager.service';
import { VantraSmartBleDevice } from '../../../device-link/ble/vantra-smart-ble-device';
import { DeviceStatus } from '../../../device-link/device-api/device-requests';
import { WiFiNetworkInfo } from '../../../device-link/wifi/wifi-network-info';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { DeviceEnrollmentFlowType, VantraSmartEnrollmentApiType } from '../../models/enrollment-types';
import { outcomeOf, restoreTimersAndMocks, serial, setUpEnrollment } from '../enrollment.testing';
import { VantraSmartBleEnrollmentApiBaseService } from './ble-enrollment-api.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(restoreTimersAndMocks);

/**
 * The join test below expects `wps`, the only option in the list, to be sent as the security type.
 */
const home = new WiFiNetworkInfo({
  id: 2,
  ssid: 'Home',
  password: 'secret',
  securityType: '',
  securityTypeOptions: ['wps'],
});
/**
 * The status of a device that is fully joined: right network, linked and subscribed to the cloud.
 */
const online = { ssid: 'Home', linkStatus: 'Connected', iotConnectionStatus: 'Subscribed' };

async function setUp({ version = '2.0.0', type = 'GEN_2' } = {}) {
  const manager = { stopScanSafe: vi.fn(), startCustomScan: vi.fn() };
  const { context } = setUpEnrollment([
    { provide: VantraBleDeviceManagerService, useValue: fake<VantraBleDeviceManagerService>(manager) },
    { provide: BaseUrlManagerService, useValue: { selectedCloudType: 'QA' } },
  ]);
  await context.reset();
  context.targetApiType = VantraSmartEnrollmentApiType.VANTRA_SMART_BLE_GEN_2;
  const transport = TestBed.inject(VantraSmartBleEnrollmentApiBaseService);
  const device = {
    harlundAdvertisingType: type,
    hasCertificate: true,
    socket: Object.assign(new RxDuplex(), { isOpen: () => status.isLinked !== false }),
    configureVantraVoiceSocket: vi.fn(),
    openSocketConnection: vi.fn(),
    closeActiveSocketAndDisconnect: vi.fn(),
    markAsEnrolled: vi.fn(),
  };
  // Changing this object in a test changes the device's next answer.
  const status: DeviceStatus & { isLinked?: boolean } = { serialNumber: serial, version, model: 'QDM02' };
  const { api } = transport;
  const calls = {
    encrypt: vi.spyOn(api, 'encryptSession').mockResolvedValue(true),
    status: vi.spyOn(api, 'getStatus').mockImplementation(async () => ({ ...status })),
    startScan: vi.spyOn(api, 'startWifiNetworkScan').mockResolvedValue({ scanning: true }),
    networks: vi.spyOn(api, 'getNetworks').mockResolvedValue({ networks: [{ ssid: 'Home' }] }),
    join: vi.spyOn(api, 'setWifiCredentials').mockResolvedValue({}),
    cloudSetup: vi.spyOn(api, 'setHarlundCloudSetup').mockResolvedValue({}),
    finish: vi.spyOn(api, 'setConfigurationFinished').mockResolvedValue({}),
  };
  const open = () => transport.openCommunicationsForDevice(device as unknown as VantraSmartBleDevice);
  // Also reads the status once, so the transport knows the state of the device before the
  // operation under test.
  const connect = () => open().then(() => transport.getStatus());
  // Two stages: the promise gives the stream, and `toArray` delivers only once the stream
  // completes.
  const networks = async () => lastValueFrom((await transport.vsEnrollmentLoadRemoteConnections()).pipe(toArray()));
  return { context, transport, manager, device, status, calls, open, connect, networks };
}

type Fixture = Awaited<ReturnType<typeof setUp>>;

it('numbers the enrollable devices in the order first seen, and keeps the entry of one that comes again', async () => {
  const { transport, manager } = await setUp();
  const seen = (id: string, more = {}) => ({
    id,
    displayName: id,
    isVantraSmartGen2: true,
    isEnrollable: true,
    ...more,
  });
  // Two of the five are dropped, one for not being enrollable and one for not being Gen 2. That
  // leaves b, a and b again, numbered 0, 1 and 0.
  manager.startCustomScan.mockResolvedValue(
    from([
      seen('mesh', { isEnrollable: false }),
      seen('b'),
      seen('other', { isVantraSmartGen2: false }),
      seen('a'),
      seen('b'),
    ]),
  );
  const entries = await lastValueFrom((await transport.vsEnrollmentLoadP2pConnections()).pipe(toArray()));
  expect(entries.map(({ id, ssid }) => `${id} ${ssid}`)).toEqual(['0 b', '1 a', '0 b']);
  // The same object, not just an equal one.
  expect(entries[2]).toBe(entries[0]);
});

describe('the link', () => {
  it('stays plain for a firmware update', async () => {
    const { context, calls, open } = await setUp();
    context.flowType = DeviceEnrollmentFlowType.BLE_OTA;
    await open();
    expect(calls.encrypt).not.toHaveBeenCalled();
  });

  it('is closed again when the flow ended while it was being made', async () => {
    const { transport, device, calls, open } = await setUp();
    const events: string[] = [];
    device.openSocketConnection.mockImplementation(() => sleep(1000).then(() => events.push('opened')));
    device.closeActiveSocketAndDisconnect.mockImplementation(() => events.push('closed'));
    // The flow ends at 500 ms, halfway through the 1000 ms that opening takes. The socket
    // therefore still opens, and has to be closed afterwards.
    setTimeout(() => void transport.vsEnrollmentP2pDisconnect(), 500);
    expect(await outcomeOf(open())).toBeInstanceOf(Error);
    // Only the last two events count, as the disconnect may have logged a close of its own before
    // the socket opened.
    expect(events.slice(-2)).toEqual(['opened', 'closed']);
    expect(calls.encrypt).not.toHaveBeenCalled();
  });

  // The last column is how often the device is marked as enrolled: once if it accepts, not at all
  // if it refuses.
  it.each([
    ['accepts', () => sleep(1000), 1],
    ['refuses', () => sleep(1000).then(() => Promise.reject({ code: 500 })), 0],
  ])('is closed once, after the answer of a device that %s the end of its set-up', async (_, answer, marks) => {
    const { transport, device, calls, open } = await setUp();
    await open();
    calls.finish.mockImplementation(answer as never);
    // Swallows the refusal, so that `Promise.all` waits for all three calls in both cases.
    const complete = () => transport.completeConfiguration().catch(() => undefined);
    const all = Promise.all([complete(), complete(), transport.vsEnrollmentP2pDisconnect()]);
    // The answer takes 1000 ms, so at 900 ms the link must still stand although a disconnect was
    // already requested.
    await vi.advanceTimersByTimeAsync(900);
    expect(device.closeActiveSocketAndDisconnect).not.toHaveBeenCalled();
    // One more completion after everything is over must neither ask nor close again.
    await outcomeOf(all.then(complete));
    expect(calls.finish).toHaveBeenCalledOnce();
    expect(device.closeActiveSocketAndDisconnect).toHaveBeenCalledOnce();
    expect(device.markAsEnrolled).toHaveBeenCalledTimes(marks);
  });
});

describe('the networks', () => {
  // The last column holds the arguments expected for the request. For Gen 2 they change between
  // 1.1.7 and 1.1.8, and only if the scan really started; the bridge at 0.9.9 keeps the first
  // form, while the voice dimmer has the second even at 0.1.
  it.each([
    ['GEN_2', '1.1.7', true, [false, 60_000]],
    ['GEN_2', '1.1.8', true, [true, 15_000]],
    ['GEN_2', '1.1.8', false, [false, 60_000]],
    ['BRIDGE', '0.9.9', true, [false, 60_000]],
    ['VOICE_DIMMER', '0.1', true, [true, 15_000]],
  ])('of a %s at %s, whose scan starts: %s', async (type, version, scanning, request) => {
    const { calls, connect, networks } = await setUp({ type, version });
    calls.startScan.mockResolvedValue({ scanning });
    await connect();
    // The device named only the SSID; the other fields are filled in by the transport.
    expect(await outcomeOf(networks())).toMatchObject([
      { id: 0, ssid: 'Home', securityType: '', signalStrength: -250 },
    ]);
    expect(calls.networks.mock.calls).toEqual([request]);
  });

  it('are asked for 30 times at most, through failures, and no more for a scan that was replaced', async () => {
    const { calls, connect, networks } = await setUp();
    // Every answer says that the scan is still running, so only the limit ends the polling.
    calls.networks.mockResolvedValue({ scanning: true, networks: [{ ssid: 'Home' }] });
    await connect();
    const first = networks().catch((error: Error) => error.message);
    await vi.advanceTimersByTimeAsync(1000);
    // Falls to the second scan, whose 30 requests thus give 29 results. The one request of the
    // first scan makes 31 in all.
    calls.networks.mockRejectedValueOnce('time-out');
    expect(await outcomeOf(networks())).toHaveLength(29);
    expect([await first, calls.networks.mock.calls.length]).toEqual(['destroyed', 31]);
  });

  // An empty list would tell the person that there are no networks. With no usable answer the
  // stream has to fail instead, after 30 refusals or as soon as the link is found broken.
  it.each([
    ['refuses every request', 30, ({ calls }: Fixture) => void calls.networks.mockRejectedValue({ code: 500 })],
    ['leaves while it scans', 1, ({ status }: Fixture) => void setTimeout(() => (status.isLinked = false), 1000)],
  ])('are not said to be none when the device %s', async (_, requests, breakDown) => {
    const fixture = await setUp();
    fixture.calls.networks.mockResolvedValue({ scanning: true, networks: [] });
    await fixture.connect();
    // Only after connecting, so that the trouble hits the scan and not the link.
    breakDown(fixture);
    expect(await outcomeOf(fixture.networks())).toEqual(new Error('no_network_list'));
    expect(fixture.calls.networks).toHaveBeenCalledTimes(requests);
  });
});

describe('the join', () => {
  // The columns are the status before, what the request changes in it, whether the network is
  // kept, the outcome and the number of status reads. The outcome false stands for `never_joined`,
  // and a string is the expected error code. Being subscribed ends the polling after 2 reads, a
  // missing Wi-Fi connection after 10, and a cloud connection without subscription is settled
  // after 5.
  it.each([
    ['succeeds', {}, online, false, true, 2],
    ['succeeds on the network that the device had', online, online, false, true, 2],
    ['fails without Wi-Fi', {}, {}, false, false, 10],
    ['fails on the former network', { ...online, ssid: 'Old' }, {}, false, false, 10],
    ['makes do with a connection to the cloud', {}, { ...online, iotConnectionStatus: 'Connected' }, false, true, 5],
    ['fails without the cloud', {}, { ...online, iotConnectionStatus: 'None' }, false, 'CLOUD_JOIN', 5],
    ['fails without the cloud where it was online before', online, { iotConnectionStatus: 'None' }, false, false, 5],
    [
      'fails without the cloud where it had none before',
      { ...online, iotConnectionStatus: 'None' },
      {},
      false,
      'CLOUD_JOIN',
      5,
    ],
    [
      'needs the subscription where the network is kept',
      { iotConnectionStatus: 'Connected' },
      {},
      true,
      'CLOUD_JOIN',
      3,
    ],
  ])('%s', async (_, before, after, keepsNetwork, succeeds, reads) => {
    const { transport, context, status, calls, connect } = await setUp();
    Object.assign(status, before);
    await connect();
    // With this set, the cloud set-up call takes the place of the Wi-Fi credentials, which is why
    // the mock below is chosen by it.
    context.skipWifiCredentialsForJoinProcedure = keepsNetwork;
    const send = async () => (Object.assign(status, after), calls.status.mockClear(), {});
    // The status changes at the moment of the request, and the count starts again there, so reads
    // made before it don't matter.
    calls[keepsNetwork ? 'cloudSetup' : 'join'].mockImplementation(send);
    const join = transport.vsEnrollmentAssignRemoteConnection(home, context.flowEnded, 'key').then(() => true);
    const outcome = await outcomeOf(join.catch((error: unknown) => getErrorCode(error, error)));
    expect(outcome).toBe(succeeds || 'never_joined');
    expect(calls.status).toHaveBeenCalledTimes(reads);
  });

  // An answer of 425 still ends in success here, where the device reports itself online. A 400
  // reaches the caller unchanged.
  it.each([
    [425, true],
    [400, { code: 400 }],
  ])('is sent once, and the answer %i gives %j', async (code, outcome) => {
    const { transport, context, status, calls, connect } = await setUp();
    Object.assign(status, online);
    await connect();
    calls.join.mockRejectedValue({ code });
    const join = transport.vsEnrollmentAssignRemoteConnection(home, context.flowEnded, 'key').then(() => true);
    expect(await outcomeOf(join)).toEqual(outcome);
    // One call only, with the network's id, name, password and security type, then the cloud type
    // from the stubbed base URL manager and the registration key.
    expect(calls.join.mock.calls).toEqual([[2, 'Home', 'secret', 'wps', 'QA', 'key']]);
  });

  // Both cases set the same two flags; they differ in whether the status is still asked for. A
  // broken link gets no reads, a standing one all 10.
  it.each([
    ['a broken link is not asked again', { isLinked: false }, 0],
    ['a link that stands is', {}, 10],
  ])('after a lost answer the cloud will tell: %s', async (_, after, reads) => {
    const { transport, context, status, calls, connect } = await setUp();
    Object.assign(status, { ssid: 'Old' });
    await connect();
    calls.join.mockImplementation(() => {
      Object.assign(status, after);
      // From here on reads fail too, so the device can't confirm which network it is on.
      calls.status.mockClear().mockRejectedValue(new Error('no answer'));
      return Promise.reject(new Error('no answer'));
    });
    await outcomeOf(transport.vsEnrollmentAssignRemoteConnection(home, context.flowEnded, 'key'));
    expect([context.hasDeviceFallenSilent, context.mayHaveKeptFormerNetwork]).toEqual([true, true]);
    expect(calls.status).toHaveBeenCalledTimes(reads);
  });

  // The credentials are accepted here and only the status reads fail. Whether the link is still
  // open then decides if the device counts as silent.
  it.each([
    ['has left', false, true],
    ['only fails to answer', true, false],
  ])('has to begin with a new link when the device %s', async (_, isLinked, isLost) => {
    const { transport, context, status, calls, connect } = await setUp();
    await connect();
    status.isLinked = isLinked;
    calls.status.mockRejectedValue(new Error('no answer'));
    await outcomeOf(transport.vsEnrollmentAssignRemoteConnection(home, context.flowEnded, 'key'));
    expect(context.hasDeviceFallenSilent).toBe(isLost);
  });

  it('asks the device no more once the flow has ended', async () => {
    const { transport, context, calls, connect } = await setUp();
    await connect();
    // The count is cleared in the same step that ends the flow, so a single later read would fail
    // the test.
    setTimeout(() => (context.endFlow(), calls.status.mockClear()), 7000);
    await outcomeOf(transport.vsEnrollmentAssignRemoteConnection(home, context.flowEnded, 'key'));
    expect(calls.status).not.toHaveBeenCalled();
  });
});
