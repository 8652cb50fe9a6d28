/*
 * Shows the product catalogue: one featured product, and the others in rows of two. Both are
 * fetched from the products service while the page is constructed and stay fixed afterwards, so
 * they need no signals.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { MarketingMastheadComponent } from '../../components/marketing-masthead.component';
import { MarketingPagesFooterComponent } from '../../components/marketing-pages-footer.component';
import { PictureBandComponent } from '../../components/picture-band.component';
import { MarketingProductsService } from '../../services/marketing-products.service';
import { WebappRoutingService } from '../../services/webapp-routing.service';

/**
 * Rounds the number of rows up, so an odd entry gets a row to itself: five entries give three
 * rows, cut at 0, 2 and 4, the last holding one. An empty list gives no rows, and the list passed
 * in is not changed.
 */
function inRowsOfTwo<T>(entries: T[]): T[][] {
  return Array.from({ length: Math.ceil(entries.length / 2) }, (_, row) => entries.slice(2 * row, 2 * row + 2));
}

/** The web site's catalogue. */
@Component({
  selector: 'app-products',
  templateUrl: './products.page.html',
  styleUrl: '../marketing-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    FlexImageComponent,
    IonButton,
    IonContent,
    MarketingMastheadComponent,
    MarketingPagesFooterComponent,
    PictureBandComponent,
    TranslatePipe,
  ],
})
export class ProductsPage {
  /**
   * Must stay above the fields that call it, since field initializers run from top to bottom.
   */
  private readonly products = inject(MarketingProductsService);

  protected readonly routing = inject(WebappRoutingService);
  protected readonly featuredProductStatic = this.products.getFeatured();
  protected readonly mainProductsAsRows = inRowsOfTwo(this.products.getAllExceptFeatured());
}
