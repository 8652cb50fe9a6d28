import { expect, it } from 'vitest';
import { enrollmentHelpInstructionsForModelType } from './help-instructions';

it.each([
  ['QVD01', 'TOP_AND_BOTTOM_PADDLES', 'RELEASE_BOTH_PADDLES'],
  ['QPS01', 'LED_INDICATOR', 'PLUGIN'],
  ['QRC02', 'CENTER_BUTTON', 'RECEPTACLE'],
  ['QBC02', 'TOP_BUTTON', 'FOUR_BUTTON'],
  ['QFN02', 'TOP_PADDLE', 'FAN_SPEED'],
  ['QMS01', 'TOP_PADDLE', 'DIMMER'],
  ['QDM04', 'TOP_PADDLE', 'SWITCH'],
  ['QBR01', 'TOP_PADDLE', 'SWITCH'],
  [undefined, 'TOP_PADDLE', 'SWITCH'],
])('the help for %s begins with the %s and ends with the %s', (model, press, release) => {
  const steps = enrollmentHelpInstructionsForModelType(model).stepKeys!;
  expect([steps[0], steps.at(-1)]).toEqual([expect.stringMatching(`${press}$`), expect.stringMatching(`${release}$`)]);
});
