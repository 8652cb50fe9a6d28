/*
 * Shows support's mail address, phone number and opening hours. Address and hours are constants,
 * while the number is worked out on each read from two services, the account and the installer's
 * organization. It therefore follows a change of either as soon as the page is checked again.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { callOutline, mailOutline } from 'ionicons/icons';
import { ProService } from '../../../pro/services/pro.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { LegalLinksComponent } from '../../components/legal-links.component';
import { openingHours, supportContacts } from '../../models/support-contacts';

/** Support's address, phone line and hours. */
@Component({
  selector: 'app-support-contact-us',
  templateUrl: './support-contact-us.page.html',
  styleUrls: ['../../support-page.scss', './support-contact-us.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IllustrationComponent,
    IonButton,
    IonContent,
    IonIcon,
    LegalLinksComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class SupportContactUsPage {
  private readonly account = inject(AccountManagerService);
  private readonly pro = inject(ProService);

  protected readonly icons = { callOutline, mailOutline };
  protected readonly email = supportContacts.email;
  protected readonly openingHours = openingHours;

  /**
   * Must stay a getter: a field would keep the number that was right when the page was created.
   * Signed in with organization 3 it gives the installers' line, without an organization or signed
   * out the consumers' line.
   */
  protected get supportPhoneNumber(): string {
    // The organization outlasts a sign-out.
    const isInstaller = this.account.isLoggedIn && this.pro.organizationId;
    // The condition holds the organization's id and not a plain boolean, so null, undefined and 0
    // all lead to the consumer line.
    return isInstaller ? supportContacts.proPhone : supportContacts.consumerPhone;
  }
}
