/*
 * Finds at most one firmware release for an app, narrowed by model or by the serial's device, and
 * returns its metadata in a list.
 */
import { metadataOf } from '../firmware-catalogue.ts';
import { Operations } from './operation.ts';

/** The device that the app's own mock server plays. */
const mockDevice = { serial: '1000_1234_ABCD', model: 'QVD01' };

export const firmwareOperations: Operations = {
  withoutSession: {
    'HcsApp._getFirmware': ({ store, hardware }, { query: { appId = '', serial, model }, origin }) => {
      const device = serial === mockDevice.serial ? mockDevice : hardware.device(serial)?.state;
      // Without model and serial only appId filters; an unknown serial searches for the model ''
      // instead.
      const narrowed = (model || serial) && { model: model || (device?.model ?? '') };
      const [release] = store.where('FirmwareRelease', { appId, ...narrowed });
      return release ? [metadataOf(release, origin)] : [];
    },
  },
};
