/*
 * Runs the support page, which offers contact details, help tiles and a request form. The contact
 * details follow a signal that names the selected kind, and the tiles are computed from the
 * current help center links. The form's fields and the function that makes its mail link come from
 * the same content module, so the form's values fit what that function expects.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { TextForm } from '../../../core/util/text-form';
import { consumerPhoneLink, openingHours, supportContacts } from '../../../support/models/support-contacts';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { AppTranslationManagerService } from '../../../ui/language/app-translation-manager.service';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { MailFormComponent } from '../../components/mail-form.component';
import { MarketingMastheadComponent } from '../../components/marketing-masthead.component';
import { MarketingPagesFooterComponent } from '../../components/marketing-pages-footer.component';
import { WebappRoutingService } from '../../services/webapp-routing.service';
import { allContactInfo, helpTiles, supportRequestFields, supportRequestMailLink } from './marketing-support-content';

/** The web site's ways to get help. */
@Component({
  selector: 'app-marketing-support',
  templateUrl: './marketing-support.page.html',
  styleUrls: ['../marketing-page.scss', './marketing-support.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    FlexImageComponent,
    IonButton,
    IonContent,
    MailFormComponent,
    MarketingMastheadComponent,
    MarketingPagesFooterComponent,
    TranslatePipe,
  ],
})
export class MarketingSupportPage {
  /**
   * Injected as a service, not read for its dictionary at once, so that the tiles can ask it
   * again.
   */
  private readonly translation = inject(AppTranslationManagerService);

  protected readonly routing = inject(WebappRoutingService);
  protected readonly contacts = supportContacts;
  protected readonly phoneLink = consumerPhoneLink;
  protected readonly openingHours = openingHours;
  protected readonly allContactInfo = allContactInfo;
  /**
   * The type is taken from the list's own entries, so a kind added there is allowed here without a
   * change. The page opens on 'email'.
   */
  protected readonly currentContactInfo = signal<(typeof allContactInfo)[number]['type']>('email');
  /**
   * Runs at its first read, then keeps its result until a signal that was read along the way
   * changes.
   */
  protected readonly tiles = computed(() => helpTiles(this.translation.dynamicZenDeskDictionary));
  /**
   * Made with the page, so each page instance has a form of its own, while the field definitions
   * are shared.
   */
  protected readonly supportRequestForm = new TextForm(supportRequestFields);
  /**
   * The function itself and not a result: it is to be called later with the form's values. It does
   * not use `this`, so it can be passed on detached.
   */
  protected readonly toMailLink = supportRequestMailLink;
}
