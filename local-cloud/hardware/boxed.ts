/*
 * Supplies the surroundings a `Hardware` starts from: the Wi-Fi networks in the air and the
 * devices waiting for set-up. `Hardware` goes back to `demoNetworks` in `stop`, and its `start`
 * adds each boxed device whose id the store lacks. Entries hold just what sets them apart, since
 * `Hardware.add` fills in the remaining state.
 */
import type { Fields } from '../store.ts';

export interface Network {
  ssid: string;
  password: string;
  securityType: string[];
  rssi: number;
  hasInternet: boolean;
}

export const homeSsid = 'Maple Street';

/**
 * The password decides the security type: 'Guest' has an empty one and becomes `['open']`.
 */
const network = (ssid: string, password: string, rssi: number, hasInternet = true): Network => ({
  ssid,
  password,
  securityType: [password ? 'psk' : 'open'],
  rssi,
  hasInternet,
});

/**
 * Order counts, because `Hardware.network` takes the first match: joining the doubled home SSID
 * meets the entry at -48, while a scan lists both. A device can join 'No Uplink' but does not go
 * on to the cloud.
 */
export const demoNetworks: readonly Network[] = [
  network(homeSsid, 'maple-syrup-12', -48),
  network('Lake Cabin', 'loon-call-34', -70),
  network('<b>Café</b>', 'crème brûlée ☕', -62),
  network('Guest', '', -66),
  network(homeSsid, 'maple-syrup-12', -79),
  network('No Uplink', 'no-internet-56', -58, false),
  network('', 'hidden-78', -80),
];

/**
 * `members` also wins over the defaults in `Hardware.add`, so the plug starts with an SSID instead
 * of null.
 */
const device = (id: string, kind: string, model: string, version: string, members: Fields = {}) => ({
  id,
  kind,
  model,
  version,
  ...members,
});

/** In range, in set-up mode and unknown to the cloud. */
export const boxedDevices = {
  dimmer: device('1000_00A1_1A01', 'gen2-switch', 'QDM02', '2.1.38'),
  oldSwitch: device('1000_00A1_1A02', 'gen2-switch', 'QSW02', '1.1.7'),
  plug: device('1000_00A1_1A03', 'gen2-switch', 'QPM02', '2.1.38', { ssid: homeSsid }),
  mesh: device('1000_00A1_1A04', 'gen2-switch', 'QSW02', '2.1.38', { hasMeshBeacon: true }),
  bridge: device('1000_00B1_1B01', 'bridge', 'QBR01', '1.2.6'),
  usedBridge: device('1000_00B1_1B02', 'bridge', 'QBR01', '1.2.6', {
    heldNodes: [
      { serial: 'D40E_33B7_0B01', model: 'QSW04', name: 'Shed Switch' },
      { serial: 'D40E_33B7_0B02', model: 'QDM04', name: 'Pantry Dimmer' },
    ],
  }),
  meter: device('1000_00C1_1C01', 'meter', 'QMA01', '1.0.3'),
  voiceDimmer: device('1000_00D1_1D01', 'voice-dimmer', 'QVD01', '1.0.1.73'),
  gen1Dimmer: device('1000_00E1_1E01', 'gen1-switch', 'QDM01', '1.5.46'),
  gen1Switch: device('1000_00E1_1E02', 'gen1-switch', 'QSW01', '1.0.9'),
  controller: device('1000_00E1_1E03', 'gen1-switch', 'QBC01', '1.5.46'),
  hub: device('HDATA-BOXED-00000-01F01', 'hub', 'QHB', '1.9.2'),
  bootloaderHub: device('HDATA-BOXED-00000-01F02', 'hub', 'QHB', '1.0.0', {
    versionBSMRadio: 'KXB7553000000',
    updateAvailability: 'UPDATE_AVAILABLE',
  }),
  speaker: device('speaker', 'stranger', '', '', { name: 'Kitchen Speaker' }),
};
