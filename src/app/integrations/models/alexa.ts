/**
 * Holds the data shapes for enabling an Alexa skill and for describing devices to Alexa.
 * Capabilities are built first, by name, and then passed within a device to the function that
 * makes its discovery entry. The entry's type is derived from that function, so a change there
 * changes the type too.
 */
export enum AlexaSkillStage {
  development = 'development',
  live = 'live',
}

export enum AlexaLanguageCode {
  EN_US = 'en-US',
  EN_CA = 'en-CA',
  ES_MX = 'es-MX',
  FR_CA = 'fr-CA',
}

export interface SkillEnablement {
  skillId: string;
  skillStage: AlexaSkillStage;
  authCode: string;
  redirectUri: string;
}

/** Whether a reply says that the skill is on and tied to the person's account. */
export function isSkillEnabled(reply: unknown): boolean {
  // A null or undefined reply becomes an empty object and so gives false instead of throwing.
  const { status, accountLink } = (reply ?? {}) as { status?: string; accountLink?: { status?: string } };
  return status === 'ENABLED' && accountLink?.status === 'LINKED';
}

/** Alexa's interfaces, each with the property that it reports. */
const capabilityProperties = {
  PowerController: 'powerState',
  BrightnessController: 'brightness',
  EndpointHealth: 'connectivity',
};

/**
 * "BrightnessController" gives the interface Alexa.BrightnessController with `brightness` as its
 * one supported property.
 */
export function getAlexaCapability(name: keyof typeof capabilityProperties) {
  return {
    type: 'AlexaInterface',
    interface: `Alexa.${name}`,
    version: '3',
    properties: { supported: [{ name: capabilityProperties[name] }], proactivelyReported: true, retrievable: true },
  };
}

export interface AlexaDevice {
  endpointId: string | number;
  modelName: string;
  friendlyName: string;
  capabilities: ReturnType<typeof getAlexaCapability>[];
  cookie?: object;
}

export type AlexaDiscoveryEndpoint = ReturnType<typeof createAlexaDiscoveryEndpoint>;

const manufacturerName = 'Harlund Manufacturing Co., Inc.';

export function createAlexaDiscoveryEndpoint({
  endpointId,
  modelName,
  friendlyName,
  capabilities,
  cookie,
}: AlexaDevice) {
  // A cookie that is passed in replaces the default as a whole; the two are not merged.
  return {
    endpointId,
    friendlyName,
    manufacturerName,
    capabilities,
    displayCategories: ['LIGHT'],
    description: `${manufacturerName} ${modelName}`,
    cookie: cookie ?? { modelName: 'IotSwitch', isReachable: true },
  };
}
