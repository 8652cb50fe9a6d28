/*
 * Holds the fixed list of products that the web site advertises and hands it out whole, or split
 * into the featured product and the rest. The list is built once, when the module loads, with
 * links from the site's address table. Texts are translation keys, so whoever shows a product has
 * to translate them. Lists keep the order of the catalogue.
 */
import { Injectable } from '@angular/core';
import { productPage, webSiteAddresses } from '../web-site-addresses';

export interface MarketingProduct {
  /** Keys of texts. */
  name: string;
  description: string;
  /** A file of the products' picture folder. */
  imgSrc: string;
  /**
   * A complete web address, not a route of the app.
   */
  learnMoreLink: string;
  /**
   * Left out means not featured.
   */
  featured?: boolean;
}

/**
 * The order here is the order in which callers get the products. One entry is marked as featured;
 * a second mark would take that entry out of getAllExceptFeatured() while getFeatured() still
 * returned the first alone.
 */
const catalogue: readonly MarketingProduct[] = [
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QVD01_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QVD01_DESCRIPTION',
    imgSrc: 'VoiceDimmer@2x.png',
    learnMoreLink: productPage('QVD01'),
    featured: true,
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QBC01_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QBC01_DESCRIPTION',
    imgSrc: '4button@2x.png',
    learnMoreLink: productPage('QBC01'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.DIMMERS_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.DIMMERS_DESCRIPTION',
    imgSrc: 'dimmer-switch-updated.png',
    learnMoreLink: productPage('QDM02'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.VANTRA_SMART_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.VANTRA_SMART_DESCRIPTION',
    imgSrc: 'switch@2x.png',
    learnMoreLink: productPage('QSW02'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QFN01_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QFN01_DESCRIPTION',
    imgSrc: 'fanspeedcontroller.png',
    learnMoreLink: productPage('QFN01'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QRC01_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QRC01_DESCRIPTION',
    imgSrc: 'tamper-resistant-outlet.png',
    learnMoreLink: productPage('QRC01'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QPM01_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QPM01_DESCRIPTION',
    imgSrc: 'plug+outlet@2x.png',
    learnMoreLink: productPage('QPM02'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.QPD11_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.QPD11_DESCRIPTION',
    imgSrc: 'plug-in-dimmer.jpg',
    learnMoreLink: productPage('QPD02'),
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.LOAD_CENTER_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.LOAD_CENTER_DESCRIPTION',
    imgSrc: 'hlc-collage.png',
    learnMoreLink: webSiteAddresses.loadCenter,
  },
  {
    name: 'WEBAPP.MARKETING_PRODUCTS.ROAMWELL_WIRELESS_NAME',
    description: 'WEBAPP.MARKETING_PRODUCTS.ROAMWELL_WIRELESS_DESCRIPTION',
    imgSrc: 'roamwell-companions.png',
    learnMoreLink: webSiteAddresses.roamwellCompanions,
  },
];

/** The products that the web site shows. */
@Injectable({ providedIn: 'root' })
export class MarketingProductsService {
  getAll(): MarketingProduct[] {
    // A new array, so a caller may sort or cut it without changing the catalogue. The entries
    // themselves are shared, and a change to one would reach every later caller.
    return [...catalogue];
  }

  getAllExceptFeatured(): MarketingProduct[] {
    // Of the ten entries nine remain, all but QVD01.
    return this.getAll().filter(({ featured }) => !featured);
  }

  getFeatured(): MarketingProduct | undefined {
    // Stops at the first marked entry, and gives undefined if none is marked.
    return this.getAll().find(({ featured }) => featured);
  }
}
