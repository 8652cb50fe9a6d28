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
  REVERSE = 180,
  SOUTH_FACING = NORMAL,
  NORTH_FACING = REVERSE,
  WEST_FACING = 90,
  EAST_FACING = 270,
}

export const sanitizePanelSize = createEnumSanitizer(PanelSize, PanelSize.X20);
export const sanitizePanelOrientation = createEnumSanitizer(PanelOrientation, PanelOrientation.NORMAL);

export const getPanelSizeOptions = () => Object.values(PanelSize).filter((size) => typeof size === 'number');
export const getPanelOrientationOptions = () => [PanelOrientation.NORMAL, PanelOrientation.REVERSE];

export function getFlippedPanelOrientation(orientation: PanelOrientation | undefined): PanelOrientation {
  return orientation === PanelOrientation.NORMAL ? PanelOrientation.REVERSE : PanelOrientation.NORMAL;
}

/** Odd positions form the first column, even ones the second. */
export const PANEL_COLUMNS = 2;
export const MAX_PANEL_POSITION: number = PanelSize.X66;
/** Stands for all that is no position of any panel. */
export const PANEL_POSITION_OVERFLOW_KEY = -1;

export function isValidPanelPosition(panelSize: number, position: number): boolean {
  return Number.isInteger(position) && position >= 1 && position <= panelSize;
}

export function getPanelPositionRange(panelSize: number): number[] {
  return Array.from({ length: panelSize }, (_, index) => index + 1);
}

/** In the same column; a negative number of rows leads up. */
export function getNeighbourPanelPosition(position: number, rows: number): number {
  return position + rows * PANEL_COLUMNS;
}

export function getSecondPolePosition(position: number): number {
  return getNeighbourPanelPosition(position, 1);
}

/** The one above, then the one below, as far as the panel has them. */
export function getAdjacentPanelPositions(panelSize: number, position: number): number[] {
  return [-1, 1]
    .map((rows) => getNeighbourPanelPosition(position, rows))
    .filter((neighbour) => isValidPanelPosition(panelSize, neighbour));
}

/** A breaker's own position, then one a row further down for each further pole. */
export function getCoveredPanelPositions(position: number, poles?: number): number[] {
  return Array.from({ length: poles || 1 }, (_, pole) => getNeighbourPanelPosition(position, pole));
}

/** A breaker without a position in the panel covers nothing. */
export function getCoveredPanelPositionsWithinPanel(
  position: number,
  poles: number | undefined,
  panelSize: number,
): number[] {
  const isInPanel = (covered: number) => isValidPanelPosition(panelSize, covered);
  return isInPanel(position) ? getCoveredPanelPositions(position, poles).filter(isInPanel) : [];
}

/** Such a hub can't talk to breakers before it has had an update. */
export function isPanelInBootloaderMode(panel?: { versionBSMRadio?: string }): boolean {
  return !!panel && (!panel.versionBSMRadio || panel.versionBSMRadio.endsWith('000'));
}
