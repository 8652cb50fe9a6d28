/*
 * Supplies the partners page with its large rows, its smaller tiles and the fields of its inquiry
 * form, and turns a filled-in inquiry into a mail link. Rows and tiles are functions of the help
 * center dictionary, because most of their links live there; Schlage and August use the address
 * table instead. The form's field names feed the parameter type of the mail function, so a name
 * that is changed in one place fails to compile in the other.
 */
import { mailLink } from '../../../core/util/mail-link';
import { TextField } from '../../../core/util/text-form';
import { ZenDeskDictionary } from '../../../ui/language/zen-desk-links';
import { webSiteAddresses as addresses } from '../../web-site-addresses';

/**
 * Images are full asset paths, and some logos are the very files that the landing page names
 * without their folder, so moving one touches both. Logo and picture have separate heights, for
 * example 84px and 250px for Google.
 */
export const partnerRows = (helpCenter: ZenDeskDictionary) => [
  {
    name: 'Amazon Alexa',
    logo: { src: 'marketing-pages/landing/company-logos/works-with-alexa.png', height: '104px' },
    picture: { src: 'marketing-pages/integrations/newest-amazon-products.png', height: '350px' },
    title: 'WEBAPP.PARTNERS.ALEXA_TITLE',
    copy: 'WEBAPP.PARTNERS.ALEXA_COPY',
    link: helpCenter.alexa,
  },
  {
    name: 'Google Assistant',
    logo: { src: 'marketing-pages/landing/company-logos/hey-google-badge.png', height: '84px' },
    picture: { src: 'marketing-pages/integrations/newest-google-products.png', height: '250px' },
    title: 'WEBAPP.PARTNERS.EASILY_MANAGE_TITLE',
    copy: 'WEBAPP.PARTNERS.EASILY_MANAGE_COPY',
    link: helpCenter.google,
  },
  {
    name: 'Apple HomeKit',
    logo: { src: 'marketing-pages/landing/company-logos/homekit-badge.svg', height: '84px' },
    picture: { src: 'marketing-pages/integrations/apple-products.png', height: '350px' },
    title: 'WEBAPP.PARTNERS.APPLE_TITLE',
    copy: 'WEBAPP.PARTNERS.APPLE_COPY',
    link: helpCenter.homekit,
  },
  {
    name: 'Schlage',
    logo: { src: 'marketing-pages/integrations/schlage-logo-transparent-bg.png', height: '84px' },
    picture: { src: 'marketing-pages/integrations/schlage-lock-transparent-bg-cropped.png', height: '350px' },
    title: 'WEBAPP.PARTNERS.SCHLAGE_TITLE',
    copy: 'WEBAPP.PARTNERS.SCHLAGE_COPY',
    link: addresses.schlageArticle,
  },
  {
    name: 'IFTTT',
    logo: { src: 'marketing-pages/landing/company-logos/works-with-ifttt.jpg', height: '84px' },
    picture: { src: 'marketing-pages/integrations/newest-ifttt.jpg', height: '350px' },
    title: 'WEBAPP.PARTNERS.IFTTT_TITLE',
    copy: 'WEBAPP.PARTNERS.IFTTT_COPY',
    link: helpCenter.ifttt,
  },
];

/**
 * Unlike the rows, a tile has no picture, and its logo gives a `narrowHeight` in place of
 * `height`. `target` is set for each tile: '_self' opens August in the same tab, '_blank' opens
 * SmartThings in a new one.
 */
export const partnerTiles = (helpCenter: ZenDeskDictionary) => [
  {
    name: 'August',
    logo: { src: 'marketing-pages/integrations/august-logo-grey.png', narrowHeight: '44px' },
    title: 'WEBAPP.PARTNERS.AUGUST_TITLE',
    copy: 'WEBAPP.PARTNERS.AUGUST_COPY',
    link: addresses.august,
    target: '_self',
  },
  {
    name: 'Samsung SmartThings',
    logo: { src: 'marketing-pages/landing/company-logos/smartthings-logo.png', narrowHeight: '54px' },
    title: 'WEBAPP.PARTNERS.SMARTTHINGS_TITLE',
    copy: 'WEBAPP.PARTNERS.SMARTTHINGS_COPY',
    link: helpCenter.samsung,
    target: '_blank',
  },
];

/**
 * `as const satisfies` checks the entries as `TextField`s yet keeps the literal names from which
 * the inquiry's type is made. Fields marked `isHalf` stand in neighboring pairs, email with phone
 * and title with company, so moving one alone splits its pair.
 */
export const partnersInquiryFields = [
  { name: 'fullName', label: 'FULL_NAME', isRequired: true, autocomplete: 'name' },
  { name: 'email', label: 'EMAIL', kind: 'email', isHalf: true, autocomplete: 'email' },
  { name: 'phone', label: 'PHONE', kind: 'tel', isHalf: true, autocomplete: 'tel' },
  { name: 'title', label: 'TITLE', isRequired: true, isHalf: true, autocomplete: 'organization-title' },
  { name: 'company', label: 'COMPANY', isRequired: true, isHalf: true, autocomplete: 'organization' },
  { name: 'website', label: 'WEBSITE', autocomplete: 'url' },
  { name: 'productName', label: 'PRODUCT_NAME' },
  { name: 'integrationProduct', label: 'PRODUCT_FOR_INTEGRATION', isRequired: true },
  { name: 'comment', label: 'FORMS.FIELDS.COMMENT', kind: 'multiline', isRequired: true },
] as const satisfies TextField[];

/**
 * Writes the lines in its own order, company before title, whatever the order in the form. A field
 * added to the list does not show up here by itself. Website and product name are optional and
 * lose their label when empty: '' gives '', while 'a.b' gives 'Website: a.b'. The values are typed
 * as strings, so these entries are strings in either case.
 */
export function partnersMailLink(inquiry: Record<(typeof partnersInquiryFields)[number]['name'], string>): string {
  return mailLink(addresses.partnershipsMail, 'Partnering With My Harlund', [
    `Name: ${inquiry.fullName}`,
    `Email: ${inquiry.email}`,
    `Phone: ${inquiry.phone}`,
    `Company: ${inquiry.company}`,
    `Title: ${inquiry.title}`,
    inquiry.website && `Website: ${inquiry.website}`,
    inquiry.productName && `Product Name: ${inquiry.productName}`,
    `Integration Product: ${inquiry.integrationProduct}`,
    `Comment: ${inquiry.comment}`,
  ]);
}
