/*
 * Brings new devices into a home. A device is first found by its serial, then registered by its id
 * and key. register checks the key, and claim gives the device to the residence and credits the
 * enrollment. A bridge's scan list shows the nodes that it has found or enrolled.
 */
import { makerSettings } from '../../src/environments/build-settings.ts';
import { nodesOfBridge } from '../devices.ts';
import { notFound } from '../refusal.ts';
import { sees } from '../rights.ts';
import { parseId, Row, Store } from '../store.ts';
import { Cloud, Operation, Operations } from './operation.ts';
import { creditEnrollment } from './pro.ts';

export const enrollmentOperations: Operations = {
  withSession: {
    'Residence.registerDevice': register('IotSwitch'),

    'Residence.registerBridge': register('IotBridge'),

    'Residence.registerHsmma': register('IotMma'),

    'IotBridge.getNodeScanList': ({ store }, { query }, bridge) => {
      // Anything but the text "true" lists the nodes that are not enrolled, and those come without
      // their serial.
      const nodes = nodesOfBridge(store, bridge.id, { enrolled: query['enrolled'] === 'true' });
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

/**
 * With identify the device is also updated, with 1 second if the number is missing, zero or
 * unreadable; without it the device is only read.
 */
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
  return (cloud, { query }, residence) => {
    const wanted = cloud.store.get(model, parseId(model, query['deviceId'] ?? ''));
    // The key matters only for a device that exists and is free. The other cases go on to claim,
    // which throws for an unknown id and returns undefined for a taken device.
    if (wanted && !wanted.residenceId && !isItsKey(cloud, wanted, query['regKey'] ?? '', residence)) {
      return { error: { message: 'Invalid registration key.' } };
    }
    const device = claim(cloud.store, model, query['deviceId'], residence);
    return device ? { messages: device } : { error: { message: 'This device is already registered.' } };
  };
}

/** A two-wire device never gets a key: it goes to the home of a bridge that holds it. */
function isItsKey({ store, hardware }: Cloud, { serial }: Row, key: string, residence: Row): boolean {
  const device = hardware.device(serial);
  // A device that the hardware knows decides by its own key: without one, any key is accepted,
  // otherwise it has to be the same.
  if (device) return !device.state.registerKey || device.state.registerKey === key;
  // Any other device has to be enrolled at a bridge that stands in this same residence; a bridge
  // in another home does not count.
  const isHeld = store
    .where('BridgeNode', { serial, enrolled: true })
    .some(({ iotBridgeId }) => store.get('IotBridge', iotBridgeId)?.residenceId === residence.id);
  // A held device may come with no key at all or with the maker's key for two-wire devices, but
  // not with a different one.
  return isHeld && ['', makerSettings.twoWireRegistrationKey].includes(key);
}

/** Gives a device to a home, unless it belongs to one. */
export function claim(store: Store, model: string, idText = '', residence: Row): Row | undefined {
  const device = store.get(model, parseId(model, idText));
  if (!device) throw notFound(model, idText);
  if (device.residenceId) return undefined;
  // The credit comes after the check for a home, so registering a device again earns nothing, and
  // before the update, so creditEnrollment gets the device while it still has no home.
  creditEnrollment(store, device, residence);
  return store.update(model, device.id, { residenceId: residence.id });
}
