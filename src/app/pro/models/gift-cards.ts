import { optNiceTry } from '../../core/util/errors';

/** A gift card on offer and how many of it are chosen. */
export interface GiftCardOption {
  /** Whole dollars. */
  value: number;
  quantity: number;
}

const values = [25, 50, 75, 100];
const maxQuantity = 9;
const pointsPerDollar = 10;

export const emptyChoice = (): GiftCardOption[] => values.map((value) => ({ value, quantity: 0 }));

export function costInPoints(choice: readonly GiftCardOption[]): number {
  return choice.reduce((sum, { value, quantity }) => sum + value * quantity * pointsPerDollar, 0);
}

/** Whether the points pay for the choice and one more card of this value. Unknown points pay for nothing. */
export function fitsAnother(choice: readonly GiftCardOption[], value: number, points: number | undefined): boolean {
  return points !== undefined && costInPoints(choice) + value * pointsPerDollar <= points;
}

export function changeQuantity(choice: readonly GiftCardOption[], value: number, by: number): GiftCardOption[] {
  return choice.map((option) =>
    option.value === value ? { value, quantity: Math.min(maxQuantity, Math.max(0, option.quantity + by)) } : option,
  );
}

/** The choice as it travels in the review page's address. */
export function toGiftCardParams(choice: readonly GiftCardOption[]): string {
  return JSON.stringify(choice.filter(({ quantity }) => quantity).map(({ value, quantity }) => ({ value, quantity })));
}

/** Nothing, unless the text names cards that could have been chosen. */
export function parseGiftCardParams(text: string): GiftCardOption[] | undefined {
  const cards = optNiceTry<unknown>(() => JSON.parse(text));
  if (!Array.isArray(cards) || !cards.length || !cards.every(isChosenCard)) return undefined;
  return new Set(cards.map(({ value }) => value)).size === cards.length ? cards : undefined;
}

function isChosenCard(card: unknown): card is GiftCardOption {
  const { value = 0, quantity = 0 } = (card ?? {}) as Partial<GiftCardOption>;
  return values.includes(value) && Number.isInteger(quantity) && quantity >= 1 && quantity <= maxQuantity;
}
