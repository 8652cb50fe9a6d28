import { PermissionStatus } from '../../platform/plugins/diagnostics';
import { isGranted, PlatformView } from './access-check';
import type { BluetoothDiagnosticsBase } from './bluetooth-diagnostics.base';

type Answer = () => Promise<boolean>;

/** Explains first and then lets the phone ask, unless it would refuse without asking. */
export async function recoverPermission(status: PermissionStatus, explain: Answer, request: Answer): Promise<boolean> {
  if (isGranted(status)) return true;
  if (status === PermissionStatus.DENIED_ALWAYS || status === PermissionStatus.RESTRICTED) return false;
  return (await explain()) && request();
}

/** iOS shows its own explanation, and the two would overlap. */
export async function recoverBluetoothPermission(
  bluetooth: BluetoothDiagnosticsBase,
  platform: PlatformView,
  explain: Answer,
  request: Answer,
): Promise<boolean> {
  if (platform.isIOS || !(await explain()) || !(await request())) return false;
  return bluetooth.isEnabled || bluetooth.attemptToPowerOnBluetooth();
}
