import { TestBed } from '@angular/core/testing';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AppPlatform } from '../../core/platform/app-platform';
import { NullDevicePlugin } from '../../core/platform/plugins/device';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { SerializationTransportContext } from '../../core/util/serialization';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { annotateDeviceAccessPointNetwork } from './device-access-point-names';
import { WiFiNetworkInfo } from './wifi-network-info';
import { WifiNetworkSelectionService } from './wifi-network-selection.service';

const localKey = '$WIFI_NETWORK_CREDENTIALS$Café';
const cloudKey = 'wifiNetworks$values';
let phone: Map<string, string>;
let cloud: Map<string, string>;
let selection: WifiNetworkSelectionService;

/** As after a restart: only what is stored remains. */
function startApp(uuid = 'this phone', userId: number | null = null): void {
  const serializationContext = new SerializationTransportContext({
    getItem: async (key) => cloud.get(key) ?? '',
    setItem: async (key, value) => cloud.set(key, value),
    remove: async (key) => cloud.delete(key),
  });
  const storage = {
    set: (key: string, value: string) => phone.set(key, value),
    getItemOrDefault: async (key: string, fallback: string) => phone.get(key) ?? fallback,
    remove: (key: string) => phone.delete(key),
    driver: { keys: async () => [...phone.keys()] },
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: NativeStorageService, useValue: storage },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getCurrentUserId: () => userId }) },
      { provide: NullDevicePlugin, useValue: fake<NullDevicePlugin>({ uuid }) },
      {
        provide: AppPreferencesManagerService,
        useValue: fake<AppPreferencesManagerService>({ manager: { serializationContext } }),
      },
    ],
  });
  selection = TestBed.inject(WifiNetworkSelectionService);
}

const report = (id: number, ssid: string, signalStrength = -60) =>
  selection.upsertNetworkWithLoadedMetadata(new WiFiNetworkInfo({ id, ssid, signalStrength }));
const listed = () => selection.networks.map(({ id, ssid }) => `${id} ${ssid}`);

async function remember(password: string): Promise<void> {
  await selection.selectNetwork(await report(0, 'Café'));
  selection.wifiPassword = password;
  selection.rememberWifiPassword = true;
  await selection.savePasswordIfNecessary();
}

beforeEach(() => {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  [phone, cloud] = [new Map<string, string>(), new Map<string, string>()];
  startApp();
});

afterEach(() => vi.restoreAllMocks());

it.each([
  ['Harlund Device 1A2B', false, '1A2B'],
  ['My Harlund-Device-00FF', false, '00FF'],
  ['Harlund Device 1a2b', true, ''],
  ['HARDS-QSW02-12AB', false, ''],
  ['Wi-Fi-0123456789AB', false, ''],
  ['Wi-Fi-0123456789A', true, ''],
  ['HDATA-BOXED-01F01', false, ''],
])('"%s" is a home network: %s', async (ssid, isListed, serialNumber) => {
  const { extras } = annotateDeviceAccessPointNetwork(await report(0, ssid));
  expect(extras).toEqual({ serialNumber, isHarlundDevice: !!serialNumber });
  expect(listed()).toHaveLength(isListed ? 1 : 0);
});

it.each([
  [{ ssidHex: '436166c3a9' }, 'Café', true, true],
  [{ ssid: ' ', securityType: 'open' }, ' ', false, false],
  [{ ssidHex: '0000', securityType: '' }, '\0\0', false, true],
])('the network %j shows as %j', (fields, ...expected) => {
  const network = new WiFiNetworkInfo(fields);
  expect([network.displaySsid, network.hasDisplayableSsid(), network.isSecure()]).toEqual(expected);
});

it.each([
  ['a higher level replaces it', -40, ['2 Maple', '1 Birch', '3 Lake']],
  ['an equal level does not', -69, ['1 Birch', '3 Lake', '0 Maple']],
  ['an unknown level does not', -250, ['1 Birch', '3 Lake', '0 Maple']],
])('of a name that comes twice, %s', async (_, strength, expected) => {
  await Promise.all([report(0, 'Maple', -72), report(3, 'Lake'), report(1, 'Birch'), report(2, 'Maple', strength)]);
  expect(listed()).toEqual(expected);
});

it.each(['Maple', 'Lake'])('a rescan in another order keeps the choice of %s and its typed password', async (ssid) => {
  await Promise.all([report(0, 'Maple'), report(1, 'Lake')]);
  await selection.selectNetwork(selection.networks.find((network) => network.ssid === ssid));
  selection.wifiPassword = 'typed';
  await Promise.all([report(0, 'Lake'), report(1, 'Maple')]);
  expect(listed()).toEqual(['0 Lake', '1 Maple']);
  await report(2, ssid, -30);
  expect(selection.targetNetwork).toMatchObject({ id: 2, ssid, password: 'typed' });
  expect(selection.networks.map(({ password }) => password)).toEqual(['typed', '']);
  await selection.selectNetwork();
  expect(await selection.savePasswordIfNecessary()).toBe(false);
});

it('another list brings back what was typed for the chosen network, and the wish not to remember it', async () => {
  await selection.selectNetwork(await report(0, 'Maple'));
  selection.wifiPassword = 'typed';
  selection.beginNewList();
  await Promise.all([report(0, 'Lake'), report(1, 'Maple')]);
  expect(selection.networks.map(({ ssid, password }) => [ssid, password])).toEqual([
    ['Lake', ''],
    ['Maple', 'typed'],
  ]);
  await selection.selectNetwork(selection.networks[1]);
  expect(selection.rememberWifiPassword).toBe(false);
});

it('remembers a password encrypted, for this phone only, and fills it into a new row only', async () => {
  await remember('sesame');
  expect(atob(phone.get(localKey)!)).not.toContain('sesame');
  expect(cloud.size).toBe(0);
  startApp('another phone');
  expect((await report(0, 'Café')).password).toBe('');
  startApp();
  await selection.selectNetwork(await report(0, 'Café'));
  expect(selection.wifiPassword).toBe('sesame');
  selection.wifiPassword = '';
  await report(0, 'Café');
  expect(selection.wifiPassword).toBe('');
});

it('brings a password that has failed back neither as typed nor as remembered, until it has worked', async () => {
  await remember('sesame');
  const offered = async () => {
    selection.beginNewList();
    await selection.selectNetwork(await report(0, 'Café'));
    return selection.wifiPassword;
  };
  const passwords = [await offered()];
  selection.rejectPassword();
  passwords.push(await offered());
  selection.wifiPassword = 'slip';
  selection.rejectPassword();
  passwords.push(await offered());
  selection.rejectPassword();
  selection.wifiPassword = 'sesame';
  await selection.savePasswordIfNecessary();
  selection.resetNetworkCache();
  expect([...passwords, await offered()]).toEqual(['sesame', '', 'sesame', 'sesame']);
});

it('goes on remembering the password of a network that has failed once, in a new set-up too', async () => {
  await remember('sesame');
  selection.rejectPassword();
  selection.resetNetworkCache();
  await selection.selectNetwork(await report(0, 'Café'));
  expect([selection.wifiPassword, selection.rememberWifiPassword]).toEqual(['', true]);
});

it("forgets a person's passwords when another one sets a device up on the phone", async () => {
  startApp('this phone', 1);
  await remember('sesame');
  const seen: string[] = [];
  for (const userId of [1, 2, 1]) {
    startApp('this phone', userId);
    seen.push((await report(0, 'Café')).password);
  }
  expect(seen).toEqual(['sesame', '', '']);
});

it('gives no network the password of another, when both are named in hex only', async () => {
  const reportHex = (id: number, ssidHex: string) =>
    selection.upsertNetworkWithLoadedMetadata(new WiFiNetworkInfo({ id, ssidHex }));
  await selection.selectNetwork(await reportHex(0, '41'));
  selection.wifiPassword = 'sesame';
  await selection.savePasswordIfNecessary();
  expect(await reportHex(1, '42')).toMatchObject({ displaySsid: 'B', password: '' });
});

it('reads a password from the cloud, and forgets it there too', async () => {
  await remember('sesame');
  cloud.set(cloudKey, JSON.stringify([{ id: 0, ssid: 'Café', passwordHash: phone.get(localKey) }]));
  phone.clear();
  for (const expected of ['sesame', '']) {
    startApp();
    await selection.networkPreferences.loadCloudPreferences();
    await selection.selectNetwork(await report(0, 'Café'));
    expect(selection.wifiPassword).toBe(expected);
    selection.rememberWifiPassword = false;
    await selection.savePasswordIfNecessary();
    expect(selection.wifiPassword).toBe('');
  }
});

it('remembers nothing in a browser', async () => {
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(false);
  await remember('sesame');
  expect([...phone]).toEqual([[localKey, '']]);
});
