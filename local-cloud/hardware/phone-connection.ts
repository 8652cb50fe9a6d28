/*
 * Serves the plugin calls of one app page over its socket. The constructor builds the plugins'
 * methods around this connection, adds it to the phone's open pages and sends the network state.
 * From then on a message is looked up by plugin and method, and its result or error goes back
 * under the same id. Plugins share the Phone, which outlasts the page, and register with onEnd
 * what has to be undone when the page goes.
 */
import type { Connection } from 'sockjs';
import type { Fields } from '../store.ts';
import { parseJson } from './exchange.ts';
import type { Hardware } from './hardware.ts';
import { homeKitHomes, zeroConf } from './homekit-homes.ts';
import type { OpenApp, Phone } from './phone.ts';
import { bluetoothLe } from './phone-bluetooth.ts';
import { capacitorHttp } from './phone-http.ts';
import { capacitorWifi, harlundWifiManager, wifiSettings } from './phone-wifi.ts';

/** A plugin's native side for one page. What a method throws is the plugin's error. */
export type PhonePlugin = (app: PhoneConnection) => Record<string, (options: Fields) => unknown>;

const phonePlugins: Record<string, PhonePlugin> = {
  BluetoothLe: bluetoothLe,
  CapacitorHttp: capacitorHttp,
  CapacitorWifi: capacitorWifi,
  HarlundWifiManager: harlundWifiManager,
  HomeKitHomes: homeKitHomes,
  WifiSettings: wifiSettings,
  ZeroConf: zeroConf,
};

/** One page's socket: `{id, plugin, method, options}` in; `{id, result | error}` and `{plugin, event, data}` out. */
export class PhoneConnection implements OpenApp {
  /**
   * The phone reports itself as scanning as long as one of its open pages has this set.
   */
  isScanning = false;
  private readonly endings: (() => void)[] = [];
  private readonly plugins: Record<string, ReturnType<PhonePlugin>>;

  /** `cloudPort` is where the local cloud listens. */
  constructor(
    private readonly socket: Connection,
    readonly hardware: Hardware,
    readonly phone: Phone,
    readonly cloudPort: number,
  ) {
    this.plugins = Object.fromEntries(Object.entries(phonePlugins).map(([name, play]) => [name, play(this)]));
    phone.apps.add(this);
    socket.on('data', (text: string) => void this.call(parseJson(text) ?? {}));
    socket.on('close', () => this.end());
    this.onNetworkChanged();
  }

  emit(plugin: string, event: string, data: unknown = {}): void {
    this.socket.write(JSON.stringify({ plugin, event, data }));
  }

  /** Runs when the page is left or reloaded. */
  onEnd(action: () => void): void {
    this.endings.push(action);
  }

  onNetworkChanged(): void {
    const { ssid, hasInternet } = this.phone;
    this.emit('WifiSettings', 'networkChanged', { isJoined: ssid !== null, hasInternet });
  }

  close(): void {
    this.end();
    this.socket.close();
  }

  private end(): void {
    this.phone.apps.delete(this);
    // Taking the actions out of the list keeps them from running twice when close() is followed by
    // the socket's own "close" event.
    for (const action of this.endings.splice(0)) action();
  }

  private async call({ id, plugin, method, options }: Fields): Promise<void> {
    try {
      // Once the page has ended, its late calls are dropped without an answer.
      if (!this.phone.apps.has(this)) return;
      // An unknown plugin or method throws here too, and so reaches the page as an error.
      const result = await this.plugins[plugin][method](options ?? {});
      this.socket.write(JSON.stringify({ id, result }));
    } catch (error) {
      this.socket.write(JSON.stringify({ id, error: (error as Error).message }));
    }
  }
}
