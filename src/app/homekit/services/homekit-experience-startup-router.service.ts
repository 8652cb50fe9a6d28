import { inject, Injectable } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { HomeKitFlowService } from './homekit-flow.service';

@Injectable({ providedIn: 'root' })
export class HomekitExperienceStartupRouterService {
  private readonly navigation = inject(NavController);
  private readonly homekitFlow = inject(HomeKitFlowService);

  async openHomekitExperienceFlow(): Promise<boolean> {
    await this.homekitFlow.enableHomeKitFlow();
    return this.navigation.navigateForward('/homekit/onboarding');
  }
}
