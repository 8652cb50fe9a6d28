import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { VantraHomeKitAccessoryManagerService } from './vantra-home-kit-accessory-manager.service';

@Injectable({ providedIn: 'root' })
export class HomekitExperienceStartupRouterService {
  private readonly navigation = inject(NavController);
  private readonly accessories = inject(VantraHomeKitAccessoryManagerService);

  async openHomekitExperienceFlow(): Promise<boolean> {
    await this.accessories.enableHomeKitFlow();
    return this.navigation.navigateForward('/homekit/onboarding');
  }
}
