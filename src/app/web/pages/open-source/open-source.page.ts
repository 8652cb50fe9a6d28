/*
 * Shows the products that have an open-source offer, along with the site's addresses and legal
 * details. At most one product is selected at a time, kept in a signal that starts as `undefined`,
 * and selecting it again clears it. The list is a module constant, so its entries keep their
 * identity for as long as the app runs, and the selection relies on that.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { cloudDownloadOutline } from 'ionicons/icons';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { legalDetails } from '../../models/legal-details';
import { webSiteAddresses } from '../../web-site-addresses';

// Runs once as the module loads, so the icon is registered before an `ion-icon` of this page asks
// for it by name.
addIcons({ cloudDownloadOutline });

interface OpenSourceProduct {
  /** The model code. */
  key: string;
  img: string;
  title: string;
}

const products: readonly OpenSourceProduct[] = [
  { key: 'QVD01', img: 'icon-voice-dimmer/icon-voice-dimmer-off.svg', title: 'DEVICE_SELECTION_VOICE_DIMMER' },
];

/** The written offer of the source code of open-source software inside the maker's products. */
@Component({
  selector: 'app-open-source',
  templateUrl: './open-source.page.html',
  styleUrl: './open-source.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, IonButton, IonContent, IonIcon, PageHeaderComponent, TranslatePipe],
})
export class OpenSourcePage {
  protected readonly viewState = inject(WebappViewStateService);
  protected readonly addresses = webSiteAddresses;
  protected readonly details = legalDetails;
  protected readonly products = products;
  protected readonly selectedProduct = signal<OpenSourceProduct | undefined>(undefined);

  protected selectProduct(product: OpenSourceProduct): void {
    // Compares by reference, so pass an entry of `products` and not a copy. From `undefined`,
    // choosing QVD01 selects it and choosing it again gives `undefined`; a different product would
    // replace the selection without clearing it first.
    this.selectedProduct.update((selected) => (selected === product ? undefined : product));
  }
}
