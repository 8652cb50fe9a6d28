/*
 * Builds a form from the shared field list and, on submit, turns its values into a mailto address
 * that the browser is sent to. The list also defines the type that contactMailLink() takes, so
 * form and mail agree on the names of the fields.
 */
import { ChangeDetectionStrategy, Component, DOCUMENT, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { TextForm } from '../../../core/util/text-form';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TextFormComponent } from '../../../ui/components/text-form.component';
import { contactFields, contactMailLink } from '../../models/contact-form';

/** The web site's contact form. It sends nothing itself: the person's mail program does. */
@Component({
  selector: 'app-contact',
  templateUrl: './contact.page.html',
  styleUrls: ['../../support-form.scss', './contact.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, PageHeaderComponent, TextFormComponent, TranslatePipe],
})
export class ContactPage {
  private readonly location = inject(DOCUMENT).location;

  protected readonly contactUsForm = new TextForm(contactFields);

  protected onSubmit(): void {
    // A mailto address goes to the mail handler and the page stays where it is. Nothing comes
    // back, so the page cannot tell whether a mail was sent.
    this.location.href = contactMailLink(this.contactUsForm.values);
  }
}
