import { Persons } from './persons.ts';
import { Change, Fields, Row, Store } from './store.ts';

const otherActions: Record<string, string> = { NotCommunicating: 'NOT_COMMUNICATING', ManualON: 'RESTORE' };

/** What the feed tells of a panel, or of one of its breakers. */
export function feedItem(panel: Row, breaker: Row | undefined, action: string, value: string): Fields {
  const subject = breaker
    ? { model: 'ResidentialBreaker', instanceName: breaker.name, position: breaker.position }
    : { model: 'ResidentialBreakerPanel', instanceName: panel.name };
  return { ...subject, action, value, residenceId: panel.residenceId, residentialBreakerPanelId: panel.id };
}

/** Writes what happens to panels and breakers into their home's feed, and mails a trip to those who asked for it. */
export function reportPanelEvents(store: Store, persons: Persons): void {
  const mailTrip = (panel: Row, breaker: Row) => {
    const triggers = store.where('NotificationTrigger', { residenceId: panel.residenceId, event: 'breakerTrip' });
    for (const personId of new Set(triggers.map((trigger) => trigger.personId))) {
      if (!store.where('NotificationSubscription', { personId, protocol: 'email' }).length) continue;
      persons.mail(store.get('Person', personId)?.email, `"${breaker.name}" in ${panel.name} has tripped`);
    }
  };

  store.onChange(({ model, record, before }: Change) => {
    if (model === 'ResidentialBreakerPanel' && record.status !== before.status && record.residenceId) {
      store.add('ResidentialFeedItem', feedItem(record, undefined, 'SAVED.status', record.status));
    }
    // The first report of a new breaker is no event.
    if (model !== 'ResidentialBreaker' || record.currentState === before.currentState || !before.currentState) return;
    const panel = store.get('ResidentialBreakerPanel', record.residentialBreakerPanelId);
    const action = /Trip|Fault/.test(record.currentState) ? 'TRIPPED' : otherActions[record.currentState];
    if (!panel || !action) return;
    store.add('ResidentialFeedItem', feedItem(panel, record, action, record.currentState));
    if (action === 'TRIPPED') mailTrip(panel, record);
  });
}
