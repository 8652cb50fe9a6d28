import type { Translate } from '../../core/util/language';
import { Breaker, BreakerModelType } from './breaker';
import { getNeighbourPanelPosition, getPanelPositionRange, PanelOrientation, PanelSize } from './panel';

export enum LoadCenterPdfTemplateType {
  STANDARD = 'STANDARD',
  AVERY = 'AVERY',
}

/** One line of a directory. Without a model it stands for a free position. */
export type DirectoryBreaker = Pick<Breaker, 'id' | 'name' | 'position' | 'poles' | 'model'>;

/** A copy of one of the account's panels, or without an id one that was typed in. */
export interface DirectoryPanel {
  id?: string;
  name: string;
  panelSize: number;
  orientation?: number;
}

/** All that goes onto the sheet. None of it is saved. */
export interface LoadCenterPdfGeneratorOptions {
  panel: DirectoryPanel;
  /** one for each position, in their order */
  breakers: DirectoryBreaker[];
  templateType: LoadCenterPdfTemplateType;
  companyName: string;
  companyEmail: string;
  companyPhone: string;
}

export function generateDefaultOptions(name = '', panelSize = PanelSize.X8): LoadCenterPdfGeneratorOptions {
  return {
    panel: { name, panelSize, orientation: PanelOrientation.NORMAL },
    breakers: [],
    templateType: LoadCenterPdfTemplateType.STANDARD,
    companyName: '',
    companyEmail: '',
    companyPhone: '',
  };
}

/** Of two breakers on one position the later counts. All become plain ones: a copy must not show a state. */
export function generateBreakersForPanelSize(
  panelSize: number,
  breakers: readonly Breaker[],
  translate: Translate,
): DirectoryBreaker[] {
  const byPosition = new Map(breakers.map((breaker) => [breaker.position, breaker]));
  return getPanelPositionRange(panelSize).map((position) => {
    const breaker = byPosition.get(position);
    return breaker
      ? { id: breaker.id, name: breaker.name, position, poles: breaker.poles, model: BreakerModelType.VIRTUAL_1_POLE }
      : { id: `${position - 1}`, name: translate('BREAKER_NUMBER', { position }), position, poles: 1 };
  });
}

/** Whether the two-pole breaker above reaches over this line. */
export function isSecondPole(breakers: readonly DirectoryBreaker[], { position }: DirectoryBreaker): boolean {
  return breakers.some((above) => above.poles === 2 && above.position === getNeighbourPanelPosition(position, -1));
}

/** What the cloud is asked to print. It wants a blank in place of an empty text. */
export function getDirectoryQuery(options: LoadCenterPdfGeneratorOptions) {
  const { panel, breakers } = options;
  return {
    panelName: panel.name || ' ',
    breakerNames: JSON.stringify(
      breakers.map((breaker) => (isSecondPole(breakers, breaker) ? 'dipole' : breaker.name)),
    ),
    reverse: panel.orientation === PanelOrientation.REVERSE,
    companyName: options.companyName || ' ',
    phoneNumber: options.companyPhone || ' ',
    email: options.companyEmail || ' ',
    type: options.templateType.toLowerCase(),
  };
}

/** A plain name, whatever the panel is called. */
export function getDirectoryFileName(panelName: string): string {
  return `${panelName.replace(/[^\p{L}\p{N} _-]/gu, '_').trim() || 'panel'}.pdf`;
}
