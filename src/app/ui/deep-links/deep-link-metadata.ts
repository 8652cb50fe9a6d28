import type { DeepLink } from '../../core/platform/plugins/deep-links';
import { optNiceTry } from '../../core/util/errors';

export interface DeepLinkMetadata {
  link: DeepLink;
  /** `host` with its port, if any */
  url: { host: string; href: string };
  query: Record<string, string | undefined>;
}

/** Links are input from strangers: one that is no address still becomes a record, with an empty host. */
export function parseDeepLink(link: DeepLink): DeepLinkMetadata {
  const href = link?.url ?? '';
  const url = optNiceTry(() => new URL(href), { host: '', href });
  return { link, url, query: parseQuery(url.href) };
}

/** From the first "?" on; a text without one is taken for a query itself. */
export function parseQuery(text: string): Record<string, string | undefined> {
  const query = text.slice(text.indexOf('?') + 1).split('#')[0];
  return Object.fromEntries(new URLSearchParams(query));
}
