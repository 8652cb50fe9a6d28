/*
 * Gathers the outside addresses that the web pages link to: the maker's site, its files,
 * mailboxes, app stores, partners and shops. Those of the maker are derived from the one domain in
 * the build settings, so a change there moves site, files and mailboxes together. The values are
 * worked out once, when the module loads.
 */
import { buildSettings } from '../../environments/build';
import { MobileAppStoreLink } from '../core/platform/app-store-router.service';
import { helpCenterPaths, ZenDeskBaseUrl } from '../ui/language/zen-desk-links';

/**
 * Has to stand before the constants below, which are put together from it at once.
 */
const { makerDomain } = buildSettings.projects;
const site = `https://${makerDomain}`;
const fileStore = `https://files.${makerDomain}`;

/**
 * The model goes into the path as it is, capitals included: "QVD01" gives a path of
 * "/products/QVD01".
 */
export const productPage = (model: string) => `${site}/products/${model}`;
/**
 * Lower-cases the name, unlike productPage: "ABC" gives "/abc".
 */
export const networkPage = (network: string) => `${site}/${network.toLowerCase()}`;

/** Where the web site points to. Paths and mailboxes are placeholders until the maker fills in its own. */
export const webSiteAddresses = {
  makerDomain,
  site,
  about: `${site}/about`,
  productFamily: `${site}/products/vantra-smart-wi-fi`,
  loadCenter: `${site}/products/load-center`,
  roamwellCompanions: `${site}/products/roamwell-companions`,
  ledTool: `${site}/support/led-compatibility`,
  schlageArticle: `${ZenDeskBaseUrl.ENGLISH}/${helpCenterPaths.schlage}`,
  californiaOptOut: `${site}/ccpa-opt-out`,
  nevadaOptOut: `${site}/nv-opt-out`,

  agreement: `${fileStore}/EULA/MyHarlundMasterSubscriptionAgreement.pdf`,
  voiceDimmerSource: `${fileStore}/Licenses/QVD01-1.0.0.tar.gz`,

  securityMail: `security@${makerDomain}`,
  partnershipsMail: `partnerships@${makerDomain}`,
  privacyMail: `privacy@${makerDomain}`,
  openSourceMail: `opensource@${makerDomain}`,

  appStore: MobileAppStoreLink.ITUNES,
  googlePlay: MobileAppStoreLink.GOOGLE_PLAY,

  alexaSkill: 'https://www.amazon.com/s?i=alexa-skills&k=My+Harlund',
  ifttt: 'https://ifttt.com/search/query/Harlund',
  august: 'https://august.com',

  makerStore: `${buildSettings.webStore.baseUrl}/collections/vantra-smart-wi-fi`,
  homeDepot: 'https://www.homedepot.com/s/Harlund',
  amazon: 'https://www.amazon.com/s?k=Harlund+Vantra+Smart+dimmer',
  aceHardware: 'https://www.acehardware.com/search?query=Harlund',
  doItBest: 'https://www.doitbest.com/search?q=Harlund',
  bestBuy: 'https://www.bestbuy.com/site/searchpage.jsp?st=Harlund',
};
