import type { IotButton } from '../../cloud/models/iot-button';
import { IotButtonConfigurationType as Type } from './iot-button';

type Routes = Record<Type, string>;

/** Where a button gets a configuration of this type. The button's id follows. */
export const buttonWizardRoutes: Routes = {
  [Type.activity]: '/new-activity-wizard',
  [Type.group]: '/new-group-wizard',
  [Type.toggle]: '/new-toggle-wizard',
  [Type.homeaway]: '/button-summary',
  [Type.ifttt]: '/button-summary',
  [Type.unconfigured]: '/button-type-selection',
};

/** Where the configuration is shown that a button has. The button's id follows. */
export const buttonSummaryRoutes: Routes = {
  ...buttonWizardRoutes,
  [Type.activity]: '/activity-configuration-summary',
  [Type.group]: '/group-configuration-summary',
  [Type.toggle]: '/toggle-configuration-summary',
};

/** All buttons of this button's controller; the home screen while it isn't known. */
export function siblingButtonsRoute(button: IotButton | undefined): string {
  return button ? `/reconfigure-button-selection/${button.iotSwitchId}` : '/landing-tabs/devices';
}
