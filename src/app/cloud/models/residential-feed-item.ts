import { recordClass } from './record-class';

/** An event of a residence. */
export interface ResidentialFeedItem {
  id: number;
  created: string;
  /** "ResidentialBreakerPanel" or "ResidentialBreaker" */
  model: string;
  /** "TRIPPED", "NOT_COMMUNICATING", "RESTORE" or "SAVED.status" */
  action: string;
  value?: string;
  position?: number;
  instanceName?: string;
  residentialBreakerPanelId?: string;
}

export const ResidentialFeedItem = recordClass<ResidentialFeedItem>('ResidentialFeedItem');
