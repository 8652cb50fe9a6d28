import { buildSettings } from '../../../environments/build';

/** The colours in which a four-button controller's engraved caps are sold, in the order of the shop page. */
export enum ColorChangeKitType {
  white = 'white',
  light_almond = 'light-almond',
  ivory = 'ivory',
  black = 'black',
  brown = 'brown',
  gray = 'gray',
}

const kitIds = buildSettings.webStore.colorChangeKitIds;

/** The web store's id of a kit; an unknown type gives the white one's. */
export function getColorChangeKitIdFromType(type: unknown): string {
  return kitIds[type as ColorChangeKitType] ?? kitIds.white;
}

export function getColorChangeKitTypeFromId(id: unknown): ColorChangeKitType {
  return Object.values(ColorChangeKitType).find((type) => kitIds[type] === id) ?? ColorChangeKitType.white;
}

/** Dollars, for any kit. */
export const colorChangeKitCost = 19.99;

/** What the shop page offers. */
export const colorChangeKitOptions = [
  { type: ColorChangeKitType.white, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.WHITE_WITH_BLACK_TEXT' },
  { type: ColorChangeKitType.light_almond, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.LIGHT_ALMOND_WITH_BLACK_TEXT' },
  { type: ColorChangeKitType.ivory, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.IVORY_WITH_BLACK_TEXT' },
  { type: ColorChangeKitType.black, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.BLACK_WITH_WHITE_TEXT' },
  { type: ColorChangeKitType.brown, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.BROWN_WITH_WHITE_TEXT' },
  { type: ColorChangeKitType.gray, displayName: '4BC_WIZARD.COLOR_CHANGE_KIT.GRAY_WITH_BLACK_TEXT' },
].map(({ type, displayName }) => ({ id: kitIds[type], displayName }));
