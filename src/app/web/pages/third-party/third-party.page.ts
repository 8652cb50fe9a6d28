/*
 * Hands the template two lists of outside software: one kept by hand in TypeScript, the other read
 * from a JSON module. Both are fixed when the app is built, so nothing is fetched at run time.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { commercialSoftware } from './commercial-software';
import plugins from './plugins.json';

interface LicenseLink {
  title: string;
  url: string;
}

/** The outside software that the app holds or calls. `npm run notices` writes the list of packages. */
@Component({
  selector: 'app-third-party',
  templateUrl: './third-party.page.html',
  styleUrl: './third-party.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe],
})
export class ThirdPartyPage {
  protected readonly viewState = inject(WebappViewStateService);
  protected readonly commercialSoftware = commercialSoftware;
  /**
   * The annotation makes the compiler check that the JSON entries have a `title` and a `url`.
   */
  protected readonly plugins: LicenseLink[] = plugins;
}
