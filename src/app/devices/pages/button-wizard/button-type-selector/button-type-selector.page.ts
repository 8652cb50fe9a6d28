/*
 * Lists the functions that the manager offers for a button and leads to the page that sets up the
 * chosen one. A tap first records the button and the type in the manager, then opens the route
 * that belongs to the type. The pages that follow get the button's id from the address and the
 * rest from the manager.
 */
import { UpperCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AssetPathPipe } from '../../../../ui/pipes/asset-path.pipe';
import { ButtonPage } from '../../../components/button-page';
import { getIotButtonTypeIconName, IotButtonConfigurationType } from '../../../models/iot-button';
import { buttonWizardRoutes, siblingButtonsRoute } from '../../../models/iot-button-routes';
import { ButtonHeaderTextPipe } from '../../../pipes/button-header-text.pipe';

/** Asks what a button shall do. */
@Component({
  selector: 'app-button-type-selector',
  template: `
    <app-wizard-page
      backAsRoot
      [backRoute]="siblingButtonsRoute(button())"
      [heading]="button()?.number | buttonHeaderText | uppercase"
      [instruction]="'BUTTON_TYPE_SELECTOR_MESSAGE' | translate"
    >
      @for (entry of manager.buttonTypeSelection; track entry.type) {
        <ion-item button detail lines="full" (click)="choose(entry.type)">
          <img slot="start" alt="" [src]="'4btn/4btn-mapping-' + iconName(entry.type) + '.svg' | assetPath: 'icon'" />
          <ion-label>
            <h2>{{ entry.name | translate }}</h2>
            <p>{{ entry.description | translate }}</p>
          </ion-label>
        </ion-item>
      }
    </app-wizard-page>
  `,
  styles: `
    ion-item {
      --min-height: 76px;
      --padding-start: 0;
      --inner-padding-end: 0;
    }
    img {
      width: 40px;
      height: 40px;
    }
    h2 {
      font: var(--app-type-row);
    }
    p {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, ButtonHeaderTextPipe, IonItem, IonLabel, TranslatePipe, UpperCasePipe, WizardPageComponent],
})
export class ButtonTypeSelectorPage extends ButtonPage {
  /**
   * A template reaches only members of its class, so the imported functions are made available as
   * fields.
   */
  protected readonly siblingButtonsRoute = siblingButtonsRoute;
  protected readonly iconName = getIotButtonTypeIconName;

  protected async choose(type: IotButtonConfigurationType): Promise<void> {
    // Has to precede the navigation: the next page reads what was chosen from the manager, as the
    // route carries no type.
    this.manager.startChoice(this.buttonId, type);
    // The route depends on the type, so a type added to the selection needs an entry in
    // buttonWizardRoutes. The id becomes the last segment, such as 7 for button 7.
    await this.navigation.navigateForward([buttonWizardRoutes[type], this.buttonId]);
  }
}
