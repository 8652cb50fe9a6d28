import { ChangeDetectionStrategy, Component, DOCUMENT, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { liveRecord } from '../../../core/util/live-record';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import {
  ContactField,
  contactMailLink,
  emptyContactForm,
  isContactFormValid,
  isFieldValid,
} from '../../models/contact-form';

interface Field {
  name: ContactField;
  label: string;
  autocomplete: string;
  type?: string;
  /** Only for the optional fields, which can be filled in wrongly. */
  problem?: string;
}

/** The web site's contact form. It sends nothing itself: the person's mail program does. */
@Component({
  selector: 'app-contact',
  templateUrl: './contact.page.html',
  styleUrls: ['../../support-form.scss', './contact.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [InputStackedLabelComponent, IonButton, IonContent, IonTextarea, PageHeaderComponent, TranslatePipe],
})
export class ContactPage {
  private readonly location = inject(DOCUMENT).location;

  protected readonly contactUsForm = liveRecord({ ...emptyContactForm });
  protected readonly focusedField = signal<ContactField | undefined>(undefined);
  protected readonly fields: Field[] = [
    { name: 'firstName', label: 'FIRST_NAME', autocomplete: 'given-name' },
    { name: 'lastName', label: 'LAST_NAME', autocomplete: 'family-name' },
    { name: 'email', label: 'EMAIL', autocomplete: 'email', type: 'email', problem: 'EMAIL_REQUIRED' },
    { name: 'phone', label: 'PHONE', autocomplete: 'tel', type: 'tel', problem: 'ENTER_VALID_PHONE' },
    { name: 'region', label: 'STATE', autocomplete: 'address-level1' },
    { name: 'country', label: 'COUNTRY', autocomplete: 'country-name' },
  ];

  protected get isValid(): boolean {
    return isContactFormValid(this.contactUsForm);
  }

  /** Nobody is told off while they are still typing. */
  protected problemOf({ name, problem }: Field): string | undefined {
    return name === this.focusedField() || isFieldValid(this.contactUsForm, name) ? undefined : problem;
  }

  protected onSubmit(): void {
    this.location.href = contactMailLink(this.contactUsForm);
  }
}
