import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

const logger = getLoggerForName('HomekitExperienceStartupRouterService');

/** The ways into HomeKit mode and out of it. */
@Injectable({ providedIn: 'root' })
export class HomekitExperienceStartupRouterService {
  private readonly navigation = inject(NavController);
  private readonly manager = inject(VantraHomeKitAccessoryManagerService);

  async openHomekitExperienceFlow(): Promise<boolean> {
    await this.manager.enableHomeKitFlow();
    const hasPermission = await this.manager.loadCachedPermissionStatus();
    return this.navigation.navigateForward(hasPermission ? '/homekit/landing' : '/homekit/onboarding');
  }

  ejectHomeKitExperienceFlow(): Promise<boolean> {
    this.manager.disableHomeKitFlow().catch((error) => logger.warn('failed to disable homekit flow -> ', error));
    return this.navigation.navigateRoot('/login');
  }
}
