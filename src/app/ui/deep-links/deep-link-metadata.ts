import type { DeepLink } from '../../core/platform/plugins/deep-links';
import { optNiceTry } from '../../core/util/errors';

export interface DeepLinkMetadata {
  link: DeepLink;
  /** `host` with its port, if any */
  url: Pick<URL, 'host' | 'href' | 'origin' | 'pathname'>;
  query: Record<string, string | undefined>;
}

/**
 * The addresses on a cloud's host that the phone gives to the app instead of the browser; its manifest names them too.
 * Whatever the cloud itself has to hear, as the answer of a lock service, is none of them.
 */
export const appLinkPaths = [
  '/after_password_reset',
  '/appflip',
  '/registration-successful',
  '/reset',
  '/webapp-native-deeplink',
];

/** Links are input from strangers: one that is no address still becomes a record, with an empty host. */
export function parseDeepLink(link: DeepLink): DeepLinkMetadata {
  const href = link?.url ?? '';
  const url = optNiceTry(() => new URL(href), { host: '', href, origin: '', pathname: '' });
  return { link, url, query: parseQuery(url.href) };
}

/** From the first "?" on; a text without one is taken for a query itself. */
export function parseQuery(text: string): Record<string, string | undefined> {
  const query = text.slice(text.indexOf('?') + 1).split('#')[0];
  return Object.fromEntries(new URLSearchParams(query));
}
