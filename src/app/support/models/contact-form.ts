/*
 * Describes the fields of the contact form and turns their values into a link that opens a
 * prefilled mail. The type of the values is derived from the field list, so a new field becomes a
 * required key by itself, but it reaches the mail only once contactMailLink() writes a line for
 * it.
 */
import { mailLink } from '../../core/util/mail-link';
import { TextField } from '../../core/util/text-form';
import { supportContacts } from './support-contacts';

/**
 * The names have to stay literals for ContactForm to have exact keys; "satisfies" checks the
 * entries without widening them to string.
 */
export const contactFields = [
  { name: 'firstName', label: 'FIRST_NAME', isRequired: true, isHalf: true, autocomplete: 'given-name' },
  { name: 'lastName', label: 'LAST_NAME', isRequired: true, isHalf: true, autocomplete: 'family-name' },
  { name: 'email', label: 'EMAIL', kind: 'email', isHalf: true, autocomplete: 'email' },
  { name: 'phone', label: 'PHONE', kind: 'tel', isHalf: true, autocomplete: 'tel' },
  { name: 'region', label: 'STATE', isRequired: true, isHalf: true, autocomplete: 'address-level1' },
  { name: 'country', label: 'COUNTRY', isRequired: true, isHalf: true, autocomplete: 'country-name' },
  { name: 'comment', label: 'FORMS.FIELDS.COMMENT', kind: 'multiline', isRequired: true },
] as const satisfies TextField[];

export type ContactForm = Record<(typeof contactFields)[number]['name'], string>;

export function contactMailLink({ firstName, lastName, email, phone, region, country, comment }: ContactForm): string {
  // An empty phone or region turns its entry into an empty string, which leaves no line: without a
  // phone number, State follows directly after Email.
  return mailLink(supportContacts.email, 'My Harlund Support', [
    `Name: ${firstName} ${lastName}`,
    `Email: ${email}`,
    phone && `Phone: ${phone}`,
    region && `State: ${region}`,
    `Country: ${country}`,
    `Comment: ${comment}`,
  ]);
}
