/*
 * Lists the models that work in HomeKit mode, grouped by generation, and opens an article with
 * more about them. The content is fixed data in the class, and the article's address comes from
 * the translation service.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { openExternal } from '../../../../core/platform/open-external';
import { EnrollmentCloseButtonComponent } from '../../../../ui/components/enrollment-close-button.component';
import { IconComponent } from '../../../../ui/components/icon.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AppTranslationManagerService } from '../../../../ui/language/app-translation-manager.service';
import { EjectActiveHomekitFlowDirective } from '../../../components/eject-active-homekit-flow.directive';

/** Shows which products work in HomeKit mode. */
@Component({
  selector: 'app-homekit-onboarding-compatibility-info',
  templateUrl: './homekit-onboarding-compatibility-info.page.html',
  styleUrl: './homekit-onboarding-compatibility-info.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EjectActiveHomekitFlowDirective,
    EnrollmentCloseButtonComponent,
    IconComponent,
    IonButtons,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class HomekitOnboardingCompatibilityInfoPage {
  private readonly translation = inject(AppTranslationManagerService);

  protected readonly navigation = inject(NavController);
  /**
   * The order here is the order of the data that the template gets, both for the generations and
   * for their products. Titles are translation keys, while the models are text to be shown as it
   * stands: "QDM06, QDM03" is one string for two models that share an icon, not a list to be
   * split. A new model with a known icon can therefore be added to such a string, and one with
   * another icon needs a product of its own.
   */
  protected readonly generations = [
    {
      titleKey: 'HOMEKIT_FIRST_GEN_VANTRA_SMART',
      products: [
        { icon: 'icon-dimmer/icon-dimmer-on', models: 'QDM06, QDM03' },
        { icon: 'icon-switch/icon-switch-on', models: 'QSW03' },
      ],
    },
    {
      titleKey: 'HOMEKIT_SECOND_GEN_VANTRA_SMART',
      products: [
        { icon: 'icon-dimmer/icon-dimmer-on', models: 'QDM02' },
        { icon: 'icon-switch/icon-switch-on', models: 'QSW02' },
        { icon: 'icon-plugin/icon-plugin-on', models: 'QPM02' },
        { icon: 'icon-plugin-mini/icon-plugin-mini-on', models: 'QPD02' },
      ],
    },
  ];

  protected goToCompatibilityArticle(): Promise<void> {
    // The address is read from the dictionary at the time of the tap and not kept in a field, so
    // what the dictionary holds at that moment decides which article opens.
    return openExternal(this.translation.dynamicZenDeskDictionary.homekitCompatibility);
  }
}
