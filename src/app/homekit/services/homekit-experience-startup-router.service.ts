import { inject, Injectable, Injector } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { getLoggerForName } from '../../core/util/logging';
import { HomeKitFlowService } from './homekit-flow.service';

const logger = getLoggerForName('HomekitExperienceStartupRouterService');

/** The ways into HomeKit mode and out of it. */
@Injectable({ providedIn: 'root' })
export class HomekitExperienceStartupRouterService {
  private readonly navigation = inject(NavController);
  private readonly flow = inject(HomeKitFlowService);
  private readonly injector = inject(Injector);

  async openHomekitExperienceFlow(): Promise<boolean> {
    // The login page needn't wait for what few people use.
    const { VantraHomeKitAccessoryManagerService } = await import('./vantra-home-kit-accessory-manager.service');
    const hasPermission = await this.injector.get(VantraHomeKitAccessoryManagerService).loadCachedPermissionStatus();
    await this.flow.enableHomeKitFlow();
    return this.navigation.navigateForward(hasPermission ? '/homekit/landing' : '/homekit/onboarding');
  }

  ejectHomeKitExperienceFlow(): Promise<boolean> {
    this.flow.disableHomeKitFlow().catch((error) => logger.warn('failed to disable homekit flow -> ', error));
    return this.navigation.navigateRoot('/login');
  }
}
