/*
 * Removes a switch or a bridge together with what hangs on it; a bridge's nodes go first, so that
 * none is left pointing at a bridge that is gone.
 */
import { removeWithChildren } from '../engine.ts';
import { Operations } from './operation.ts';

export const devicesOperations: Operations = {
  withSession: {
    'IotSwitch.removeIotSwitch': ({ store }, _, device) => (removeWithChildren(store, 'IotSwitch', device.id), {}),

    'IotBridge.removeIotBridge': ({ store }, _, bridge) => {
      for (const node of store.where('BridgeNode', { iotBridgeId: bridge.id })) store.remove('BridgeNode', node.id);
      removeWithChildren(store, 'IotBridge', bridge.id);
      return {};
    },
  },
};
