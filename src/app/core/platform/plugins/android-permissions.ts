/*
 * Describes how permissions are asked for and supplies a null plugin whose permission table is
 * empty. Its operations are not written out but named to `lackOperations`.
 */
import { Injectable } from '@angular/core';
import { lackOperations } from './plugin-operations';

export interface AndroidPermissionResult {
  hasPermission: boolean;
}

export interface AndroidPermissionsPlugin {
  /** From a permission's key to Android's id of it. */
  readonly PERMISSION: Readonly<Record<string, string>>;
  checkPermission(id: string): Promise<AndroidPermissionResult>;
  requestPermission(id: string): Promise<AndroidPermissionResult>;
  requestPermissions(ids: readonly string[]): Promise<AndroidPermissionResult>;
}

/**
 * Merges with the class below, so the compiler accepts operations that its body lacks.
 */
export interface NullAndroidPermissionsPlugin extends AndroidPermissionsPlugin {}
@Injectable({ providedIn: 'root' })
export class NullAndroidPermissionsPlugin {
  readonly PERMISSION: Readonly<Record<string, string>> = {};
}
// An operation added to the interface must be named here too.
lackOperations(NullAndroidPermissionsPlugin.prototype, ['checkPermission', 'requestPermission', 'requestPermissions']);
