import type { IotButton, IotButtonAction } from '../../cloud/models/iot-button';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';

/** What a button of a four-button controller does. */
export enum IotButtonConfigurationType {
  unconfigured = 'unconfigured',
  activity = 'activity',
  group = 'group',
  toggle = 'toggle',
  ifttt = 'ifttt',
  homeaway = 'homeaway',
}

export enum IotButtonDefaultAddress {
  defaultAddress = '0000_0000_0000',
}

export enum IotButtonUnconfiguredAddress {
  unconfigured = 'UNCONFIGURED',
}

export enum IotButtonTriggerType {
  NONE = 0,
  PRESS = 1,
  RELEASE = 2,
  HOLD = 3,
  TAP = 4,
}

export enum IotButtonActionType {
  NONE = 0,
  DIRECT_COMMAND = 1,
  LINK = 2,
  REPORT_ONLY = 3,
  HOME_AWAY_TOGGLE = 4,
}

export enum IotButtonCommandType {
  OFF = 0,
  ON = 1,
  LEVEL = 2,
  LINK = 3,
  TOGGLE = 4,
}

export enum IotButtonParameterType {
  defaultValue = 0,
  /** The value is the id of the activity that the button runs. */
  parameterType = 2,
}

type ButtonActionKind = Pick<IotButtonAction, 'triggerType' | 'actionType' | 'commandType' | 'address'>;

const linksActivity: ButtonActionKind = {
  triggerType: IotButtonTriggerType.PRESS,
  actionType: IotButtonActionType.REPORT_ONLY,
  commandType: IotButtonCommandType.LINK,
  address: IotButtonDefaultAddress.defaultAddress,
};

/** Activity, group and toggle look alike on the button: only the activity behind it tells them apart. */
const actionKinds: Record<IotButtonConfigurationType, ButtonActionKind> = {
  unconfigured: {
    triggerType: IotButtonTriggerType.NONE,
    actionType: IotButtonActionType.NONE,
    commandType: IotButtonCommandType.OFF,
    address: IotButtonUnconfiguredAddress.unconfigured,
  },
  activity: linksActivity,
  group: linksActivity,
  toggle: linksActivity,
  homeaway: { ...linksActivity, actionType: IotButtonActionType.HOME_AWAY_TOGGLE },
  ifttt: { ...linksActivity, commandType: IotButtonCommandType.OFF },
};

/** The one action that makes a button do this. */
export function buildIotButtonAction(type: IotButtonConfigurationType, activityId?: number): IotButtonAction {
  const parameter = activityId
    ? { parameterValue: activityId, parameterType: IotButtonParameterType.parameterType }
    : { parameterValue: 0, parameterType: IotButtonParameterType.defaultValue };
  return { ...actionKinds[type], parameters: [parameter] };
}

/** The id of the activity that a press runs, 0 for none. */
export function getLinkedActivityId(button?: Partial<IotButton> | null): number {
  return button?.iotButtonActions?.[0]?.parameters?.[0]?.parameterValue || 0;
}

/** Reads a button's configuration from its record and the activity that it links, where that one is known. */
export function recognizeIotButtonConfiguration(
  button?: Partial<IotButton> | null,
  activity?: Partial<ResidentialActivity> | null,
): IotButtonConfigurationType {
  const action = button?.iotButtonActions?.[0];
  if (!action || action.address === IotButtonUnconfiguredAddress.unconfigured) {
    return IotButtonConfigurationType.unconfigured;
  }
  if (action.actionType === IotButtonActionType.HOME_AWAY_TOGGLE) return IotButtonConfigurationType.homeaway;
  if (button?.text?.toLowerCase().includes('ifttt')) return IotButtonConfigurationType.ifttt;
  if (!getLinkedActivityId(button)) return IotButtonConfigurationType.unconfigured;
  if (!activity?.isButtonActivity) return IotButtonConfigurationType.activity;
  return activity.residentialActions?.[0]?.targetValue?.includes('TOGGLE')
    ? IotButtonConfigurationType.toggle
    : IotButtonConfigurationType.group;
}

/** The picture of a configuration type; an unconfigured button borrows the activity's. */
export function getIotButtonTypeIconName(type: unknown): string {
  return type === 'group' || type === 'toggle' || type === 'homeaway' || type === 'ifttt' ? type : 'activity';
}
