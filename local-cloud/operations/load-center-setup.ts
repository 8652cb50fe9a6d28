/*
 * Registers a breaker panel in a residence, discovers its breakers and moves them to a replacement
 * panel. Discovery is a pair of calls that share the panel's `discoverBreakers` flag: start sets
 * it, and stop asks the hub for its breakers only if it is set. The operations by serial get no
 * checked record, so they look up the panels and test the caller's rights themselves.
 */
import { removeWithChildren } from '../engine.ts';
import type { Hub } from '../hardware/hub.ts';
import { Call } from '../http.ts';
import { notFound, Refusal } from '../refusal.ts';
import { sees, visibleRecord } from '../rights.ts';
import { Row, Store } from '../store.ts';
import { claim } from './enrollment.ts';
import { Operations } from './operation.ts';

export const loadCenterSetupOperations: Operations = {
  withSession: {
    'Residence.registerResidentialBreakerPanel': ({ store }, { query }, residence) => {
      const panel = claim(store, 'ResidentialBreakerPanel', query['residentialBreakerPanelId'], residence);
      if (!panel) throw new Refusal(422, 'This panel is already registered.');
      return panel;
    },

    'ResidentialBreakerPanel.discoverBreakersStart': ({ store }, { body }, panel) => {
      assertOnline(panel);
      store.update('ResidentialBreakerPanel', panel.id, {
        discoverBreakers: true,
        discoverBreakersTimeout: body?.timeout ?? 0,
      });
      return {};
    },

    'ResidentialBreakerPanel.discoverBreakersStop': ({ store, hardware }, _, panel) => {
      assertOnline(panel);
      // A stop without a start leaves the hub alone. The cast relies on a panel's device being a
      // Hub.
      if (panel.discoverBreakers) (hardware.device(panel.id) as Hub).discoverIntoCloud();
      store.update('ResidentialBreakerPanel', panel.id, { discoverBreakers: false });
      return {};
    },
  },

  bySerial: {
    // Of somebody else's panel it tells the status and no more, so that the claim can give its refusal.
    'ResidentialBreakerPanel.discover': ({ store }, { personId, path }) => {
      const panel = store.get('ResidentialBreakerPanel', path[1]);
      // A panel without a residence is open to the caller, a claimed one only if they can see it.
      // An unknown serial reads as not connected and NOT_READY.
      const isOpen = panel && (!panel.residenceId || sees(store, personId, 'ResidentialBreakerPanel', panel));
      return {
        connected: !!panel?.online,
        residentialBreakerPanel: isOpen ? panel : { status: panel?.status ?? 'NOT_READY' },
      };
    },

    'ResidentialBreakerPanel.replaceQHB': ({ store }, call) => {
      const model = 'ResidentialBreakerPanel';
      const next = unclaimed(store, call, model, store.get(model, call.path[1]));
      const old = visibleRecord(store, call.personId, model, call.query['oldId']);
      // Going on with the same panel would delete it below, together with its breakers.
      if (old.id === next.id) return next;
      // The breakers have to move before the old panel is removed, or they would be removed as its
      // children.
      for (const breaker of store.where('ResidentialBreaker', { residentialBreakerPanelId: old.id })) {
        store.update('ResidentialBreaker', breaker.id, { residentialBreakerPanelId: next.id });
      }
      removeWithChildren(store, model, old.id);
      const { name, residenceId, panelSize, orientation } = old;
      // Counted after the move, so breakers that the new panel already had are included: 12 moved
      // to a panel with 2 gives 14.
      const breakerCount = store.where('ResidentialBreaker', { residentialBreakerPanelId: next.id }).length;
      return store.update(model, next.id, { name, residenceId, panelSize, orientation, breakerCount });
    },
  },
};

function assertOnline(panel: Row): void {
  if (!panel.online) throw new Refusal(503, 'The panel is offline.');
}

function unclaimed(store: Store, { personId, path }: Call, model: string, found?: Row): Row {
  // Somebody else's panel gets the same answer as an unknown one.
  if (!found || (found.residenceId && !sees(store, personId, model, found))) throw notFound(model, path[1]);
  return found;
}
