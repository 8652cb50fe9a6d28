import { buildSettings } from '../../../environments/build';
import { optNiceTry } from './errors';

export enum HarlundDomainType {
  DEV = 'DEV',
  QA = 'QA',
  PROD = 'PROD',
}

/** The base URL of each cloud. */
export const HarlundDomain: Readonly<Record<HarlundDomainType, string>> = buildSettings.cloudBaseUrls;

const types = Object.values(HarlundDomainType);

function parseUrl(hostOrUrl: unknown): URL | undefined {
  const text = String(hostOrUrl ?? '').trim();
  const url = text.includes('://') ? text : `https://${text}`;
  return text ? optNiceTry(() => new URL(url)) : undefined;
}

export const HarlundDomainUtility = {
  /** A usable base URL: a known cloud's own, else the address without path, else production. */
  sanitizeBaseUrl(url: unknown): string {
    const known = HarlundDomainUtility.toDomain(url, null);
    if (known) return known;
    const isWebAddress = /^\s*https?:\/\//i.test(String(url ?? ''));
    return (isWebAddress && parseUrl(url)?.origin) || HarlundDomain.PROD;
  },

  /**
   * The cloud of that host or URL. Whole host names count, never parts of them: links from outside choose the cloud
   * that gets the sign-in.
   */
  toDomain<F = string>(hostOrUrl: unknown, fallback: F | string = HarlundDomain.PROD): string | F {
    const host = parseUrl(hostOrUrl)?.host;
    const type = types.find((type) => new URL(HarlundDomain[type]).host === host);
    return type ? HarlundDomain[type] : fallback;
  },

  getTypeFromDomain(domain: unknown): HarlundDomainType {
    return types.find((type) => HarlundDomain[type] === domain) ?? HarlundDomainType.PROD;
  },

  getDomainFromType(type: unknown): string {
    return HarlundDomain[type as HarlundDomainType] ?? HarlundDomain.PROD;
  },

  /** All clouds to choose from, or production alone. */
  getOptionList(withTestClouds = false): { type: HarlundDomainType; domain: string }[] {
    const offered = withTestClouds ? types : [HarlundDomainType.PROD];
    return offered.map((type) => ({ type, domain: HarlundDomain[type] }));
  },
};
