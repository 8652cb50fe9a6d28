/*
 * Supplies the template with the build's version, the site's addresses and a list of social
 * networks, and leaves navigation to the parent through an output.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { logoFacebook, logoInstagram, logoPinterest, logoTwitter, logoYoutube } from 'ionicons/icons';
import { buildEnvironment } from '../../../environments/build';
import { networkPage, webSiteAddresses } from '../web-site-addresses';

// Icons are looked up by name at run time, so each network listed below needs its logo registered
// here.
addIcons({ logoFacebook, logoInstagram, logoPinterest, logoTwitter, logoYoutube });

/** The bar under the pages of the web app. */
@Component({
  selector: 'app-web-footer',
  templateUrl: './web-footer.component.html',
  styleUrl: './web-footer.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TranslatePipe],
})
export class WebFooterComponent {
  readonly navigationSelected = output<string>();

  protected readonly version = buildEnvironment.version;
  protected readonly addresses = webSiteAddresses;
  /**
   * Lowercasing makes the name fit the registered icon: 'YouTube' becomes logo-youtube, which is
   * how logoYoutube is found.
   */
  protected readonly networks = ['Twitter', 'Pinterest', 'Facebook', 'YouTube', 'Instagram'].map((name) => ({
    name,
    icon: `logo-${name.toLowerCase()}`,
    url: networkPage(name),
  }));
}
