/*
 * Runs the partners page, which presents outside services in rows and tiles and takes inquiries
 * through a form. Rows and tiles are both computed from the help center dictionary of the
 * translation service. The form is created from the field list, and the function that turns its
 * values into a mail link is handed on beside it.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { TextForm } from '../../../core/util/text-form';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { AppTranslationManagerService } from '../../../ui/language/app-translation-manager.service';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { MailFormComponent } from '../../components/mail-form.component';
import { MarketingMastheadComponent } from '../../components/marketing-masthead.component';
import { MarketingPagesFooterComponent } from '../../components/marketing-pages-footer.component';
import { PictureBandComponent } from '../../components/picture-band.component';
import { WebappRoutingService } from '../../services/webapp-routing.service';
import { partnerRows, partnersInquiryFields, partnersMailLink, partnerTiles } from './partners-content';

/** The outside services that the products work with, and the form for those who want to join them. */
@Component({
  selector: 'app-partners',
  templateUrl: './partners.page.html',
  styleUrls: ['../marketing-page.scss', './partners.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    FlexImageComponent,
    IonButton,
    IonContent,
    MailFormComponent,
    MarketingMastheadComponent,
    MarketingPagesFooterComponent,
    PictureBandComponent,
    TranslatePipe,
  ],
})
export class PartnersPage {
  /**
   * Private, as the template gets the links through `rows` and `tiles` and has no need of the
   * service.
   */
  private readonly translation = inject(AppTranslationManagerService);

  protected readonly routing = inject(WebappRoutingService);
  /**
   * The dictionary is read inside the computation and not before it, so that a signal behind it,
   * if it changes, leads to new rows.
   */
  protected readonly rows = computed(() => partnerRows(this.translation.dynamicZenDeskDictionary));
  protected readonly tiles = computed(() => partnerTiles(this.translation.dynamicZenDeskDictionary));
  /**
   * Its fields and the mail function below must come from the same list: pairing it with another
   * page's function would leave lines without values.
   */
  protected readonly partnersInquiryForm = new TextForm(partnersInquiryFields);
  protected readonly toMailLink = partnersMailLink;
}
