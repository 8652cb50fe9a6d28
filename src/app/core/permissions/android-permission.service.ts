/*
 * Turns permission keys into the ids of the plugin's table and passes checks and requests on to
 * the plugin. Requests resolve only with a granted result and otherwise reject with the plugin's
 * answer. The variants with a safe check look first, so that nothing is requested that is granted
 * already.
 */
import { inject, Injectable } from '@angular/core';
import { AndroidPermissionResult, NullAndroidPermissionsPlugin } from '../platform/plugins/android-permissions';

/** Asks Android for permissions by their keys. */
@Injectable({ providedIn: 'root' })
export class AndroidPermissionService {
  private readonly plugin = inject(NullAndroidPermissionsPlugin);

  static isValid(result?: AndroidPermissionResult | null): boolean {
    return !!result?.hasPermission;
  }

  /** Fails with the result itself. */
  static async assertValid(result: AndroidPermissionResult): Promise<AndroidPermissionResult> {
    if (AndroidPermissionService.isValid(result)) return result;
    throw result;
  }

  getId(key: string): string {
    // A key that the table lacks does not fail here; the fallback goes to the plugin like any
    // other id.
    return this.plugin.PERMISSION[key] ?? '';
  }

  hasPermission(key: string): Promise<AndroidPermissionResult> {
    return this.plugin.checkPermission(this.getId(key));
  }

  async requirePermission(key: string): Promise<AndroidPermissionResult> {
    return AndroidPermissionService.assertValid(await this.plugin.requestPermission(this.getId(key)));
  }

  async requirePermissionList(keys: readonly string[]): Promise<AndroidPermissionResult> {
    const ids = keys.map((key) => this.getId(key));
    // The plugin gives one result for the whole list, so a refusal doesn't tell which key it was.
    return AndroidPermissionService.assertValid(await this.plugin.requestPermissions(ids));
  }

  /** Asks only when the permission is missing. */
  async requirePermissionWithSafeCheck(key: string): Promise<AndroidPermissionResult> {
    const result = await this.hasPermission(key);
    return AndroidPermissionService.isValid(result) ? result : this.requirePermission(key);
  }

  /** Asks only for those that are missing. */
  async requirePermissionListWithSafeChecks(keys: readonly string[]): Promise<AndroidPermissionResult> {
    // The checks run side by side, and `Promise.all` keeps the order of the keys, which the lookup
    // by index below relies on. One check that rejects ends the call before anything is requested.
    const results = await Promise.all(keys.map((key) => this.hasPermission(key)));
    const missing = keys.filter((_, index) => !AndroidPermissionService.isValid(results[index]));
    // With nothing missing, also for an empty list, the result is made here without a request.
    return missing.length ? this.requirePermissionList(missing) : { hasPermission: true };
  }

  requireByKey(key: string): Promise<AndroidPermissionResult> {
    return this.requirePermissionWithSafeCheck(key);
  }
}
