import { inject, Injectable } from '@angular/core';
import { CanActivate, Routes } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from '../../core/platform/app-platform';

/** Devices are added with the phone app. Developers' builds may look at the wizards in a browser too. */
@Injectable({ providedIn: 'root' })
export class EnrollmentNativeOnlyGuard implements CanActivate {
  private readonly navigation = inject(NavController);

  async canActivate(): Promise<boolean> {
    if (!buildEnvironment.production || AppPlatform.isNativeShell) return true;
    await this.navigation.navigateForward('/enrollment/download-mobile-app');
    return false;
  }
}

export function nativeOnly(pages: Routes): Routes {
  return pages.map((page) => ({ ...page, canActivate: [EnrollmentNativeOnlyGuard, ...(page.canActivate ?? [])] }));
}
