/*
 * Answers permission questions in the shape of the Android plugin by handing them to the injected
 * phone access. The id selects location or camera, and a request's status is reduced to granted or
 * not.
 */
import { inject, Injectable } from '@angular/core';
import { mapAsync } from '../../util/async';
import type { AndroidPermissionResult, AndroidPermissionsPlugin } from './android-permissions';
import { PermissionStatus } from './diagnostics';
import { PHONE_ACCESS } from './phone-access.token';

const LOCATION = 'android.permission.ACCESS_FINE_LOCATION';
const CAMERA = 'android.permission.CAMERA';

/** Knows the permissions that the app has a use for; any other one is missing. */
@Injectable({ providedIn: 'root' })
export class PhoneAndroidPermissionsPlugin implements AndroidPermissionsPlugin {
  readonly PERMISSION = { ACCESS_FINE_LOCATION: LOCATION, CAMERA };
  private readonly phone = inject(PHONE_ACCESS);

  async checkPermission(id: string): Promise<AndroidPermissionResult> {
    if (id === LOCATION) return { hasPermission: await this.phone.isLocationAuthorized() };
    // For an unknown id the comparison already yields false, so the camera is not asked about.
    return { hasPermission: id === CAMERA && (await this.phone.isCameraAuthorized()) };
  }

  async requestPermission(id: string): Promise<AndroidPermissionResult> {
    // Stays as it is for an id that matches neither case, so nothing is requested for it.
    let status = PermissionStatus.DENIED;
    if (id === LOCATION) status = await this.phone.requestLocationAuthorization();
    if (id === CAMERA) status = await this.phone.requestCameraAuthorization();
    return { hasPermission: status === PermissionStatus.GRANTED };
  }

  async requestPermissions(ids: readonly string[]): Promise<AndroidPermissionResult> {
    const results = await mapAsync(ids, (id) => this.requestPermission(id));
    // One refusal makes the whole answer false; an empty list counts as granted.
    return { hasPermission: results.every(({ hasPermission }) => hasPermission) };
  }
}
