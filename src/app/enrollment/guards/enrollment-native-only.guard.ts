import { inject, Injectable } from '@angular/core';
import { CanActivate, Routes } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';

/** Only the phone app reaches devices. Developers' builds may play with made-up ones in a browser. */
export const canReachDevices = () => !buildEnvironment.production || AppPlatform.isNativeShell;

/** Devices are added with the phone app. */
@Injectable({ providedIn: 'root' })
export class EnrollmentNativeOnlyGuard implements CanActivate {
  private readonly navigation = inject(NavController);

  async canActivate(): Promise<boolean> {
    if (canReachDevices()) return true;
    await this.navigation.navigateForward('/enrollment/download-mobile-app');
    return false;
  }
}

export function nativeOnly(pages: Routes): Routes {
  return pages.map((page) => ({ ...page, canActivate: [EnrollmentNativeOnlyGuard, ...(page.canActivate ?? [])] }));
}
