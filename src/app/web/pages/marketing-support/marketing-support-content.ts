/*
 * Supplies the support page with its contact tabs, its help tiles and the fields of its request
 * form, and turns a filled-in form into a mail link. The field list is the source of the form's
 * names: the parameter type of the mail function is derived from it, so the two are checked
 * against each other at compile time.
 */
import { mailLink } from '../../../core/util/mail-link';
import { TextField } from '../../../core/util/text-form';
import { supportContacts } from '../../../support/models/support-contacts';
import { ZenDeskDictionary } from '../../../ui/language/zen-desk-links';
import { webSiteAddresses } from '../../web-site-addresses';

/**
 * `as const` keeps each `type` a literal, so that the page can type its selection as one of
 * 'email', 'hours' or 'phone' and a misspelled value does not compile.
 */
export const allContactInfo = [
  { type: 'email', label: 'EMAIL' },
  { type: 'hours', label: 'HOURS' },
  { type: 'phone', label: 'PHONE' },
] as const;

export const helpTiles = (helpCenter: ZenDeskDictionary) => [
  {
    image: 'marketing-pages/support/open-book.svg',
    title: 'WEBAPP.SUPPORT.HELP_CENTER',
    button: 'LEARN_MORE',
    link: helpCenter.main,
  },
  {
    image: 'marketing-pages/support/phone.svg',
    title: 'WEBAPP.SUPPORT.SUPPORT_VIDEOS',
    button: 'WEBAPP.SUPPORT.SEE_ALL_VIDEOS',
    link: helpCenter.supportVideos,
  },
  {
    image: 'marketing-pages/support/lightbulb.svg',
    title: 'WEBAPP.SUPPORT.LED_TOOL',
    button: 'LEARN_MORE',
    link: webSiteAddresses.ledTool,
  },
];

/**
 * `satisfies` checks the entries against `TextField` without widening their names to `string`. A
 * renamed field therefore breaks `supportRequestMailLink` at compile time; an added one does not,
 * and needs its own line there to reach the mail.
 */
export const supportRequestFields = [
  { name: 'firstName', label: 'FIRST_NAME', isRequired: true, isHalf: true, autocomplete: 'given-name' },
  { name: 'lastName', label: 'LAST_NAME', isRequired: true, isHalf: true, autocomplete: 'family-name' },
  { name: 'email', label: 'EMAIL', kind: 'email', isHalf: true, autocomplete: 'email' },
  { name: 'companyName', label: 'COMPANY_NAME', isHalf: true, autocomplete: 'organization' },
  { name: 'comment', label: 'FORMS.FIELDS.COMMENT', kind: 'multiline', isRequired: true },
] as const satisfies TextField[];

/**
 * An empty company name makes its entry an empty string instead of a bare "Company: " label,
 * because `&&` returns its left side when that is falsy.
 */
export function supportRequestMailLink(request: Record<(typeof supportRequestFields)[number]['name'], string>): string {
  return mailLink(supportContacts.email, 'My Harlund Support', [
    `Name: ${request.firstName} ${request.lastName}`,
    `Email: ${request.email}`,
    request.companyName && `Company: ${request.companyName}`,
    `Comment: ${request.comment}`,
  ]);
}
