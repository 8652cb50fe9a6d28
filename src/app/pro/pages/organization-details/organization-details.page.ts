/*
 * Offers the entry points of one organization: a row for its installers and a row for the support
 * contact. The id is read from the route once, at construction, and serves both the installers
 * link and the call that enters the organization each time the page is shown. The heading takes
 * the organization's name from ProService and falls back to a translated general title while there
 * is none.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { parseIntSafe } from '../../../core/util/values';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';

const logger = getLoggerForName('OrganizationDetailsPage');

/** The ways to a company's installers and to the maker's support for contractors. */
@Component({
  selector: 'app-organization-details',
  template: `
    <ion-header
      asksBeforeBack
      [heading]="pro.organization?.name ?? ('MY_ORGANIZATION' | translate)"
      (back)="proNavigation.backToDashboard()"
    />
    <ion-content>
      <ion-list class="app-rows">
        <ion-item button detail (click)="navigation.navigateForward('/pro-user/users/' + organizationId)">
          <ion-label>{{ 'INSTALLERS' | translate }}</ion-label>
        </ion-item>
        <ion-item button detail (click)="navigation.navigateForward('/support/contact-us')">
          <ion-label>{{ 'CONTRACTOR_SUPPORT' | translate }}</ion-label>
        </ion-item>
      </ion-list>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonItem, IonLabel, IonList, PageHeaderComponent, TranslatePipe],
})
export class OrganizationDetailsPage {
  protected readonly navigation = inject(NavController);
  protected readonly proNavigation = inject(ProNavigationService);
  protected readonly pro = inject(ProService);

  /**
   * Becomes 0 without a usable route parameter, so the link in the template never ends in the word
   * null.
   */
  protected readonly organizationId =
    parseIntSafe(inject(ActivatedRoute).snapshot.paramMap.get('residentialOrganizationId')) ?? 0;

  /**
   * The promise is not awaited, so the page appears without waiting for it. The rejection is
   * caught here because no caller receives the promise.
   */
  ionViewWillEnter(): void {
    this.proNavigation
      .enterOrganization(this.organizationId)
      .catch((error) => logger.fatal('initialize() FATAL: ', error));
  }
}
