import { inject, Injectable } from '@angular/core';
import { HarlundDomainType } from '../../core/util/domains';
import { assert } from '../../core/util/errors';
import { NgHttpClientLikeMethod } from '../../core/util/http-like';
import { parseSemanticVersion } from '../../core/util/semver';
import { jsonParseSafe } from '../../core/util/values';
import { NgHarlundDomainManager } from '../../session/connection/harlund-domain-manager';
import { NgIotNetworkManager } from '../wifi/iot-network-manager';
import { WiFiNetworkInfo } from '../wifi/wifi-network-info';
import {
  DeviceNetworkList,
  DeviceStatus,
  DirectJsonApiUtility,
  translateCloudTypeForWifiJoin,
  VantraSmartIotConnectionType,
} from './device-requests';

const serialPattern = /^[0-9A-F]{4}(_[0-9A-F]{4}){2}$/;

/**
 * Talks to a switch on its own access point. Routes and bodies are those of the devices' local JSON interface over
 * Bluetooth; they have not been tried against a first-generation device.
 */
@Injectable({ providedIn: 'root' })
export class NgVantraSmartIotDeviceApi {
  private readonly networkManager = inject(NgIotNetworkManager);
  private readonly domainManager = inject(NgHarlundDomainManager);
  private connectionType = VantraSmartIotConnectionType.PROD;

  /** The next device that joins a network reports to the cloud that the app uses. */
  setConnectionTypeFromCurrentDomain(): VantraSmartIotConnectionType {
    return this.setConnectionTypeFromDomain(this.domainManager.baseUrlType);
  }

  setConnectionTypeFromDomain(type: HarlundDomainType): VantraSmartIotConnectionType {
    return (this.connectionType = translateCloudTypeForWifiJoin(type));
  }

  async getSerialNumber(): Promise<string> {
    return (await this.get<DeviceStatus>(DirectJsonApiUtility.routeStatus())).serialNumber ?? '';
  }

  /** The test that the phone is on a device's access point: something else may answer at the same address. */
  async getSerialNumberWithValidityAssertion(): Promise<string> {
    const serial = await this.getSerialNumber();
    assert(serialPattern.test(serial), 'invalid_serial_number');
    return serial;
  }

  /** Rejects when the device names no version, for the version decides how it is joined. */
  async getFirmwareVersionGuarded(): Promise<{ output: string }> {
    const output = parseSemanticVersion((await this.get<DeviceStatus>(DirectJsonApiUtility.routeStatus())).version);
    assert(output, 'invalid_firmware_version');
    return { output };
  }

  /** The network that the device is on beside its access point. */
  async getConnectedSsid(): Promise<string> {
    return (await this.get<DeviceStatus>(DirectJsonApiUtility.routeStatus())).ssid ?? '';
  }

  /** The networks that the device sees, without those that hide their name. */
  async getFilteredScanResults(): Promise<WiFiNetworkInfo[]> {
    const { networks } = await this.get<DeviceNetworkList>(DirectJsonApiUtility.routeNetworks());
    assert(Array.isArray(networks), 'invalid_network_list');
    return networks.flatMap(({ id, ssid, securityType, rssi }, index) =>
      ssid
        ? [
            new WiFiNetworkInfo({
              id: id ?? index,
              ssid,
              securityType: securityType?.[0],
              securityTypeOptions: securityType,
              signalStrength: rssi,
            }),
          ]
        : [],
    );
  }

  /** Hands the device its network. Firmware before 1.1.0 takes no registration key. */
  async connect(network: WiFiNetworkInfo, registrationKey: string | null): Promise<void> {
    const { id, ssid, securityType, password: passphrase } = network;
    const environment = this.connectionType;
    const body = { id, ssid, securityType, passphrase, environment, registerKey: registrationKey ?? undefined };
    await this.networkManager.sendToDevice(
      NgHttpClientLikeMethod.PUT,
      DirectJsonApiUtility.routeWifiJoin(),
      JSON.stringify(body),
    );
  }

  /** The cloud then gives the device only to whoever knows the key. */
  async connectSecure(network: WiFiNetworkInfo, registrationKey: string): Promise<void> {
    assert(registrationKey, 'no_registration_key');
    await this.connect(network, registrationKey);
  }

  private async get<T>(route: string): Promise<Partial<T>> {
    return jsonParseSafe(await this.networkManager.sendToDevice(NgHttpClientLikeMethod.GET, route)) ?? {};
  }
}
