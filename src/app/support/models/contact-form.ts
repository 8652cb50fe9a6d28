import { emailPattern, phonePattern } from '../../core/util/text';
import { supportContacts } from './support-contacts';

export const emptyContactForm = {
  firstName: '',
  lastName: '',
  email: '',
  phone: '',
  region: '',
  country: '',
  comment: '',
};

export type ContactForm = typeof emptyContactForm;
export type ContactField = keyof ContactForm;

/** The fields that may stay empty, with what they have to look like otherwise. */
const optionalFields: Partial<Record<ContactField, RegExp>> = { email: emailPattern(), phone: phonePattern() };

export function isFieldValid(form: ContactForm, field: ContactField): boolean {
  const pattern = optionalFields[field];
  return pattern ? !form[field] || pattern.test(form[field]) : !!form[field];
}

export function isContactFormValid(form: ContactForm): boolean {
  return (Object.keys(form) as ContactField[]).every((field) => isFieldValid(form, field));
}

export function contactMailLink({ firstName, lastName, email, phone, region, country, comment }: ContactForm): string {
  const lines = [
    `Name: ${firstName} ${lastName}`,
    `Email: ${email}`,
    phone && `Phone: ${phone}`,
    region && `State: ${region}`,
    `Country: ${country}`,
    `Comment: ${comment}`,
  ];
  const body = `${lines.filter(Boolean).join('\n')}\n`;
  return `mailto:${supportContacts.email}?subject=My Harlund Support&body=${encodeURIComponent(body)}`;
}
