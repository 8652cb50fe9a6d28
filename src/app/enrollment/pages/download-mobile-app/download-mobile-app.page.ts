import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../../../core/platform/app-platform';
import { MobileAppStoreLink } from '../../../core/platform/app-store-router.service';
import { openExternal } from '../../../core/platform/open-external';
import { getLoggerForName } from '../../../core/util/logging';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { WebappNativeDeeplinkUtilityService } from '../../../ui/deep-links/webapp-native-deeplink-utility.service';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';

const logger = getLoggerForName('EnrollmentDownloadMobileAppPage');

/** Where the web app leads those who want what only the phone can do: add a device, or send it new firmware. */
@Component({
  selector: 'app-enrollment-download-mobile-app',
  template: `
    <ion-header backRoute="/landing-tabs" backAsRoot [heading]="'INSTALL_MOBILE_APP' | translate" />
    <ion-content>
      <div class="app-web">
        <p>{{ (wish() === 'update' ? 'UPDATE_DEVICE_VIA_MOBILE_APP' : 'ADD_DEVICE_VIA_MOBILE_APP') | translate }}</p>
        @for (store of stores; track store.name) {
          <button type="button" (click)="openStoreLink(store.link)">
            <img [alt]="store.name" [src]="store.badge | assetPath: 'appStoreBadge'" />
          </button>
        }
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      display: grid;
      justify-items: center;
      gap: var(--app-space-5);
      padding-block: var(--app-space-7);
    }
    p {
      margin: 0 0 var(--app-space-2);
      font: var(--app-type-heading);
      text-align: center;
    }
    button {
      width: min(100%, 15rem);
      padding: 0;
      background: none;
      cursor: pointer;
    }
    img {
      display: block;
      width: 100%;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, IonContent, PageHeaderComponent, TranslatePipe],
})
export class EnrollmentDownloadMobileAppPage {
  /** From the address. */
  readonly wish = input<string>();

  private readonly phoneApp = inject(WebappNativeDeeplinkUtilityService);

  protected readonly stores = [
    { name: 'App Store', badge: 'app-store-badge.png', link: MobileAppStoreLink.ITUNES },
    { name: 'Google Play', badge: 'google-play-badge-trimmed.png', link: MobileAppStoreLink.GOOGLE_PLAY },
  ];

  /** On a phone the app may be there already, and the phone's own store is the right one whichever badge was tapped. */
  protected openStoreLink(link: string): void {
    const opening = AppPlatform.isMobileWeb ? this.phoneApp.triggerDeepLinkToNativeApp() : openExternal(link);
    opening.catch((error) => logger.fatal('openStoreLink() FATAL: ', error));
  }
}
