/*
 * Supplies the landing page's fixed content as plain data: slides, features and two lists of
 * logos. Titles and copy are mostly translation keys, while the brand names in the logo lists are
 * literal text. Links come from two sources: the site's own address table, and a help center
 * dictionary that the caller passes in, which is why the partner list is a function and the rest
 * are constants. The fifth slide leaves out `link`, so TypeScript infers it as optional and a
 * reader of the slides has to cope with `undefined`.
 */
import { ZenDeskDictionary } from '../../../ui/language/zen-desk-links';
import { webSiteAddresses as addresses } from '../../web-site-addresses';

export interface LogoLink {
  name: string;
  /**
   * A bare file name, unlike the full asset paths of the slides and features, so the folder has to
   * be put in front before it is drawn.
   */
  imageName: string;
  link: string;
  /** Where it is the only one in view. */
  narrowHeight?: string;
}

/** A slide without a link is about the installers' site, which is the cloud's and no page of this app. */
export const mastheadSlides = [
  {
    title: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_ONE_TITLE',
    copy: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_ONE_COPY',
    link: '/wa/products',
    backgroundImage: 'marketing-pages/landing/carousel-1.jpg',
  },
  {
    title: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_TWO_TITLE',
    copy: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_TWO_COPY',
    link: '/wa/marketing-support',
    backgroundImage: 'marketing-pages/landing/carousel-2.jpg',
  },
  {
    title: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_THREE_TITLE',
    copy: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_THREE_COPY',
    link: '/wa/partners',
    backgroundImage: 'marketing-pages/landing/carousel-3.jpg',
  },
  {
    title: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_FOUR_TITLE',
    copy: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_FOUR_COPY',
    link: '/login',
    backgroundImage: 'marketing-pages/landing/carousel-4.jpg',
  },
  {
    title: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_FIVE_TITLE',
    copy: 'WEBAPP.MASTHEAD_SLIDER.SLIDE_FIVE_COPY',
    backgroundImage: 'marketing-pages/landing/carousel-5.jpg',
  },
];

/**
 * Order matters here: the page starts on the entry at index 0, so the list must keep at least one
 * entry and its first one is what a visitor sees at the start.
 */
export const appFeatures = [
  { title: 'SCHEDULES', copy: 'WEBAPP.LANDING.SCHEDULES_COPY', screenshot: 'marketing-pages/landing/schedules.png' },
  { title: 'ACTIVITIES', copy: 'WEBAPP.LANDING.ACTIVITIES_COPY', screenshot: 'marketing-pages/landing/activities.png' },
  {
    title: 'ADVANCED_SETTINGS',
    copy: 'WEBAPP.LANDING.ADVANCED_SETTINGS_COPY',
    screenshot: 'marketing-pages/landing/advanced-settings.png',
  },
];

/**
 * Builds a new array at each call, with the help center links as they stand in the dictionary
 * passed in. Google, Samsung and HomeKit take their link from there; Alexa, IFTTT and August take
 * theirs from the address table.
 */
export function partnerLogos(helpCenter: ZenDeskDictionary): LogoLink[] {
  return [
    { name: 'Amazon Alexa', imageName: 'works-with-alexa.png', link: addresses.alexaSkill },
    { name: 'Google Assistant', imageName: 'hey-google-badge.png', link: helpCenter.google, narrowHeight: '40px' },
    { name: 'Samsung SmartThings', imageName: 'smartthings-logo.png', link: helpCenter.samsung },
    { name: 'Apple HomeKit', imageName: 'homekit-badge.svg', link: helpCenter.homekit },
    { name: 'IFTTT', imageName: 'works-with-ifttt.jpg', link: addresses.ifttt },
    { name: 'August', imageName: 'august-logo.png', link: addresses.august },
  ];
}

/**
 * Needs no dictionary, since these links are all in the address table, so one shared array serves
 * for the life of the app.
 */
export const retailerLogos: LogoLink[] = [
  { name: 'Harlund', imageName: 'harlund-logo.svg', link: addresses.makerStore },
  { name: 'The Home Depot', imageName: 'home-depot.png', link: addresses.homeDepot },
  { name: 'Amazon', imageName: 'amazon-logo.png', link: addresses.amazon },
  { name: 'Ace Hardware', imageName: 'ace-hardware.png', link: addresses.aceHardware },
  { name: 'Do it Best', imageName: 'do-it-best.png', link: addresses.doItBest },
  { name: 'Best Buy', imageName: 'best-buy-logo.png', link: addresses.bestBuy },
];
