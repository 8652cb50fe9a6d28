import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { HarlundLogoComponent } from '../../ui/brand/harlund-logo.component';

/** The bar over every page of the web app, and over the pages of the web site. */
@Component({
  selector: 'app-web-header',
  templateUrl: './web-header.component.html',
  styleUrl: './web-header.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [HarlundLogoComponent, TranslatePipe],
})
export class WebHeaderComponent {
  readonly showMyHarlundOptions = input(false);
  /** The phone app refuses the pages of the web site, so it offers no way to them. */
  readonly hasWebSite = input(true);
  readonly homeButtonText = input('Login');
  /** The address of the page below; its entry is marked. */
  readonly currentUrl = input('');

  readonly navBtnSelected = output<string>();
  readonly homeSelected = output<void>();
  readonly logoSelected = output<void>();

  protected readonly entries = [
    { textKey: 'PRODUCTS', route: 'wa/products' },
    { textKey: 'PARTNERS', route: 'wa/partners' },
    { textKey: 'SUPPORT', route: 'wa/marketing-support' },
  ];

  protected get isHomeCurrent(): boolean {
    return /^\/(landing-tabs|login|registration\/verify-email)/.test(this.currentUrl());
  }
}
