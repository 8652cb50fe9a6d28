import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { callOutline, mailOutline } from 'ionicons/icons';
import { ProService } from '../../../pro/services/pro.service';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { LegalLinksComponent } from '../../components/legal-links.component';
import { supportContacts } from '../../models/support-contacts';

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
  private readonly pro = inject(ProService);

  protected readonly icons = { callOutline, mailOutline };
  protected readonly email = supportContacts.email;
  protected readonly openingHours = [
    { days: 'MONDAY_FRIDAY', hours: 'MONDAY_FRIDAY_HOURS' },
    { days: 'SATURDAY', hours: 'SATURDAY_HOURS' },
    { days: 'SUNDAY', hours: 'SUNDAY_HOURS' },
  ];

  protected get supportPhoneNumber(): string {
    return this.pro.organizationId ? supportContacts.proPhone : supportContacts.consumerPhone;
  }
}
