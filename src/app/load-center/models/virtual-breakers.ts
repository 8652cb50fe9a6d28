import { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { Translate } from '../../core/util/language';
import { randomString } from '../../core/util/text';
import { Breaker, BreakerModelType, isHsbmaPhysicalAsset, setHsbmaVirtualRoot } from './breaker';
import { BreakerBranchType, BreakerHardwareType } from './breaker-types';
import { getSecondPolePosition } from './panel';

/** Marks a breaker that exists in the app only. */
const TEMPLATE_SERIES = 'RESIDENTIAL_BREAKER_VIRTUAL_TEMPLATE';
const MAX_ID_LENGTH = 32;

export function createVirtualBreakerId(panelId?: string, length = 5): string {
  return `${panelId || 'UNKNOWN-PANEL-ID'}-PB-${randomString(length).toUpperCase()}`.slice(-MAX_ID_LENGTH);
}

/** A breaker without electronics, as the form for a new one starts. */
export function createVirtualBreakerTemplate(translate: Translate, panelId?: string, position = 0): ResidentialBreaker {
  const place = Math.trunc(position) || 0;
  return new ResidentialBreaker({
    id: createVirtualBreakerId(panelId),
    name: translate('BREAKER_NUMBER', { position: place }),
    residentialBreakerPanelId: panelId,
    position: place,
    model: BreakerModelType.VIRTUAL_1_POLE,
    branchType: BreakerBranchType.NONE,
    hwVersion: BreakerHardwareType.BASIC_1_POLE,
    series: TEMPLATE_SERIES,
    poles: 1,
  });
}

export const isVirtualBreakerTemplate = (breaker?: { series?: string }) => breaker?.series === TEMPLATE_SERIES;

export function stripVirtualBreakerTemplateSeries(breaker: { series?: string }): void {
  if (isVirtualBreakerTemplate(breaker)) delete breaker.series;
}

/**
 * The two-pole breaker that joins two metering halves, or null when one of them is no half. It moves the higher half
 * under the lower one and links both, so give it copies. A second try passes the id of the first.
 */
export function createVirtualCompositeBreaker(
  panelId: string,
  first: Breaker,
  second: Breaker,
  id = createVirtualBreakerId(panelId),
): ResidentialBreaker | null {
  if (!isHsbmaPhysicalAsset(first) || !isHsbmaPhysicalAsset(second)) return null;
  const [lower, higher] = second.position < first.position ? [second, first] : [first, second];
  higher.position = getSecondPolePosition(lower.position);
  setHsbmaVirtualRoot(lower, id);
  setHsbmaVirtualRoot(higher, id);
  return new ResidentialBreaker({
    id,
    name: [lower.name, higher.name].filter(Boolean).join(' - '),
    residentialBreakerPanelId: panelId,
    position: lower.position,
    hsbmaId: lower.id,
    hsbmaId2: higher.id,
    model: BreakerModelType.VIRTUAL_2_POLE,
    operationalState: 'Normal',
    online: new Date().toISOString(),
    poles: 2,
  });
}
