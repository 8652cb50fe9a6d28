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
