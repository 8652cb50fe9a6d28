/*
 * Implements the native side of the Wi-Fi plugins and of the phone's settings page. The methods
 * read what is on the air from the hardware and change the shared Phone, whose join() tells the
 * open pages about the new network. Errors are thrown, and PhoneConnection sends their text to the
 * page.
 */
import type { PhonePlugin } from './phone-connection.ts';

const securityTypes: Record<string, number> = { open: 0, wep: 1, psk: 2, ieee8021x: 3 };

export const capacitorWifi: PhonePlugin = (app) => {
  const { hardware, phone } = app;
  const onAir = () => (phone.isWifiOn ? hardware.onAir() : []);
  function assertAndroid(): void {
    if (phone.platform !== 'android') throw new Error('Not supported on iOS');
  }

  return {
    isEnabled() {
      assertAndroid();
      return { enabled: phone.isWifiOn };
    },
    startScan() {
      assertAndroid();
      if (!phone.isWifiOn) throw new Error('Failed to start scan');
      // The call itself returns at once; the event a second later tells the page that the scan is
      // done.
      hardware.later(1000, () => app.emit('CapacitorWifi', 'networksScanned'));
    },
    getAvailableNetworks() {
      assertAndroid();
      const networks = onAir().map(({ ssid, rssi, securityType }) => {
        return { ssid, rssi, securityTypes: securityType.map((type) => securityTypes[type]) };
      });
      return { networks };
    },
    connect({ ssid, password = '' }) {
      if (!ssid) throw new Error('SSID is required');
      // The network must be on the air and the password must match exactly. One without a known
      // password counts as open, so it lets in only an empty password.
      const isLetIn =
        onAir().some((each) => each.ssid === ssid) && (hardware.network(ssid)?.password ?? '') === password;
      if (!isLetIn) throw new Error('Failed to connect to network');
      phone.join(ssid);
    },
    disconnect({ ssid = phone.ssid }) {
      // Naming a network that the phone is not on changes nothing. Leaving the current one also
      // starts the phone's search for its home network.
      if (ssid === phone.ssid) phone.join(null);
    },
    getSsid() {
      if (phone.ssid === null) throw new Error('No SSID found');
      return { ssid: phone.ssid };
    },
  };
};

export const harlundWifiManager: PhonePlugin = (app) => {
  const { phone } = app;
  // The hold on the network is the process's, and ends with it.
  app.onEnd(() => (phone.isWifiEnforced = false));
  return {
    // Anything but a literal true releases the hold, a missing value included.
    enforceWiFiUsage: ({ enabled }) => void (phone.isWifiEnforced = enabled === true),
    setWifiEnabled: ({ enabled }) => phone.switchWifi(enabled === true),
  };
};

/** No plugin, but the phone's own page of Wi-Fi settings, which knows every password. */
export const wifiSettings: PhonePlugin = ({ hardware, phone }) => ({
  list: () => [...new Set(hardware.onAir().map(({ ssid }) => ssid))].filter(Boolean),
  join({ ssid }) {
    phone.isWifiOn = true;
    phone.join(ssid);
    phone.checkNetwork();
  },
});
