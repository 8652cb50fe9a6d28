/*
 * Shows the agreement in an iframe that fills the page. The content's own scrolling is off, so
 * that the frame does the scrolling and there are not two scrollbars. The viewer gets the
 * document's address as a query parameter. Angular rejects a plain string bound to an iframe's
 * `src`, hence the wrapping by `DomSanitizer`, done once as the page is made.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { buildSettings } from '../../../../environments/build';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { webSiteAddresses } from '../../web-site-addresses';

/** The subscription agreement, a PDF that an online viewer draws. */
@Component({
  selector: 'app-terms',
  template: `
    @if (!viewState.isWebappActive) {
      <ion-header [heading]="'TERMS' | translate" backRoute="/" backAsRoot />
    }
    <ion-content [scrollY]="false">
      <iframe title="My Harlund Master Subscription Agreement" [src]="viewerAddress"></iframe>
    </ion-content>
  `,
  styleUrl: '../legal-page.scss',
  styles: `
    iframe {
      display: block;
      width: 100%;
      height: 100%;
      border: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe],
})
export class TermsPage {
  /**
   * Protected and not private, because the template reads it to decide whether to draw the header.
   */
  protected readonly viewState = inject(WebappViewStateService);
  /** Made of the build's settings alone, so it can be trusted. */
  protected readonly viewerAddress = inject(DomSanitizer).bypassSecurityTrustResourceUrl(
    `${buildSettings.documentViewerUrl}?url=${webSiteAddresses.agreement}&embedded=true`,
  );
}
