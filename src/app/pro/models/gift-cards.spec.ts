/*
 * Checks the rules for choosing gift cards: what the points still pay for, the limits of a
 * quantity, and the address text in both directions.
 */
import { describe, expect, it } from 'vitest';
import { changeQuantity, emptyChoice, fitsAnother, parseGiftCardParams, toGiftCardParams } from './gift-cards';

/**
 * Each argument adds one card, so `choose(100, 25, 25)` holds one card of 100 and two of 25.
 */
const choose = (...values: number[]) =>
  values.reduce((choice, value) => changeQuantity(choice, value, 1), emptyChoice());

describe('gift cards', () => {
  // A dollar costs 10 points. In the last row the 75 card takes 750 of 1000 points, and the 250
  // left pay for exactly one 25 card.
  it.each([
    [undefined, [], []],
    [249, [], []],
    [250, [], [25]],
    [250, [25], []],
    [1000, [75], [25]],
  ])('%s points less %j leave room for %j', (points, chosen: number[], fitting) => {
    expect([25, 50, 75, 100].filter((value) => fitsAnother(choose(...chosen), value, points))).toEqual(fitting);
  });

  it('keeps a quantity between none and nine', () => {
    expect(choose(...Array<number>(10).fill(25))[0].quantity).toBe(9);
    expect(changeQuantity(emptyChoice(), 25, -1)[0].quantity).toBe(0);
  });

  it('travels in an address, smallest value first', () => {
    const text = toGiftCardParams(choose(100, 25, 25));
    expect(text).toBe('[{"value":25,"quantity":2},{"value":100,"quantity":1}]');
    expect(parseGiftCardParams(text)).toEqual(JSON.parse(text));
  });

  // Covers broken JSON, an empty list, a wrong shape, a value not on offer, a repeated value and
  // quantities that aren't whole numbers from 1 to 9.
  it.each([
    'cards',
    '[]',
    '[null]',
    '{"value":25,"quantity":1}',
    '[{"value":30,"quantity":1}]',
    '[{"value":25,"quantity":1},{"value":25,"quantity":1}]',
    ...[0, -1, 1.5, 10, '"1"'].map((quantity) => `[{"value":25,"quantity":${quantity}}]`),
  ])('%s is no choice', (text) => expect(parseGiftCardParams(text)).toBeUndefined());
});
