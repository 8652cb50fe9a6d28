import { signal } from '@angular/core';
import { DiagnosticsPlugin, PermissionStatus } from '../../platform/plugins/diagnostics';
import { assertPromise } from '../../util/errors';
import { isGranted, parsePermissionStatus, PlatformView } from './access-check';

/** What the phone says about the camera, remembered and asked afresh. */
export abstract class CameraDiagnosticsBase {
  private readonly status = signal(PermissionStatus.UNKNOWN);

  /** Whether using the camera on Android includes saving its pictures. */
  requireAndroidExternalStorageForAuthorization = false;

  constructor(
    protected readonly plugin: DiagnosticsPlugin,
    protected readonly platform: PlatformView,
  ) {}

  get lastReceivedPermissionStatus(): PermissionStatus {
    return this.status();
  }

  get hasDeniedAlwaysPermissionStatus(): boolean {
    return this.status() === PermissionStatus.DENIED_ALWAYS;
  }

  /** Android calls a permission denied for good that it has never asked for. Only the answer to a request is sure. */
  async getAuthorizationStatus(): Promise<PermissionStatus> {
    const raw = await this.plugin.getCameraAuthorizationStatus(this.requireAndroidExternalStorageForAuthorization);
    const status = this.remember(raw);
    if (this.platform.isAndroid && status === PermissionStatus.DENIED_ALWAYS) {
      this.status.set(PermissionStatus.NOT_REQUESTED);
    }
    return this.status();
  }

  async assertCameraIsPresent(): Promise<true> {
    return assertPromise(await this.plugin.isCameraPresent(), true as const);
  }

  async assertIsAuthorized(): Promise<true> {
    const isAuthorized = await this.plugin.isCameraAuthorized(this.requireAndroidExternalStorageForAuthorization);
    return assertPromise(isAuthorized, true as const);
  }

  protected async request(): Promise<boolean> {
    const raw = await this.plugin.requestCameraAuthorization(this.requireAndroidExternalStorageForAuthorization);
    return isGranted(this.remember(raw));
  }

  private remember(raw: unknown): PermissionStatus {
    this.status.set(parsePermissionStatus(this.plugin.permissionStatus, raw));
    return this.status();
  }
}
