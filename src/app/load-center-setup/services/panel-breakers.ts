import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { AsyncQueue, mapAsync, regardless } from '../../core/util/async';
import { assert } from '../../core/util/errors';
import { StringPivotMap } from '../../core/util/pivot-map';
import { lookUp } from '../../core/util/timed-request';
import { getBlinkingIds, isHsbmaVirtualComposite } from '../../load-center/models/breaker';
import { getDisplacedBreakers, withHsbmaHalves } from '../../load-center/models/breaker-positions';
import { getSecondPolePosition, isValidPanelPosition, sanitizePanelSize } from '../../load-center/models/panel';
import {
  createVirtualCompositeBreaker,
  stripVirtualBreakerTemplateSeries,
} from '../../load-center/models/virtual-breakers';
import type { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { isFreeHalf } from '../models/breaker-setup';
import { BreakerSetupApi } from './breaker-setup-api';

/**
 * The breakers of one panel, and the rules that place and pair them. They are copies: each follows a change once the
 * panel has taken it.
 */
export abstract class PanelBreakers {
  readonly breakers = new StringPivotMap<ResidentialBreaker>();
  /** In turn: a hub that is told to blink and then to stop must not hear it the other way round. */
  private readonly writes = new AsyncQueue();

  abstract get cachedPanelId(): string;
  abstract get panelSize(): number;
  protected abstract readonly breakerSetupApi: BreakerSetupApi;

  setPanelBreakers(breakers: readonly ResidentialBreaker[]): ResidentialBreaker[] {
    return this.breakers.resetMany(copiesOf(breakers));
  }

  /** A create without an answer may have happened, so the panel is asked before a failure counts. */
  async createBreakerById(breakerId: string, attributes: ResidentialBreaker): Promise<ResidentialBreaker> {
    const breaker = { ...attributes };
    stripVirtualBreakerTemplateSeries(breaker);
    const created = await this.breakerSetupApi.createBreakerById(breakerId, breaker).catch(async (error: unknown) => {
      const stored = await regardless(lookUp(() => this.lookUpBreaker(breakerId)));
      if (!stored) throw error;
      await this.breakerSetupApi.patchBreakerById(breakerId, breaker); // an earlier try may have made it
      return { ...stored, ...breaker };
    });
    return this.breakers.insert({ ...breaker, ...created });
  }

  async patchBreakerById(breakerId: string, changes: Partial<ResidentialBreaker>): Promise<void> {
    await this.writes.add(() => this.breakerSetupApi.patchBreakerById(breakerId, { ...changes }));
    this.mergeIntoKnownBreaker(breakerId, changes);
  }

  async setBreakerIdentifyStateById(breakerId: string, blinkLED: boolean): Promise<void> {
    const ids = getBlinkingIds(this.breakers, breakerId);
    await mapAsync(ids, (id) => this.writes.add(() => this.breakerSetupApi.setBreakerIdentifyStateById(id, blinkLED)));
    [breakerId, ...ids].forEach((id) => this.mergeIntoKnownBreaker(id, { blinkLED }));
  }

  /**
   * The composite that joins a half to another goes first. A breaker that is gone already, as after a removal whose answer
   * was lost, counts as removed.
   */
  async removeBreakerFromCurrentPanelSetup(breakerId: string, stopsBlinking = false): Promise<void> {
    const composite = this.breakers.values().find(({ hsbmaId, hsbmaId2 }) => [hsbmaId, hsbmaId2].includes(breakerId));
    if (composite) await this.removeBreakerFromCurrentPanelSetup(composite.id);
    try {
      if (stopsBlinking) await this.setBreakerIdentifyStateById(breakerId, false);
      await this.breakerSetupApi.removeBreakerById(breakerId);
    } catch (error) {
      if (!(await regardless(lookUp(async () => !(await this.lookUpBreaker(breakerId)))))) throw error;
    }
    this.breakers.delete(breakerId);
  }

  // Positions and pairs

  /** Who would lose their place to the breaker as it is given. */
  getOccupants(breaker: ResidentialBreaker): ResidentialBreaker[] {
    return getDisplacedBreakers(this.panelSize, this.breakers.values(), breaker);
  }

  async clearBreakerPositions(breakers: readonly ResidentialBreaker[]): Promise<void> {
    const losers = withHsbmaHalves(this.breakers.values(), breakers);
    await mapAsync(losers, ({ id }) => this.patchBreakerById(id, { position: 0 }));
  }

  /** A composite takes its halves along. */
  async patchPlacedBreaker(
    breaker: ResidentialBreaker,
    changes: Partial<ResidentialBreaker> & { position: number },
  ): Promise<void> {
    await this.patchBreakerById(breaker.id, changes);
    if (!isHsbmaVirtualComposite(breaker)) return;
    await this.patchBreakerById(breaker.hsbmaId!, { position: changes.position });
    await this.patchBreakerById(breaker.hsbmaId2!, { position: getSecondPolePosition(changes.position) });
  }

  /** Whoever was there loses the position. */
  async updateBreakerPosition(breakerId: string, position: number): Promise<ResidentialBreaker> {
    this.assertValidPosition(position);
    const breaker = this.breakers.get(breakerId);
    assert(breaker, 'invalid_breaker_id');
    const occupants = this.getOccupants({ ...breaker, position });
    await this.patchPlacedBreaker(breaker, { position });
    await this.clearBreakerPositions(occupants);
    return breaker;
  }

  canPairBreakerIdAsMeteringAccessory(breakerId: string): boolean {
    return isFreeHalf(this.breakers.get(breakerId), this.breakers.values());
  }

  /**
   * Joins two free halves to a two-pole breaker at the lower one's position. The given records stay as they are. A create
   * without an answer may have happened, so a repeat should name the same composite.
   */
  async combineHsbmaPhysicalAssetsUsingSetupApi(
    partA: ResidentialBreaker,
    partB: ResidentialBreaker,
    compositeId?: string,
  ): Promise<ResidentialBreaker> {
    const halves = [{ ...partA }, { ...partB }];
    const areFree = partA.id !== partB.id && halves.every(({ id }) => this.canPairBreakerIdAsMeteringAccessory(id));
    const composite = areFree && createVirtualCompositeBreaker(this.cachedPanelId, halves[0], halves[1], compositeId);
    assert(composite, 'invalid_breaker_pairing');
    halves.forEach(({ position }) => this.assertValidPosition(position));
    await mapAsync(halves, ({ id, position }) => this.updateBreakerPosition(id, position));
    return this.createBreakerById(composite.id, composite);
  }

  /** As the panel holds it now. The map stays as it is. */
  private async lookUpBreaker(breakerId: string): Promise<ResidentialBreaker | undefined> {
    const { breakerSetupApi, cachedPanelId } = this;
    await breakerSetupApi.loadBreakerPanelInfoById(cachedPanelId); // the cloud's breakers come with their panel
    return (await breakerSetupApi.getBreakersByPanelId(cachedPanelId)).find(({ id }) => id === breakerId);
  }

  /** A late reply doesn't bring back a breaker that was removed meanwhile. */
  private mergeIntoKnownBreaker(breakerId: string, changes: Partial<ResidentialBreaker>): void {
    if (this.breakers.has(breakerId)) this.breakers.upsertByKey(breakerId, changes);
  }

  private assertValidPosition(position: number): void {
    assert(isValidPanelPosition(this.panelSize, position), 'invalid_breaker_position');
  }
}

/** Those of a panel in the cloud, as they are when this is made. */
export class CloudPanelBreakers extends PanelBreakers {
  constructor(
    protected readonly breakerSetupApi: LoadCenterManagerService,
    private readonly panel: ResidentialBreakerPanel,
  ) {
    super();
    this.setPanelBreakers(breakerSetupApi.getCachedBreakersByPanelId(panel.id));
  }

  get cachedPanelId(): string {
    return this.panel.id;
  }

  get panelSize(): number {
    return sanitizePanelSize(this.panel.panelSize);
  }
}

/** Which halves are linked follows from the composites alone, so the mark that the session's rows carry stays behind. */
export function copiesOf(breakers: readonly ResidentialBreaker[]): ResidentialBreaker[] {
  return breakers.map((breaker) => ({ ...breaker, hsbmaVirtualRootId: undefined }));
}
