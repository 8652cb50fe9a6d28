import { breakersBehind, energyPeriods, energyPoints } from '../energy.ts';
import { removeWithChildren } from '../engine.ts';
import { Reply } from '../http.ts';
import { Operation, Operations } from './operation.ts';

export const loadCenterOperations: Operations = {
  withSession: {
    'Residence.generateBreakerPanelPdfWithParams': (_, { query }) =>
      new Reply(200, { 'content-type': 'application/pdf' }, pdf(query['panelName'] ?? '')),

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

/** The smallest document that a reader opens: one page with the panel's name. */
function pdf(title: string): Buffer {
  const text = `BT /F1 24 Tf 72 720 Td (${title.replace(/[^ -~]/g, '?').replace(/[\\()]/g, '\\$&')}) Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 612 792]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${text.length}>>stream\n${text}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ];
  return Buffer.from(
    `%PDF-1.4\n${objects.map((each, index) => `${index + 1} 0 obj${each}endobj\n`).join('')}trailer<</Root 1 0 R>>`,
  );
}
