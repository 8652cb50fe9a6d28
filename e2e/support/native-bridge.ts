/*
 * Lets the app run in a browser page as though inside a phone's web view. In Node,
 * `installedPlugins` scans the installed packages for plugin headers, and `nativeBridge` locates
 * the bridge script. In the page, `playNativeSide` publishes those headers and the message port
 * that the bridge posts to, looks up an answer for each call and hands it back through
 * `Capacitor.fromNative`. Calls and replies are matched by `callbackId`.
 */
import { readdirSync, readFileSync } from 'node:fs';

export type PhonePlatform = 'android' | 'ios';

export interface PluginHeader {
  name: string;
  methods: { name: string; rtype: string }[];
}

const read = (file: string) => readFileSync(file, 'utf8');

/** The script that a phone's web view runs before the app. */
export const nativeBridge: Record<PhonePlatform, string> = {
  android: 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js',
  ios: 'node_modules/@capacitor/ios/Capacitor/Capacitor/assets/native-bridge.js',
};

/** The plugins that a built app has, and no others: read from the Android sources of the installed packages. */
export function installedPlugins(): PluginHeader[] {
  // Paths are relative, so this must run from the folder that holds package.json and node_modules.
  // Development dependencies are left out.
  const packages = Object.keys(JSON.parse(read('package.json')).dependencies).map((name) => `node_modules/${name}`);
  // The Android platform package is let in by its name, the others by a `capacitor` entry in their
  // package.json. Of their sources, those with the annotation at the start of a line remain.
  const sources = packages
    .filter((folder) => folder.endsWith('@capacitor/android') || JSON.parse(read(`${folder}/package.json`)).capacitor)
    .flatMap((folder) => readdirSync(folder, { recursive: true }).map((name) => `${folder}/${name}`))
    .filter((file) => /src\/main\/.*\.(java|kt)$/.test(file))
    .map(read)
    .filter((source) => /^@CapacitorPlugin/m.test(source));
  return sources.map((source) => ({
    name: (/^@CapacitorPlugin\(\s*name = "(\w+)"/m.exec(source) ?? /^(?:public )?class (\w+)/m.exec(source))![1],
    methods: [
      ...[...source.matchAll(/@PluginMethod(.*)[^]*?(?:void|fun) (\w+)/g)].map(([, options, name]) => ({
        name,
        rtype: options.includes('RETURN_CALLBACK') ? 'callback' : 'promise',
      })),
      ...['checkPermissions', 'requestPermissions', 'removeAllListeners'].map((name) => ({ name, rtype: 'promise' })),
      ...['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' })),
    ],
  }));
}

/** Runs in the page, before the bridge: answers what the bridge sends to the phone's side. `tellApp` raises an event. */
export function playNativeSide({ platform, headers }: { platform: PhonePlatform; headers: PluginHeader[] }): void {
  const view = window as any;
  const stored = new Map<string, string>([
    ['introductoryFeaturesCarouselCompleted', 'true'],
    ['landingTabsTourCompleted', 'true'],
    ['$APP_RATE_ALREADY_PROMPTED$', 'true'],
  ]);
  // Keys are plugin and method joined by a dot, as `receive` builds them.
  const answers: Record<string, (options: any) => unknown> = {
    'Preferences.get': ({ key }) => ({ value: stored.get(key) ?? null }),
    'Preferences.set': ({ key, value }) => void stored.set(key, value),
    'Preferences.remove': ({ key }) => void stored.delete(key),
    'Preferences.keys': () => ({ keys: [...stored.keys()] }),
    'Device.getId': () => ({ identifier: '5f2c9e1a7b3d4c68' }),
    'Device.getInfo': () => ({ platform, model: 'Phone', osVersion: '17.5', manufacturer: 'Maker', isVirtual: false }),
    'Network.getStatus': () => ({ connected: true, connectionType: 'wifi' }),
    'Filesystem.getUri': () => ({ uri: 'file:///cache' }),
    'Filesystem.stat': () => ({ type: 'file', size: 0, mtime: 0 }),
    'BiometricAuthNative.checkBiometry': () => ({ isAvailable: true, biometryType: platform === 'ios' ? 2 : 3 }),
    'Geolocation.checkPermissions': () => ({ location: 'granted', coarseLocation: 'granted' }),
    'BluetoothLe.isEnabled': () => ({ value: true }),
    'CapacitorHttp.request': async ({ url, method }) => {
      const reply = await fetch(url, { method });
      return { url, status: reply.status, headers: {}, data: await reply.text() };
    },
  };
  const listeners: any[] = [];
  const receive = async (call: any) => {
    const { callbackId, pluginId, methodName, options } = call;
    if (!pluginId || pluginId === 'Console') return;
    // A listener gets no reply yet; its call is kept because `tellApp` needs the `callbackId`.
    if (methodName === 'addListener') return void listeners.push(call);
    // A method without an entry, or one that returns nothing such as `Preferences.set`, is
    // answered with an empty object.
    const data = (await answers[`${pluginId}.${methodName}`]?.(options)) ?? {};
    // The timer delivers the reply in a later task, after the bridge's own posting call has
    // returned.
    setTimeout(() => view.Capacitor.fromNative({ callbackId, pluginId, methodName, success: true, data }));
  };
  view.tellApp = (eventName: string, data: unknown) => {
    for (const { callbackId, pluginId, options } of listeners) {
      // `save` marks the callback as one to keep, so that a listener can hear further events.
      if (options.eventName === eventName)
        view.Capacitor.fromNative({ callbackId, pluginId, success: true, save: true, data });
    }
  };
  // The bridge tells its platform by which of these objects exists, so just one is set. Android's
  // port takes JSON text, that of iOS the object itself.
  if (platform === 'android') view.androidBridge = { postMessage: (text: string) => receive(JSON.parse(text)) };
  else view.webkit = { messageHandlers: { bridge: { postMessage: receive } } };
  view.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {}, PluginHeaders: headers };
}
