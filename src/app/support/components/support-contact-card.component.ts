/*
 * Puts the ways to reach support on one card: a mail link and a phone link, each labelled with the
 * readable form of what it opens. The contact data comes from constants and is copied into fields
 * when the component is created, so OnPush has no later change to miss. The translated texts are
 * kept current by the translate pipe itself.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { consumerPhoneLink, supportContacts } from '../models/support-contacts';

/** How and when support can be reached, for the end of a help page. */
@Component({
  selector: 'app-support-contact-card',
  template: `
    <h2>{{ 'NEED_MORE_HELP' | translate }}</h2>
    <p>{{ 'SEND_US_AN_EMAIL' | translate }}</p>
    <a [href]="supportEmailLink">{{ email }}</a>
    <p class="or">{{ 'OR' | translate }}</p>
    <p>{{ 'CONTACT_US_DATE_TIME.line_1' | translate }}</p>
    <ul>
      <li>{{ 'CONTACT_US_DATE_TIME.line_2' | translate }}</li>
      <li>{{ 'CONTACT_US_DATE_TIME.line_3' | translate }}</li>
      <li>{{ 'CONTACT_US_DATE_TIME.line_4' | translate }}</li>
    </ul>
    <a [href]="supportPhoneNumberLink">{{ phone }} {{ 'SUPPORT_PHONE_OPTION' | translate }}</a>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      padding: var(--app-space-4) var(--app-space-4) var(--app-space-2);
      text-align: center;
      background: var(--app-well);
      border-radius: var(--app-radius-plate);
    }
    h2 {
      margin: 0 0 var(--app-space-2);
      font: var(--app-type-title);
    }
    p {
      margin: 0;
    }
    .or {
      margin-bottom: var(--app-space-2);
      color: var(--app-text-soft);
      text-transform: lowercase;
    }
    ul {
      margin: var(--app-space-2) 0 0;
      padding: 0;
      font: var(--app-type-note);
      color: var(--app-text-soft);
      list-style: none;
    }
    a {
      padding-block: var(--app-space-3);
      font: var(--app-type-action);
      color: inherit;
      text-underline-offset: 3px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class SupportContactCardComponent {
  /**
   * The consumer line is shown to everybody here, whoever is signed in.
   */
  protected readonly phone = supportContacts.consumerPhone;
  protected readonly email = supportContacts.email;
  /**
   * Differs from the shown number by its dashes: 1-800-555-0142 is what people read,
   * tel:18005550142 is what gets dialled.
   */
  protected readonly supportPhoneNumberLink = consumerPhoneLink;
  /**
   * Reads email, so it has to stay below it: class fields are initialised from top to bottom.
   */
  protected readonly supportEmailLink = `mailto:${this.email}`;
}
