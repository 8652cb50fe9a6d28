import { addTwoWireDevice } from './demo-home.ts';
import { removeWithChildren } from './engine.ts';
import { newerFirmware } from './firmware-catalogue.ts';
import { Change, Fields, Id, Row, Store } from './store.ts';

const nodeState = { enroll: 1, remove: 2, started: 3, succeeded: 4, failed: 5 };
const otaCommand = { check: 1, install: 2 };
const isController = (device: Row) => /^QBC/.test(device.model ?? '');

/**
 * The two-wire devices that a bridge holds, or those that it hears and no bridge holds. A "BridgeNode" is one device as
 * one bridge knows it.
 */
export function nodesOfBridge(store: Store, iotBridgeId: Id, { enrolled }: { enrolled: boolean }): Row[] {
  const isFree = ({ serial }: Row) => store.where('BridgeNode', { serial, enrolled: true }).length === 0;
  return store.where('BridgeNode', { iotBridgeId, enrolled }).filter((node) => enrolled || isFree(node));
}

/** What the devices of a home do by themselves when one of their members is written. */
export class Devices {
  private readonly timers = new Map<string, NodeJS.Timeout>();

  constructor(private readonly store: Store) {
    store.onChange((change) => this.react(change));
  }

  /** Forgets everything that devices were still about to do. */
  stop(): void {
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
  }

  switchRoom(room: Row, power: 'ON' | 'OFF'): void {
    for (const device of this.store.where('IotSwitch', { residentialRoomId: room.id })) {
      if (!isController(device)) this.store.update('IotSwitch', device.id, { power });
    }
    this.store.update('ResidentialRoom', room.id, { power });
  }

  /** Carries out the actions of an activity or a scene, on what belongs to the same home only. */
  run(model: 'ResidentialActivity' | 'ResidentialScene', record: Row, depth = 0): void {
    const key = model === 'ResidentialActivity' ? 'residentialActivityId' : 'residentialSceneId';
    const home = this.homeOf(model, record);
    for (const action of this.store.where('ResidentialAction', { [key]: record.id })) {
      const target = this.store.get(action.targetModelName, action.targetModelId);
      if (!target || home === undefined || this.homeOf(action.targetModelName, target) !== home) continue;
      if (action.targetModelName === 'ResidentialScene') {
        if (depth < 5) this.run('ResidentialScene', target, depth + 1);
        continue;
      }
      const state = wantedState(action, target);
      if (action.targetModelName === 'IotSwitch') this.store.update('IotSwitch', target.id, state);
      if (action.targetModelName === 'ResidentialRoom' && state['power']) this.switchRoom(target, state['power']);
    }
  }

  private homeOf(model: string, record: Row): Id | undefined {
    const holder = model === 'ResidentialScene' ? this.store.get('ResidentialRoom', record.residentialRoomId) : record;
    return holder?.residenceId ?? undefined;
  }

  private react({ event, model, record, before, changes }: Change): void {
    if (event === 'deleted') return;
    if (model === 'Residence' && record.status !== before.status) this.changeOccupancy(record);
    if (!['IotSwitch', 'IotBridge', 'IotMma'].includes(model) || !record.connected) return;

    const later = (task: string, ms: number, effect: (device: Row) => Fields) =>
      this.later(model, record.id, task, ms, effect);
    if (changes['identify'] > 0) later('identify', changes['identify'] * 1000, () => ({ identify: 0 }));
    if (changes['nodeScan'] === true) later('scan', 1000, () => ({ nodeScan: false }));
    if (changes['nodeEnrollState'] === nodeState.enroll || changes['nodeEnrollState'] === nodeState.remove) {
      later('node started', 300, () => ({ nodeEnrollState: nodeState.started }));
      later('node', 1200, (bridge) =>
        this.moveNode(bridge, changes['nodeEnrollState'], String(changes['nodeEnrollId'])),
      );
    }
    if (changes['apply_ota'] === otaCommand.check) {
      later('ota check', 1000, (device) => {
        const release = !device.otaStatus && newerFirmware(this.store, device.model, device.version);
        return { apply_ota: 0, ...(release && { downloaded: release.version }) };
      });
    }
    if (changes['apply_ota'] === otaCommand.install && record.downloaded && !record.otaStatus) {
      later('ota started', 200, () => ({ apply_ota: 0, otaStatus: 1 }));
      later('ota restart', 2000, () => ({ connected: false }));
      // A test may set `simulatedUpdate` to "old-version".
      later('ota', 3000, ({ simulatedUpdate, downloaded }) => ({
        connected: true,
        otaStatus: 0,
        ...(simulatedUpdate !== 'old-version' && { version: downloaded, downloaded: '' }),
      }));
    }
  }

  /** Coming home and leaving run the activity that was chosen for it. */
  private changeOccupancy(residence: Row): void {
    const [flag, key] =
      residence.status === 'AWAY' ? ['isOnAwayActivityEnabled', 'onAwayId'] : ['isOnHomeActivityEnabled', 'onHomeId'];
    if (!residence[flag]) return;
    for (const activity of this.store.where('ResidentialActivity', { [key]: residence.id }))
      this.run('ResidentialActivity', activity);
  }

  /**
   * A bridge takes in a two-wire device that it hears, or lets one go. A test may set the node's `simulatedAdoption`:
   * "fails", or "keeps-node-id" for a bridge that doesn't report the serial.
   */
  private moveNode(bridge: Row, command: number, name: string): Fields {
    const enrolls = command === nodeState.enroll;
    const nodes = nodesOfBridge(this.store, bridge.id, { enrolled: !enrolls });
    const node = nodes.find((candidate) => (enrolls ? candidate.nodeId : candidate.serial) === name);
    if (!node || node.simulatedAdoption === 'fails') return { nodeEnrollState: nodeState.failed };
    this.store.update('BridgeNode', node.id, { enrolled: enrolls });
    const [device] = this.store.where('IotSwitch', { serial: node.serial });
    const uplink = { iotBridgeId: bridge.id, iotBridgeSerial: bridge.serial };
    if (enrolls && device) this.store.update('IotSwitch', device.id, uplink);
    else if (enrolls) addTwoWireDevice(this.store, node, uplink);
    else if (device) removeWithChildren(this.store, 'IotSwitch', device.id);
    const nodeEnrollId = node.simulatedAdoption === 'keeps-node-id' ? name : node.serial;
    return { nodeEnrollState: nodeState.succeeded, nodeEnrollId };
  }

  /** The newest order for a task of a device replaces the one before it. */
  private later(model: string, id: Id, task: string, ms: number, effect: (device: Row) => Fields): void {
    const key = `${model}/${id}/${task}`;
    clearTimeout(this.timers.get(key));
    const act = () => {
      this.timers.delete(key);
      const device = this.store.get(model, id);
      if (device) this.store.update(model, id, effect(device));
    };
    this.timers.set(key, setTimeout(act, ms));
  }
}

/** The state that an action asks for: a bare power text, a JSON text, or the record itself. */
function wantedState(action: Row, target: Row): Fields {
  let value: unknown = action.targetValue;
  if (typeof value === 'string' && value.startsWith('{')) {
    try {
      value = JSON.parse(value);
    } catch {
      return {};
    }
  }
  const { power, brightness } = (typeof value === 'object' && value ? value : { power: value }) as Fields;
  const state: Fields = {};
  if (power === 'ON' || power === 'OFF') state['power'] = power;
  if (power === 'TOGGLE') state['power'] = target.power === 'ON' ? 'OFF' : 'ON';
  if (typeof brightness === 'number' && target.canSetLevel) state['brightness'] = brightness;
  return state;
}
