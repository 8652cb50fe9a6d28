/*
 * Tests the layout through small text pictures and one-line summaries of slots, both built from
 * the placed cells that a shared helper returns for a panel of eight.
 */
import { PanelOrientation, PanelSize } from './panel';
import { layOutPanel } from './panel-layout';

/**
 * Names are left empty, so a slot's displayName falls back to the id: b0 is the first place given,
 * b1 the second.
 */
const layOut = (orientation: PanelOrientation, ...places: [position: number, poles?: number][]) =>
  layOutPanel(
    PanelSize.X8,
    orientation,
    places.map(([position, poles], index) => ({ id: `b${index}`, name: '', position, poles })),
  );

describe('the layout of a panel', () => {
  // Upside down, 3 and 5 count from the end as 8 - 3 = 5 and 8 - 5 = 3; the smaller, 3, gives row
  // 2, column 2, two rows high.
  it.each([
    ['upright', PanelOrientation.NORMAL, '1 2 / 3 4 / 3 6 / 7 8'],
    ['upside down', PanelOrientation.REVERSE, '8 7 / 6 3 / 4 3 / 2 1'],
    ['facing east', PanelOrientation.EAST_FACING, '1 2 / 3 4 / . 6 / 7 8'],
    ['facing west', PanelOrientation.WEST_FACING, '8 7 / 6 . / 4 3 / 2 1'],
  ])('%s, with two poles at 3 and two at 8', (_, orientation, picture) => {
    // A dot that remains marks a covered position that no cell fills.
    const rows = Array.from({ length: 4 }, () => ['.', '.']);
    for (const { slot, row, column, rowSpan } of layOut(orientation, [3, 2], [8, 2])) {
      for (let span = 0; span < rowSpan; span++) rows[row - 1 + span][column - 1] = `${slot.position}`;
    }
    expect(rows.map((row) => row.join(' ')).join(' / ')).toBe(picture);
  });

  // prettier-ignore
  it.each<[string, [number, number?][], string[]]>([
    ['the first of two on one position', [[7], [7]], ['b0 at 7, overlaps']],
    ['the upper one, when its second pole covers another', [[5], [3, 2]], ['b1 at 3 and 5, overlaps']],
    ['a second pole past the end', [[7, 2]], ['b0 at 7 and 9']],
    ['none that has no place in the panel', [[0], [-1, 2], [9]], []],
  ])('shows %s', (_, places, cells) => {
    const shown = layOut(PanelOrientation.NORMAL, ...places)
      .filter(({ slot }) => slot.primaryBreaker)
      .map(({ slot }) =>
        `${slot.displayName} at ${[slot.position, ...slot.coveredPositions].join(' and ')}${slot.hasOverlap ? ', overlaps' : ''}`);
    expect(shown).toEqual(cells);
  });
});
