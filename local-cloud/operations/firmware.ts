import { Operations } from './operation.ts';

export const firmwareOperations: Operations = {
  withoutSession: {
    'HcsApp._getFirmware': ({ store }, { query }) => {
      const model = ['IotSwitch', 'IotBridge', 'IotMma'].find((name) => name === query['modelType']) ?? 'IotSwitch';
      const [device] = query['serial'] ? store.where(model, { serial: query['serial'] }) : [];
      return { version: device?.version ?? '1.5.46', fileUrl: '', size: 0, signature: '' };
    },
  },
};
