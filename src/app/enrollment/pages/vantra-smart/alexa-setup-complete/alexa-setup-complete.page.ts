/*
 * Closes the Alexa branch of the setup: entering the page has the enrollment service disconnect,
 * while the person reads example phrases that contain the device's name. The two work
 * independently, so nothing on screen depends on how the disconnect ends. The page is left through
 * DONE, which goes to 'setup-complete'; the link to the Alexa app opens a store and leaves the
 * wizard where it is.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { TranslatePipe } from '@ngx-translate/core';
import { AppStoreRouterService, AppStoreTarget } from '../../../../core/platform/app-store-router.service';
import { regardless } from '../../../../core/util/async';
import { getLoggerForName } from '../../../../core/util/logging';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { VantraSmartCompositeEnrollmentApiService } from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

const logger = getLoggerForName('VantraSmartEnrollmentAlexaSetupCompletePage');

/** Finishes the voice dimmer's configuration, and shows what people can say to it. */
@Component({
  selector: 'app-vantra-smart-enrollment-alexa-setup-complete',
  template: `
    <app-wizard-page [heading]="'THINGS_TO_TRY' | translate">
      <ion-buttons slot="end">
        <ion-button (click)="wizard.navigateTo('setup-complete')">{{ 'DONE' | translate }}</ion-button>
      </ion-buttons>
      <img alt="Amazon Alexa" [src]="'amazon/logo/amazon-alexa-logo-vertical.png' | assetPath: 'img'" />
      <ul>
        @for (phrase of phrases; track phrase) {
          <li>{{ phrase | translate: { deviceName: context.editableDeviceName } }}</li>
        }
      </ul>
      <p>
        {{ 'AMAZON_ALEXA_LEARN_MORE' | translate }}<br />
        {{ 'AMAZON_ALEXA_APP_DOWNLOAD_PREFIX' | translate }}
        <button type="button" (click)="onSelectAmazonAlexaApp()">{{ 'AMAZON_ALEXA_APP' | translate }}</button>
      </p>
    </app-wizard-page>
  `,
  styleUrl: '../../../components/wizard-text.scss',
  styles: `
    img {
      display: block;
      height: 16vh;
      margin: var(--app-space-4) auto;
    }
    ul {
      display: grid;
      gap: var(--app-space-4);
      margin: var(--app-space-5) 0 var(--app-space-6);
      padding: 0;
      list-style: none;
      text-align: center;
    }
    /* As high as a fingertip, in a line of text. */
    button {
      margin-block: calc(-1 * var(--app-space-3));
      padding: var(--app-space-3) 0;
      background: none;
      color: var(--app-text);
      font: inherit;
      text-decoration: underline;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, IonButton, IonButtons, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentAlexaSetupCompletePage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  /**
   * The template reads editableDeviceName from here for every phrase, so the examples use the name
   * held by the running enrollment and not a fixed sample.
   */
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly stores = inject(AppStoreRouterService);

  /**
   * Translation keys, shown in this order. The list in the template tracks its rows by the key
   * itself, so each has to be unique. A text can place the device's name through the deviceName
   * parameter.
   */
  protected readonly phrases = [
    'ALEXA_PHRASE_A',
    'ALEXA_PHRASE_B',
    'ALEXA_PHRASE_C',
    'ALEXA_PHRASE_D',
    'ALEXA_PHRASE_E',
    'ALEXA_PHRASE_F',
  ];

  /**
   * Runs on every entry, without any action by the person. The DONE button is not tied to this
   * promise and can be used while the disconnect is still under way.
   */
  ionViewWillEnter(): Promise<unknown> {
    return regardless(this.api.disconnectForEnrollmentFlowCompletion());
  }

  /**
   * Returns nothing to the click handler, so the promise has to be dealt with here. A store that
   * cannot be opened leaves a warning in the log and the page unchanged; without the catch it
   * would become an unhandled rejection.
   */
  protected onSelectAmazonAlexaApp(): void {
    this.stores
      .openAppStoreDynamic(AppStoreTarget.AMAZON_ALEXA)
      .catch((error) => logger.warn('could not open app store: ', error));
  }
}
