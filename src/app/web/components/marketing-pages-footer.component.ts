/*
 * Supplies the template with the site's addresses and a list of social networks, and passes a
 * chosen destination to the parent as a string.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { networkPage, webSiteAddresses } from '../web-site-addresses';

/** The end of every marketing page. */
@Component({
  selector: 'app-marketing-pages-footer',
  templateUrl: './marketing-pages-footer.component.html',
  styleUrl: './marketing-pages-footer.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, TranslatePipe],
})
export class MarketingPagesFooterComponent {
  readonly navigationSelected = output<string>();

  protected readonly addresses = webSiteAddresses;
  /**
   * The name is lowercased for the picture alone: 'YouTube' gives marketing-pages/youtube.png,
   * while networkPage() receives 'YouTube' as written.
   */
  protected readonly networks = ['Twitter', 'YouTube', 'Pinterest', 'Instagram', 'Facebook'].map((name) => ({
    name,
    image: `marketing-pages/${name.toLowerCase()}.png`,
    url: networkPage(name),
  }));
}
