import { TestBed } from '@angular/core/testing';
import { NEVER, of, throwError } from 'rxjs';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { HarlundDomain } from '../../core/util/domains';
import { HttpLikeRequest } from '../../core/util/http-like';
import { NgIotNetworkManager } from '../wifi/iot-network-manager';
import { WiFiNetworkInfo } from '../wifi/wifi-network-info';
import { NgVantraSmartIotDeviceApi } from './vantra-smart-iot-device-api';

const home = new WiFiNetworkInfo({ id: 2, ssid: 'Maple', signalStrength: -50, password: 'sesame' });
const formerCloud = CloudApiSettings.getPath();
let manager: NgIotNetworkManager;
let api: NgVantraSmartIotDeviceApi;
let sent: HttpLikeRequest[];

function answerWith(reply: unknown): void {
  manager.onRequest = (request) => {
    sent.push(request);
    return of(typeof reply === 'string' ? reply : JSON.stringify(reply));
  };
}

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [{ provide: NativeStorageService, useValue: {} }] });
  manager = TestBed.inject(NgIotNetworkManager);
  api = TestBed.inject(NgVantraSmartIotDeviceApi);
  sent = [];
});

afterEach(() => {
  CloudApiSettings.setBaseURL(formerCloud);
  vi.useRealTimers();
});

it.each([
  ['DEV', 'dev'],
  ['QA', 'qa'],
  ['PROD', 'prod'],
] as const)('an app on the %s cloud sets a device up for "%s"', async (cloud, environment) => {
  CloudApiSettings.setBaseURL(HarlundDomain[cloud]);
  answerWith('');
  api.setConnectionTypeFromCurrentDomain();
  await api.connectSecure(home, 'key');
  expect(sent).toMatchObject([{ method: 'PUT', url: 'http://10.10.0.1:13107/wifi/join' }]);
  expect(JSON.parse(sent[0].body as string)).toEqual({
    id: 2,
    ssid: 'Maple',
    securityType: 'psk',
    passphrase: 'sesame',
    environment,
    registerKey: 'key',
  });
});

it('joins without a key only when asked for the plain join', async () => {
  answerWith('');
  await expect(api.connectSecure(home, '')).rejects.toThrow('no_registration_key');
  await api.connect(home, null);
  expect(sent.map(({ body }) => 'registerKey' in JSON.parse(body as string))).toEqual([false]);
});

it("reads a device's serial, version and named networks", async () => {
  answerWith({ serialNumber: '1000_00AB_12CD', version: 'v1.2' });
  expect(await api.getSerialNumberWithValidityAssertion()).toBe('1000_00AB_12CD');
  expect(await api.getFirmwareVersionGuarded()).toEqual({ output: '1.2.0' });
  answerWith({
    networks: [
      { id: 0, ssid: '', securityType: ['psk'], rssi: -40 },
      { id: 1, ssid: 'Maple', securityType: ['psk', 'wps'], rssi: -60 },
    ],
  });
  expect(await api.getFilteredScanResults()).toMatchObject([
    { id: 1, ssid: 'Maple', securityType: 'psk', signalStrength: -60 },
  ]);
});

it.each(['<html>Router</html>', '', { serialNumber: 'router' }])('does not take %j for a device', async (reply) => {
  answerWith(reply);
  await expect(api.getSerialNumberWithValidityAssertion()).rejects.toThrow('invalid_serial_number');
  await expect(api.getFirmwareVersionGuarded()).rejects.toThrow('invalid_firmware_version');
  await expect(api.getFilteredScanResults()).rejects.toThrow('invalid_network_list');
});

it('gives a silent device up after ten seconds, and forgets that for the next flow', async () => {
  vi.useFakeTimers();
  answerWith({});
  await api.getSerialNumber();
  expect(manager.directConnectionState).toBe('CONNECTED');
  manager.onRequest = () => NEVER;
  await Promise.all([expect(api.getSerialNumber()).rejects.toThrow('Timeout'), vi.advanceTimersByTimeAsync(10_000)]);
  expect(manager.directConnectionState).toBe('DISCONNECTED');
  manager.resetDirectConnectionState();
  expect(manager.directConnectionState).toBe('UNKNOWN');
});

it('is online only when the chosen cloud answers through the hook', async () => {
  await expect(manager.assertIsOnline()).rejects.toThrow('no_request_hook');
  manager.onRequest = () => throwError(() => new Error('unreachable'));
  await expect(manager.assertIsOnline()).rejects.toThrow('unreachable');
  answerWith('');
  await expect(manager.assertIsOnline()).rejects.toThrow('not_online');
  CloudApiSettings.setBaseURL(HarlundDomain.QA);
  answerWith('1.0.0');
  await manager.assertIsOnline();
  expect(sent.at(-1)).toEqual({ method: 'GET', url: `${HarlundDomain.QA}/apiversion` });
});
