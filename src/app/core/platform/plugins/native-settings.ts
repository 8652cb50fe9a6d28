import { AndroidSettings, IOSSettings, NativeSettings } from 'capacitor-native-settings';
import { sleep } from '../../util/async';
import { assert } from '../../util/errors';
import { NativeSettingsTarget } from './phone-access';

const androidPages: Record<NativeSettingsTarget, AndroidSettings> = {
  [NativeSettingsTarget.WIFI]: AndroidSettings.Wifi,
  [NativeSettingsTarget.BLUETOOTH]: AndroidSettings.Bluetooth,
  [NativeSettingsTarget.LOCATION]: AndroidSettings.Location,
  [NativeSettingsTarget.APPLICATION]: AndroidSettings.ApplicationDetails,
};

/** Android refuses at once, but tells of success only when the person comes back. Callers don't wait for that. */
const REFUSAL_WAIT_MS = 500;

/** An iPhone lets an app open nothing but its own settings, whatever the target. */
export async function openNativeSettings(target: NativeSettingsTarget): Promise<void> {
  const opening = NativeSettings.open({ optionAndroid: androidPages[target], optionIOS: IOSSettings.App });
  await Promise.race([opening.then(({ status }) => assert(status, 'settings_not_opened')), sleep(REFUSAL_WAIT_MS)]);
}
