export enum LoadCenterEnrollmentFlowType {
  /** a new panel */
  STANDARD = 'HLC_FLOW_TYPE_STANDARD',
  BLE_FACTORY_RESET = 'HLC_FLOW_TYPE_BLE_FACTORY_RESET',
  /** another network for a panel in the cloud */
  RECONFIGURATION = 'HLC_FLOW_TYPE_RECONFIGURATION',
  /** a new hub takes over a panel in the cloud */
  REPLACEMENT = 'HLC_FLOW_TYPE_REPLACEMENT',
}

/** The address of a page of the panel's set-up. */
export const setupPage = (step: string): string => `/enrollment/load-center/${step}`;

/** The address of a page of the add-breakers wizard. */
export const breakerWizardPage = (step: string): string => `/load-center/add-breakers-wizard/${step}`;

/** Who started the add-breakers wizard. */
export enum BreakerSetupSourceContext {
  /** for a panel in the cloud */
  STANDARD = 'STANDARD',
  ENROLLMENT = 'ENROLLMENT',
  MOCK_ENROLLMENT = 'MOCK_ENROLLMENT',
}

/** How it ended. */
export enum BreakerSetupExitCode {
  SUCCESS = 'SUCCESS',
  ERROR_DISCOVERY_FAILURE = 'ERROR_DISCOVERY_FAILURE',
  ERROR_DISCOVERY_SKIPPED = 'ERROR_DISCOVERY_SKIPPED',
  ERROR_BREAKER_SETUP_FAILURE = 'ERROR_BREAKER_SETUP_FAILURE',
}
