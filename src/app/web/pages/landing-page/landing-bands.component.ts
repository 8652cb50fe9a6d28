/*
 * Brings together what the template of the landing page needs: fixed lists of slides, features and
 * logos, the addresses, the routing service and a check of the window's width. The lists come from
 * the content module, and the one piece of state that changes here is the feature being shown. The
 * partner logos are the exception among the lists, as they are built for each instance with the
 * help of the translation service.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { DisplayRestrictionService } from '../../../core/platform/display-restriction.service';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { AppTranslationManagerService } from '../../../ui/language/app-translation-manager.service';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { MarketingMastheadComponent } from '../../components/marketing-masthead.component';
import { MarketingPagesFooterComponent } from '../../components/marketing-pages-footer.component';
import { PictureBandComponent } from '../../components/picture-band.component';
import { WebappRoutingService } from '../../services/webapp-routing.service';
import { webSiteAddresses } from '../../web-site-addresses';
import { appFeatures, mastheadSlides, partnerLogos, retailerLogos } from './landing-page-content';
import { SliderComponent } from './slider.component';

/** What the home page of the web site shows, from top to bottom. */
@Component({
  selector: 'app-landing-bands',
  templateUrl: './landing-bands.component.html',
  styleUrls: ['../marketing-page.scss', './landing-bands.component.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    FlexImageComponent,
    IonButton,
    IonRouterLink,
    MarketingMastheadComponent,
    MarketingPagesFooterComponent,
    PictureBandComponent,
    RouterLink,
    SliderComponent,
    TranslatePipe,
  ],
})
export class LandingBandsComponent {
  private readonly display = inject(DisplayRestrictionService);

  protected readonly routing = inject(WebappRoutingService);
  protected readonly addresses = webSiteAddresses;
  protected readonly mastheadSlides = mastheadSlides;
  protected readonly features = appFeatures;
  /**
   * Holds the feature itself, not its position, and starts with the first one, so the list must
   * not be empty.
   */
  protected readonly featureShowing = signal(appFeatures[0]);
  /**
   * Calling inject() inside the expression works because field initialisers run while Angular is
   * creating the component; in a later method it would throw.
   */
  protected readonly othersWeWorkWith = partnerLogos(inject(AppTranslationManagerService).dynamicZenDeskDictionary);
  protected readonly retailers = retailerLogos;

  /**
   * A getter asks anew at each read, where a field would keep the answer from the moment of
   * creation.
   */
  protected get isMediumUp(): boolean {
    return this.display.isVisibleMinWidth('md', true);
  }
}
