import { IotSwitchModelType as Model } from '../../devices/models/device-models';

/** Translation keys. */
export interface EnrollmentHelpContentOptions {
  titleKey?: string;
  descriptionKey?: string;
  stepKeys?: string[];
}

const holdUntilAmber = (press: string, release: string) => [
  press,
  'ENROLLMENT_HELP_INSTRUCTIONS.AFTER_FLASH_MOVE_ON',
  release,
];
const holdPaddle = (release: string) =>
  holdUntilAmber('ENROLLMENT_HELP_INSTRUCTIONS.PRESS_AND_HOLD_TOP_PADDLE', release);

const switchSteps = holdPaddle('ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_PADDLE_SWITCH');

const stepsOfModels: [models: unknown[], stepKeys: string[]][] = [
  [
    [Model.VOICE_DIMMER],
    [
      'ENROLLMENT_HELP_INSTRUCTIONS.PRESS_AND_HOLD_TOP_AND_BOTTOM_PADDLES',
      'ENROLLMENT_HELP_INSTRUCTIONS.AFTER_LED_BLINK_RELEASE_BOTH_PADDLES',
    ],
  ],
  [
    [Model.PLUG_MINI, Model.PLUG_MINI_GEN2, Model.PLUG_DIMMER, Model.PLUG_DIMMER_GEN2, Model.PLUG_SWITCH],
    holdUntilAmber(
      'ENROLLMENT_HELP_INSTRUCTIONS.PRESS_AND_HOLD_LED_INDICATOR',
      'ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_LED_INDICATOR_PLUGIN',
    ),
  ],
  [
    [Model.RECEPTACLE, Model.RECEPTACLE_GEN2],
    holdUntilAmber(
      'ENROLLMENT_HELP_INSTRUCTIONS.PRESS_AND_HOLD_CENTER_BUTTON',
      'ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_BUTTON_RECEPTACLE',
    ),
  ],
  [
    [Model.FOUR_BUTTON_CONTROLLER_WITH_LOAD, Model.FOUR_BUTTON_CONTROLLER_WITHOUT_LOAD],
    holdUntilAmber(
      'ENROLLMENT_HELP_INSTRUCTIONS.PRESS_AND_HOLD_TOP_BUTTON',
      'ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_BUTTON_FOUR_BUTTON',
    ),
  ],
  [[Model.FAN_4SPEED, Model.FAN_4SPEED_GEN2], holdPaddle('ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_PADDLE_FAN_SPEED')],
  [
    [Model.DIMMER_600W, Model.DIMMER_1000W, Model.DIMMER_600W_GEN2, Model.DIMMER_MOTION_SENSOR],
    holdPaddle('ENROLLMENT_HELP_INSTRUCTIONS.RELEASE_PADDLE_DIMMER'),
  ],
];

/** How to make the light of a device flash green. Any model that has no steps of its own is handled like a switch. */
export function enrollmentHelpInstructionsForModelType(modelType: unknown): EnrollmentHelpContentOptions {
  return {
    titleKey: 'ENROLLMENT_HELP_INSTRUCTIONS.DONT_SEE_FLASHING_LIGHT',
    descriptionKey: 'ENROLLMENT_HELP_INSTRUCTIONS.YOU_MAY_NEED_TO_PUT_DEVICE_IN_ENROLLMENT_MODE',
    stepKeys: stepsOfModels.find(([models]) => models.includes(modelType))?.[1] ?? switchSteps,
  };
}
