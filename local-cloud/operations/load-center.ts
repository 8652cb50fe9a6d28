/*
 * Makes the panel directory PDF, removes panels and breakers with their children, and answers
 * energy queries.
 */
import { breakersBehind, energyPeriods, energyPoints } from '../energy.ts';
import { removeWithChildren } from '../engine.ts';
import { Reply } from '../http.ts';
import { panelDirectoryPdf } from '../panel-directory.ts';
import { Operation, Operations } from './operation.ts';

/**
 * The energy operations are generated, one for each pair of a model in breakersBehind and a period
 * in energyPeriods, so an addition to either list adds operations here. Their names have to equal
 * those in the model table for a call to reach them.
 */
export const loadCenterOperations: Operations = {
  withSession: {
    'Residence.generateBreakerPanelPdfWithParams': (_, { query }) =>
      new Reply(200, { 'content-type': 'application/pdf' }, panelDirectoryPdf(query)),

    'ResidentialBreakerPanel.removePanel': ({ store }, _, panel) => (
      removeWithChildren(store, 'ResidentialBreakerPanel', panel.id),
      {}
    ),

    'ResidentialBreaker.removeBreaker': ({ store }, _, breaker) => (
      removeWithChildren(store, 'ResidentialBreaker', breaker.id),
      {}
    ),

    ...Object.fromEntries(
      Object.entries(breakersBehind).flatMap(([model, breakersOf]) =>
        energyPeriods.map((period): [string, Operation] => [
          `${model}.energyConsumptionFor${period}`,
          ({ store }, { query }, target) =>
            energyPoints(breakersOf(store, target), period, query, target['timezone']?.id),
        ]),
      ),
    ),
  },
};
