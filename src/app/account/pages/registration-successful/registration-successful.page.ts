/*
 * Thanks the person for registering and offers one button to go on. In a phone's browser the
 * button tries to pass over to the native app through a deep link; elsewhere it opens the login
 * page of this web app. The page itself makes no request and doesn't check that the registration
 * worked: reaching it is taken as the proof.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../../../core/platform/app-platform';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { WebappNativeDeeplinkUtilityService } from '../../../ui/deep-links/webapp-native-deeplink-utility.service';

/** Where the link of the verification mail ends in a browser. */
@Component({
  selector: 'app-registration-successful',
  template: `
    <ion-header class="ion-no-border"><ion-toolbar /></ion-header>
    <ion-content>
      <main>
        <h1>{{ 'REGISTRATION_SUCCESSFUL' | translate }}</h1>
        <p>{{ 'THANKS_FOR_BEING_A_PART_OF' | translate }} {{ 'MY_HARLUND' | translate }}!</p>
        <ion-icon name="ios-checkmark-circle-outline" color="app-green-base" aria-hidden="true" />
        <app-common-square-button (select)="getStarted()">{{ 'GET_STARTED' | translate }}</app-common-square-button>
      </main>
    </ion-content>
  `,
  styleUrls: ['../../account-form.scss', '../../account-result.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CommonSquareButtonComponent, IonContent, IonHeader, IonIcon, IonToolbar, TranslatePipe],
})
export class RegistrationSuccessfulPage {
  private readonly navigation = inject(NavController);
  private readonly phoneApp = inject(WebappNativeDeeplinkUtilityService);

  /**
   * The platform is asked at the click. The two ways exclude each other, so after the attempt to
   * open the native app the browser stays on this page and doesn't move to the login.
   */
  protected async getStarted(): Promise<void> {
    if (AppPlatform.isMobileWeb) await this.phoneApp.triggerDeepLinkToNativeApp();
    else await this.navigation.navigateBack('login');
  }
}
