import { buildSettings } from '../../../environments/build';

/** What is engraved on one button's cap. */
export interface IotButtonEngravingText {
  /** The button's. */
  id: number;
  /** The button's place on its controller. */
  number: number;
  lineOneText: string;
  lineTwoText: string;
}

/** Characters that fit on a line of a cap. */
export const engravingLineLength = 8;

/** The web store's page that puts an order for these caps, in the colours of this kit, into the cart. */
export function buildEngravingOrderAddress(
  entries: readonly IotButtonEngravingText[],
  colorChangeKitId: string,
): string {
  const lines = entries.flatMap(({ number, lineOneText, lineTwoText }) => [
    [`properties[Button ${number} Engraving Line 1]`, lineOneText],
    [`properties[Button ${number} Engraving Line 2]`, lineTwoText],
  ]);
  const query = [...lines, ['id', colorChangeKitId], ['quanity', '1']]; // the store reads this spelling
  const toPair = (pair: string[]) => pair.map(encodeURIComponent).join('=');
  return `${buildSettings.webStore.baseUrl}/cart/add?${query.map(toPair).join('&')}`;
}
