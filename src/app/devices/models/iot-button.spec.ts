/*
 * Checks both directions between a button's configuration type and its record: building the action
 * for a type, and recognising the type from the action, the button's text and the linked activity.
 * Activity, group and toggle share one action, so those rows differ only in the activity passed
 * along.
 */
import { expect, it } from 'vitest';
import {
  buildIotButtonAction,
  IotButtonConfigurationType as Type,
  recognizeIotButtonConfiguration,
} from './iot-button';

const button = (type: Type, activityId?: number, text = '') => ({
  text,
  iotButtonActions: [buildIotButtonAction(type, activityId)],
});
/**
 * The target value is JSON text that recognition only searches for TOGGLE, without parsing it.
 */
const activity = (targetValue: string) => ({
  isButtonActivity: true,
  residentialActions: [{ targetModelName: 'IotSwitch', targetModelId: 1, targetProperty: 'properties', targetValue }],
});
const toggle = activity('{"power":"TOGGLE"}');

// The rows fix the order of the checks: the unconfigured address and home/away are decided before
// the text is read, and the text before the activity id, which is why an activity named My Ifttt
// counts as ifttt. An activity that is not loaded falls back to the plain activity type.
it.each([
  ['a cleared button, whatever its text', button(Type.unconfigured, 0, 'ifttt'), toggle, Type.unconfigured],
  ['home/away, whatever its text', button(Type.homeaway, 0, 'IFTTT'), undefined, Type.homeaway],
  ['a trigger', button(Type.ifttt, 0, 'IFTTT Trigger'), undefined, Type.ifttt],
  ['an activity named like a trigger', button(Type.activity, 7, 'My Ifttt'), undefined, Type.ifttt],
  ['a regular activity', button(Type.activity, 7), { isButtonActivity: false }, Type.activity],
  ['an activity that is not loaded', button(Type.activity, 7), undefined, Type.activity],
  ['one light', button(Type.toggle, 7), toggle, Type.toggle],
  ['a group', button(Type.group, 7), activity('{"power":"ON"}'), Type.group],
  ['an emptied group', button(Type.group, 7), { isButtonActivity: true }, Type.group],
  ['no linked activity', button(Type.activity), toggle, Type.unconfigured],
  ['no action', { text: 'Button 1', iotButtonActions: [] }, toggle, Type.unconfigured],
  ['no button', undefined, toggle, Type.unconfigured],
])('recognises %s', (_, record, linked, type) => expect(recognizeIotButtonConfiguration(record, linked)).toBe(type));

it('links an activity by its id', () => {
  expect(buildIotButtonAction(Type.group, 7)).toEqual({
    triggerType: 1,
    actionType: 3,
    commandType: 3,
    address: '0000_0000_0000',
    parameters: [{ parameterValue: 7, parameterType: 2 }],
  });
  // Without an activity id the parameter becomes the pair 0 and 0, so reading the link back gives
  // 0, meaning none.
  expect(buildIotButtonAction(Type.unconfigured)).toEqual({
    triggerType: 0,
    actionType: 0,
    commandType: 0,
    address: 'UNCONFIGURED',
    parameters: [{ parameterValue: 0, parameterType: 0 }],
  });
});
