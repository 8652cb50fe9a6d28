export const WIZARD_ROUTE = '/enrollment/vantra-smart';

/** The pages of the wizard of switches, bridges and meters. */
export type EnrollmentStep =
  | 'preflight-check'
  | 'preflight-help'
  | 'preflight-help-generation'
  | 'open-wifi-settings'
  | 'select-wifi-device'
  | 'select-wifi-network-skip-check'
  | 'select-wifi-network'
  | 'enter-wifi-password'
  | 'network-join'
  | 'select-iot-bridge'
  | 'select-iot-bridge-peripheral'
  | 'bridge-peripheral-join'
  | 'bridge-peripherals-found'
  | `select-device-settings/${number}`
  | 'select-device-icon'
  | 'enter-device-name'
  | 'select-device-room'
  | 'login-with-amazon'
  | 'alexa-join'
  | 'alexa-setup-complete'
  | 'setup-complete'
  | 'bluetooth-ota';

export function stepRoute(step: EnrollmentStep): string {
  return `${WIZARD_ROUTE}/${step}`;
}

/** The `mode` in the address of the step "bridge-peripheral-join". */
export enum BridgePeripheralJoinMode {
  /** The two-wire device that the person picked. */
  SINGLE = 'single',
  /** All that a new bridge still holds. */
  MULTI = 'multi',
}
