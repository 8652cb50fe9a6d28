import { started } from '../main';

/** The local phone build alone starts here. It lets journeys reach the device link without a wizard around it. */
Object.assign(window, {
  loadDeviceLink: async () => (await import('./device-link')).deviceLinkOf((await started)!.injector),
});
