/*
 * Puts the landing page together from the content constants, the site's addresses and a few
 * services, and leaves the drawing to its template. What changes while the page is open is the
 * feature on show, held in a signal so that the OnPush view is refreshed when it is set. The
 * partner logos are built during construction from the help center dictionary, while the other
 * lists are handed on as they are.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { DisplayRestrictionService } from '../../../core/platform/display-restriction.service';
import { getLoggerForName } from '../../../core/util/logging';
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

const logger = getLoggerForName('LandingPagePage');

/** The home page of the web site. */
@Component({
  selector: 'app-landing-page',
  templateUrl: './landing-page.page.html',
  styleUrls: ['../marketing-page.scss', './landing-page.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    FlexImageComponent,
    IonButton,
    IonContent,
    IonRouterLink,
    MarketingMastheadComponent,
    MarketingPagesFooterComponent,
    PictureBandComponent,
    RouterLink,
    SliderComponent,
    TranslatePipe,
  ],
})
export class LandingPagePage {
  /**
   * Private because the template has no need of it: the width reaches it through `isMediumUp`.
   */
  private readonly display = inject(DisplayRestrictionService);

  protected readonly routing = inject(WebappRoutingService);
  /**
   * A template sees the members of its class and not the module's imports, so shared constants
   * pass through fields like this one. They are the same objects, not copies.
   */
  protected readonly addresses = webSiteAddresses;
  protected readonly mastheadSlides = mastheadSlides;
  protected readonly features = appFeatures;
  /**
   * Holds the entry itself and not its index, so a comparison with the entries of `features` works
   * by identity.
   */
  protected readonly featureShowing = signal(appFeatures[0]);
  /**
   * `inject` works here because field initializers run in Angular's injection context; the same
   * call in a later event handler would throw.
   */
  protected readonly othersWeWorkWith = partnerLogos(inject(AppTranslationManagerService).dynamicZenDeskDictionary);
  protected readonly retailers = retailerLogos;

  constructor() {
    logger.debug('entering webapp landing page');
  }

  /**
   * A getter, so the display service is asked at each read and no earlier answer is kept here.
   */
  protected get isMediumUp(): boolean {
    return this.display.isVisibleMinWidth('md', true);
  }
}
