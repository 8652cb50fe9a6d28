import { getGen2ModelType, getTwoWireModelType, IotSwitchModelType as Model } from '../../devices/models/device-models';

export enum IotSwitchGeneration {
  GENERATION_ONE = 'GENERATION_ONE',
  GENERATION_TWO = 'GENERATION_TWO',
  TWO_WIRE = 'TWO_WIRE',
}

export interface EnrollmentGenerationOption {
  displayNameKey: string;
  generationType: IotSwitchGeneration;
  targetModelType: string;
  /** The models that are set up as the target is. */
  possibleModelTypes: string[];
  /** False when the variant is not released to the person. */
  enabled: boolean;
}

/** A model that no group names is a group of its own. */
const groupIn = (groups: string[][]) => (model: string) => groups.find((group) => group.includes(model)) ?? [model];

export const getGenerationOneModelTypeGroup = groupIn([
  [Model.DIMMER_1000W, Model.DIMMER_600W],
  [Model.PLUG_SWITCH, Model.PLUG_MINI, Model.PLUG_DIMMER],
]);

export const getGenerationTwoModelTypeGroup = groupIn([
  [Model.DIMMER_600W_GEN2, Model.DIMMER_MOTION_SENSOR],
  [Model.PLUG_MINI_GEN2, Model.PLUG_DIMMER_GEN2],
]);

/** Each two-wire model stands alone. */
export const getTwoWireModelTypeGroup = groupIn([]);

/** The variants of a kind of device, which is named by its first-generation model. */
export function getGenerationOptions(model: string, access: { twoWire: boolean }): EnrollmentGenerationOption[] {
  const [gen2, twoWire] = [getGen2ModelType(model), getTwoWireModelType(model)];
  return [
    {
      displayNameKey: 'FIRST_GENERATION',
      generationType: IotSwitchGeneration.GENERATION_ONE,
      targetModelType: model,
      possibleModelTypes: getGenerationOneModelTypeGroup(model),
      enabled: true,
    },
    {
      displayNameKey: 'SECOND_GENERATION',
      generationType: IotSwitchGeneration.GENERATION_TWO,
      targetModelType: gen2,
      possibleModelTypes: getGenerationTwoModelTypeGroup(gen2),
      enabled: true,
    },
    {
      displayNameKey: 'NO_NEUTRAL',
      generationType: IotSwitchGeneration.TWO_WIRE,
      targetModelType: twoWire,
      possibleModelTypes: getTwoWireModelTypeGroup(twoWire),
      enabled: access.twoWire,
    },
  ].filter(({ targetModelType }) => targetModelType !== Model.UNKNOWN);
}
