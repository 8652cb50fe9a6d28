import { createEnumSanitizer } from '../../core/util/values';

/** How many positions a panel has. */
export enum PanelSize {
  X8 = 8,
  X12 = 12,
  X20 = 20,
  X30 = 30,
  X40 = 40,
  X42 = 42,
  X66 = 66,
}

/** How a panel hangs, in degrees. */
export enum PanelOrientation {
  NORMAL = 0,
  WEST_FACING = 90,
  REVERSE = 180,
  EAST_FACING = 270,
}

export const sanitizePanelSize = createEnumSanitizer(PanelSize, PanelSize.X20);
export const sanitizePanelOrientation = createEnumSanitizer(PanelOrientation, PanelOrientation.NORMAL);

/** Odd positions form the first column, even ones the second. */
export const PANEL_COLUMNS = 2;

export function isValidPanelPosition(panelSize: number, position: number): boolean {
  return position >= 1 && position <= panelSize;
}

/** A breaker's own position, then one a row further down for each further pole. */
export function getCoveredPanelPositions(position: number, poles?: number): number[] {
  return Array.from({ length: poles || 1 }, (_, pole) => position + pole * PANEL_COLUMNS);
}

/** Such a hub can't talk to breakers before it has had an update. */
export function isPanelInBootloaderMode(panel?: { versionBSMRadio?: string }): boolean {
  return !!panel && (!panel.versionBSMRadio || panel.versionBSMRadio.endsWith('000'));
}
