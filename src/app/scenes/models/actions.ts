import type { IotSwitch } from '../../cloud/models/iot-switch';
import type { ResidentialAction } from '../../cloud/models/residential-action';
import type { ResidentialRoom } from '../../cloud/models/residential-room';
import type { PivotMap } from '../../core/util/pivot-map';
import { jsonParseSafe, optObject, parseIntSafe } from '../../core/util/values';
import { fromBoolean, OnOffState } from '../../devices/models/on-off-state';
import { PendingDeviceSelection } from '../../devices/models/pending-device-selection';

export enum ResidentialActionTargetModelName {
  IOTSWITCH = 'IotSwitch',
  RESIDENTIAL_ROOM = 'ResidentialRoom',
  RESIDENTIAL_SCENE = 'ResidentialScene',
}

export enum ResidentialActionTargetProperty {
  /** The target value is JSON text of power and level. */
  PROPERTIES = 'properties',
  /** The target value is the bare power. */
  POWER = 'power',
}

export enum TogglePower {
  TOGGLE = 'TOGGLE',
}

export enum ResidentialActionTargetValue {
  POWER_TOGGLE = '{"power":"TOGGLE"}',
}

/** The state that an action gives its target. */
interface ActionState {
  power?: string;
  brightness?: number;
}

/** The parent that an action names; the path under which it is created decides. */
export type ActionParent = Pick<
  ResidentialAction,
  'residentialActivityId' | 'residentialSceneId' | 'residentialScheduleId'
>;

const powers: unknown[] = [OnOffState.ON, OnOffState.OFF, TogglePower.TOGGLE];

const deviceTarget = (targetModelId: number) => ({
  targetModelName: ResidentialActionTargetModelName.IOTSWITCH,
  targetModelId,
});

/** Takes a device as it stands. A level goes along only while it is on. */
export function deviceToAction(device: IotSwitch): ResidentialAction {
  const power = device.power ?? OnOffState.OFF;
  const brightness = power === OnOffState.OFF ? undefined : device.brightness;
  return {
    ...deviceTarget(device.id),
    ...(device.canSetLevel
      ? {
          targetProperty: ResidentialActionTargetProperty.PROPERTIES,
          targetValue: JSON.stringify({ power, brightness }),
        }
      : { targetProperty: ResidentialActionTargetProperty.POWER, targetValue: power }),
    residentialActivityId: null,
  };
}

/** Takes what was chosen for a device. The level stays also when it is off, so that it is there when it's switched on. */
export function selectionToAction(selection: PendingDeviceSelection, parent: ActionParent): ResidentialAction {
  const { device, isOn, brightness } = selection;
  return {
    ...deviceTarget(device.id),
    targetProperty: ResidentialActionTargetProperty.PROPERTIES,
    targetValue: JSON.stringify({ power: fromBoolean(isOn), brightness }),
    ...parent,
  };
}

export function toggleAction(deviceId: number): ResidentialAction {
  return {
    ...deviceTarget(deviceId),
    targetProperty: ResidentialActionTargetProperty.PROPERTIES,
    targetValue: ResidentialActionTargetValue.POWER_TOGGLE,
    residentialActivityId: null,
  };
}

/** The same action for another owner. */
export function copyAction({
  targetModelName,
  targetModelId,
  targetProperty,
  targetValue,
}: ResidentialAction): ResidentialAction {
  return { targetModelName, targetModelId, targetProperty, targetValue, residentialActivityId: null };
}

/** Reads every form in which a state was ever stored; nothing when it is unreadable. */
function readActionState(action: Pick<ResidentialAction, 'targetValue'>): ActionState | undefined {
  const value: unknown = jsonParseSafe(action.targetValue);
  if (powers.includes(value)) return { power: value as string };
  const state = optObject(value) as Record<string, unknown>;
  if (!powers.includes(state['power'])) return undefined;
  return { power: state['power'] as string, brightness: parseIntSafe(state['brightness']) };
}

export function actionTargetsDevice(action: ResidentialAction, deviceId: number): boolean {
  return action.targetModelName === ResidentialActionTargetModelName.IOTSWITCH && action.targetModelId === deviceId;
}

/** A copy of the device in the state that the action gives it. */
export function dressDevice(device: IotSwitch, action: Pick<ResidentialAction, 'targetValue'>): IotSwitch {
  return { ...device, ...readActionState(action) };
}

/** What the action targets, as a copy in the state that the action gives it; nothing when it is gone. */
export function actionTarget(
  action: ResidentialAction,
  devices: PivotMap<IotSwitch>,
  rooms: PivotMap<ResidentialRoom>,
): IotSwitch | ResidentialRoom | undefined {
  if (action.targetModelName === ResidentialActionTargetModelName.IOTSWITCH) {
    const device = devices.get(action.targetModelId);
    return device && dressDevice(device, action);
  }
  if (action.targetModelName !== ResidentialActionTargetModelName.RESIDENTIAL_ROOM) return undefined;
  const room = rooms.get(action.targetModelId);
  return room && { ...room, power: readActionState(action)?.power ?? room.power };
}
