/*
 * Runs the list check of the permission service against a stub plugin that has granted one id, and
 * looks at which ids reach the plugin's request.
 */
import { TestBed } from '@angular/core/testing';
import { NullAndroidPermissionsPlugin } from '../platform/plugins/android-permissions';
import { fake } from '../util/fake.testing';
import { AndroidPermissionService } from './android-permission.service';

it('Android is asked only for permissions that are missing', async () => {
  const granted = new Set(['id-a']);
  const requestPermissions = vi.fn(async () => ({ hasPermission: false }));
  const plugin = {
    PERMISSION: { a: 'id-a', b: 'id-b' },
    checkPermission: async (id: string) => ({ hasPermission: granted.has(id) }),
    requestPermission: async () => ({ hasPermission: false }),
    requestPermissions,
  };
  TestBed.configureTestingModule({
    providers: [{ provide: NullAndroidPermissionsPlugin, useValue: fake<NullAndroidPermissionsPlugin>(plugin) }],
  });
  const driver = TestBed.inject(AndroidPermissionService);
  expect(await driver.requirePermissionListWithSafeChecks(['a'])).toEqual({ hasPermission: true });
  expect(requestPermissions).not.toHaveBeenCalled();
  // 'a' is granted and drops out. 'c' has no entry in `PERMISSION`, so it goes on with the
  // fallback id of `getId` and counts as missing like 'b'. The rejection carries the plugin's own
  // result, not an `Error`.
  await expect(driver.requirePermissionListWithSafeChecks(['a', 'b', 'c'])).rejects.toEqual({ hasPermission: false });
  expect(requestPermissions).toHaveBeenCalledWith(['id-b', '']);
});
