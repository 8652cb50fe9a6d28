import { notFound } from '../http.ts';
import { sees } from '../rights.ts';
import { parseId, Row, Store } from '../store.ts';
import { Operation, Operations } from './operation.ts';

export const enrollmentOperations: Operations = {
  withSession: {
    'Residence.registerDevice': register('IotSwitch'),

    'Residence.registerBridge': register('IotBridge'),

    'Residence.registerHsmma': register('IotMma'),

    'IotBridge.getNodeScanList': ({ store }, { query }, bridge) => {
      const nodes = store.where('BridgeNode', { iotBridgeId: bridge.id, enrolled: query['enrolled'] === 'true' });
      return {
        nodeScanList: nodes.map(({ nodeId, serial, rssi, enrolled }) => ({
          id: nodeId,
          ...(enrolled && { serial }),
          rssi,
        })),
      };
    },
  },

  bySerial: {
    ...Object.fromEntries(
      ['IotSwitch', 'IotBridge', 'IotMma'].flatMap((model) => [
        [`${model}.identify`, findBySerial(model, true)],
        [`${model}.discover`, findBySerial(model, false)],
      ]),
    ),
  },
};

function findBySerial(model: string, identify: boolean): Operation {
  return ({ store }, { path, query, personId }) => {
    const [device] = store.where(model, { serial: path[1] });
    if (!device) throw notFound(model, path[1]);
    if (device.residenceId && !sees(store, personId, model, device)) {
      return { error: { message: 'This device already belongs to another residence.' } };
    }
    return { device: identify ? store.update(model, device.id, { identify: Number(query['seconds']) || 1 }) : device };
  };
}

function register(model: string): Operation {
  return ({ store }, { query }, residence) => {
    const device = claim(store, model, query['deviceId'], residence);
    return device ? { messages: device } : { error: { message: 'This device is already registered.' } };
  };
}

/** Gives a device to a home, unless it belongs to one. */
export function claim(store: Store, model: string, idText = '', residence: Row): Row | undefined {
  const device = store.get(model, parseId(model, idText));
  if (!device) throw notFound(model, idText);
  return device.residenceId ? undefined : store.update(model, device.id, { residenceId: residence.id });
}
