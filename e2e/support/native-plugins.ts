import type { Page } from '@playwright/test';

interface PluginCall {
  plugin: string;
  method: string;
  options: any;
}

declare global {
  interface Window {
    /** What the app asked of the phone. */
    pluginCalls: PluginCall[];
    /** Reports an event as the phone's side of a plugin would. */
    emitPluginEvent(plugin: string, event: string, data: unknown): void;
  }
}

/** Gives plugins a native side: each method with the answer that it gives. Their listeners hear `emitPluginEvent`. */
export async function addNativePlugins(page: Page, plugins: Record<string, Record<string, unknown>>): Promise<void> {
  await page.addInitScript((answers) => {
    const listeners: { plugin: string; event: string; callback: (data: unknown) => void }[] = [];
    window.pluginCalls = [];
    window.emitPluginEvent = (plugin, event, data) =>
      listeners.filter((each) => each.plugin === plugin && each.event === event).forEach((each) => each.callback(data));
    const method = (name: string, rtype: string) => ({ name, rtype });
    Object.assign(window, {
      Capacitor: {
        PluginHeaders: Object.entries(answers).map(([name, methods]) => ({
          name,
          methods: [
            ...Object.keys(methods).map((each) => method(each, 'promise')),
            method('addListener', 'callback'),
            method('removeListener', 'callback'),
          ],
        })),
        nativePromise: async (plugin: string, name: string, options: unknown) => {
          window.pluginCalls.push({ plugin, method: name, options });
          return answers[plugin][name];
        },
        nativeCallback: (plugin: string, name: string, options: any, callback: (data: unknown) => void) => {
          if (name === 'addListener') listeners.push({ plugin, event: options.eventName, callback });
          return String(listeners.length);
        },
      },
    });
  }, plugins);
}
