import type { ResidentialFeedItem } from '../../cloud/models/residential-feed-item';
import { dateSortValue, startOfDay } from '../../core/util/dates';
import { breakerCurrentStateText, breakerPanelStatusText } from './load-center-definitions';

/** The events of one day. */
export interface LoadCenterFeedGrouping {
  /** local midnight */
  groupingDate: Date;
  items: ResidentialFeedItem[];
}

export interface FeedItemOfBreaker {
  model: string;
  position?: number | string | null;
}

/** Newest first, days and events alike. */
export function createFeedGroupingsByDay(items: readonly ResidentialFeedItem[]): LoadCenterFeedGrouping[] {
  const groupings: LoadCenterFeedGrouping[] = [];
  for (const item of [...items].sort((a, b) => dateSortValue(a.created) - dateSortValue(b.created)).reverse()) {
    const groupingDate = startOfDay(new Date(item.created));
    const last = groupings.at(-1);
    if (last?.groupingDate.getTime() === groupingDate.getTime()) last.items.push(item);
    else groupings.push({ groupingDate, items: [item] });
  }
  return groupings;
}

/** Trips, lost and restored contact, and a panel's going offline and online; of all panels when none is named. */
export function getResidentialFeedEventFilter(panelId?: string) {
  const faultsOf = (model: string) => ['TRIPPED', 'NOT_COMMUNICATING', 'RESTORE'].map((action) => ({ model, action }));
  const clauses = [
    ...faultsOf('ResidentialBreakerPanel'),
    ...['NOT_READY', 'READY'].map((value) => ({ model: 'ResidentialBreakerPanel', action: 'SAVED.status', value })),
    ...faultsOf('ResidentialBreaker'),
  ];
  const ofPanel = panelId ? { residentialBreakerPanelId: panelId } : {};
  return { limit: 100, order: 'created DESC', where: { or: clauses.map((clause) => ({ ...clause, ...ofPanel })) } };
}

export function getFeedItemActionText({ model, value = '' }: Pick<ResidentialFeedItem, 'model' | 'value'>): string {
  if (model === 'ResidentialBreaker') return breakerCurrentStateText(value);
  return model === 'ResidentialBreakerPanel' ? breakerPanelStatusText(value) : value;
}

/** Empty unless the event is a breaker's and tells a position; the key of a text when it has none yet. */
export function getFeedItemPosition({ model, position }: FeedItemOfBreaker): string {
  if (model !== 'ResidentialBreaker' || !Number.isFinite(Number(position))) return '';
  return Number(position) ? `${position}` : 'UNSET';
}
