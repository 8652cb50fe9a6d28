import { inject, Injectable, signal } from '@angular/core';
import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { ResidentialBreakerPanelApi } from '../../cloud/services';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { mapAsync, regardless, sleep } from '../../core/util/async';
import { deepMerge } from '../../core/util/deep-merge';
import { assert, isRefusal } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { StringPivotMap } from '../../core/util/pivot-map';
import { retryLoop } from '../../core/util/retry';
import { optString, parseIntSafe } from '../../core/util/values';
import { isHsbmaVirtualComposite } from '../../load-center/models/breaker';
import { getDisplacedBreakers, withHsbmaHalves } from '../../load-center/models/breaker-positions';
import {
  BreakerConfigurationContext,
  BreakerDiscoveryProgress,
  BreakerGroupCategory,
} from '../../load-center/models/breaker-setup';
import {
  getSecondPolePosition,
  isPanelInBootloaderMode,
  isValidPanelPosition,
  PanelSize,
  sanitizePanelOrientation,
  sanitizePanelSize,
} from '../../load-center/models/panel';
import {
  createVirtualCompositeBreaker,
  stripVirtualBreakerTemplateSeries,
} from '../../load-center/models/virtual-breakers';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { errorText } from '../../ui/dialogs/error-text';
import { createConfigurationContext, createSetupIterator, getIdsToSetUp, isFreeHalf } from '../models/breaker-setup';
import { LoadCenterEnrollmentFlowType as FlowType } from '../models/enrollment-flow';
import { BreakerSetupApi } from './breaker-setup-api';

const logger = getLoggerForName('LoadCenterEnrollmentUtilityService');

const CLOUD_JOIN_CHECKS = { max: 30, delay: 2000 };
const CLAIM_PAUSE_MS = 2000;
const DISCOVER_TIMEOUT_MS = 10_000;
const MOCK_CLOUD_DELAY_MS = 1000;

type Panel = ResidentialBreakerPanel;
export type PanelAttributes = Pick<Panel, 'name' | 'panelSize' | 'orientation'>;

/**
 * The state of a panel's set-up from its first page to its last, and the rules that place and pair breakers. Outside a
 * set-up, `syncToSessionPanelState` points it at a panel in the cloud. Panel and breakers are its own copies.
 */
@Injectable({ providedIn: 'root' })
export class LoadCenterEnrollmentUtilityService {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly panelApi = inject(ResidentialBreakerPanelApi);
  private readonly dialogs = inject(DialogService);

  private readonly panel = signal<Panel | undefined>(undefined);
  private readonly attributes = signal(liveRecord(defaultAttributes()));
  private readonly iterator = signal(createSetupIterator([], []));
  private breakerSetupApi: BreakerSetupApi = this.manager;
  private flow = new AbortController();

  readonly breakers = new StringPivotMap<ResidentialBreaker>();

  flowType = FlowType.STANDARD;
  /** The panel and the cloud's part in its set-up are played. */
  isMocked = false;
  /** The attributes are yet to be sent to the hub. */
  hasSetupAttributesConfigured = false;
  autoAssignResidenceIdFromSession = true;
  /** For developers: the hub forgets its residence. */
  resetPanelResidenceIdOnAttributePublish = false;
  /** The panel whose hub is being replaced. */
  breakerPanelPreviousId: string | null = null;

  // The flow

  /** Of the flow that runs now. Long work takes it at its start. */
  get flowEnded(): AbortSignal {
    return this.flow.signal;
  }

  get isFullEnrollmentFlow(): boolean {
    return this.flowType === FlowType.STANDARD;
  }

  get isBleFactoryResetFlow(): boolean {
    return this.flowType === FlowType.BLE_FACTORY_RESET;
  }

  get requiresManualResidenceSelection(): boolean {
    return this.isFullEnrollmentFlow && !this.autoAssignResidenceIdFromSession;
  }

  get activeFlowRequiresJumpToNetworkJoin(): boolean {
    return (
      [FlowType.RECONFIGURATION, FlowType.REPLACEMENT].includes(this.flowType) || this.isCachedPanelInBootloaderMode
    );
  }

  /** Needs no internet. */
  reset(): void {
    this.endFlow();
    this.flowType = FlowType.STANDARD;
    this.isMocked = this.hasSetupAttributesConfigured = this.resetPanelResidenceIdOnAttributePublish = false;
    this.autoAssignResidenceIdFromSession = true;
    this.breakerPanelPreviousId = null;
    this.panel.set(undefined);
    this.loadDefaultCustomPanelAttributes();
    this.breakers.clear();
    this.initializeBreakerSetupIterator([]);
    if (this.session.preferredResidenceId === undefined) void regardless(this.session.loadPreferredResidenceId());
  }

  /** Whatever still runs for the flow stops at its next step. */
  endFlow(): void {
    this.flow.abort();
    this.flow = new AbortController();
  }

  /** For a flow that is started from within another. Gives the function that brings this one back. */
  rememberFlow(): () => void {
    const { flowType, hasSetupAttributesConfigured, breakerPanelPreviousId } = this;
    const [panel, attributes] = [this.panel(), this.attributes()];
    return () => {
      Object.assign(this, { flowType, hasSetupAttributesConfigured, breakerPanelPreviousId });
      this.panel.set(panel);
      this.attributes.set(attributes);
    };
  }

  // The panel

  get cachedPanelInfo(): Panel | undefined {
    return this.panel();
  }

  /** Merges: a new hub's record is laid over that of the panel which it takes over. */
  set cachedPanelInfo(record: Partial<Panel>) {
    const known = Object.entries(record).filter(([, value]) => value !== undefined);
    this.panel.update((panel) => deepMerge(panel ?? ({} as Panel), Object.fromEntries(known)));
  }

  get cachedPanelId(): string {
    return optString(this.panel()?.id);
  }

  get cachedPanelResidenceId(): number | null | undefined {
    return this.panel()?.residenceId;
  }

  get isCachedPanelInBootloaderMode(): boolean {
    return isPanelInBootloaderMode(this.panel());
  }

  get panelName(): string {
    return this.panel()?.name ?? '';
  }

  get panelBreakerCount(): number {
    return this.panel()?.breakerCount ?? 0;
  }

  get panelSize(): PanelSize {
    return sanitizePanelSize(this.panel()?.panelSize);
  }

  /** Live; the person edits it in place. */
  get customizedPanelAttributes(): PanelAttributes {
    return this.attributes();
  }

  prepareCustomPanelAttributesForCommit(): void {
    this.loadDefaultCustomPanelAttributes();
    this.hasSetupAttributesConfigured = true;
  }

  syncToSessionPanelState(panelId: string): void {
    this.assignBreakerSetupApi();
    this.switchToPanel(this.session.residentialBreakerPanels.get(panelId));
    this.setPanelBreakers(this.manager.getCachedBreakersByPanelId(panelId));
    this.initializeBreakerSetupIterator([]);
  }

  /** Without one, the cloud's. */
  assignBreakerSetupApi(api: BreakerSetupApi = this.manager): void {
    this.breakerSetupApi = api;
  }

  async loadBreakerPanelInfoFromApiById(panelId: string): Promise<void> {
    this.switchToPanel(await this.breakerSetupApi.loadBreakerPanelInfoById(panelId));
  }

  // Its breakers

  get mappedBreakerCount(): number {
    return this.breakers.size();
  }

  hasConfiguredBreakers(): boolean {
    return this.panelBreakerCount > 0 && this.panelBreakerCount === this.mappedBreakerCount;
  }

  setPanelBreakers(breakers: readonly ResidentialBreaker[]): ResidentialBreaker[] {
    return this.breakers.resetMany(copiesOf(breakers));
  }

  async loadPanelBreakersByPanelId(panelId: string): Promise<ResidentialBreaker[]> {
    return this.setPanelBreakers(await this.breakerSetupApi.getBreakersByPanelId(panelId));
  }

  runBreakerDiscoveryProcessByPanelId(panelId: string): Observable<BreakerDiscoveryProgress> {
    return this.breakerSetupApi.runBreakerDiscoveryProcessByPanelId(panelId);
  }

  /** A create without an answer may have happened, so the panel is asked before a failure counts. */
  async createBreakerById(breakerId: string, attributes: ResidentialBreaker): Promise<ResidentialBreaker> {
    const breaker = { ...attributes };
    stripVirtualBreakerTemplateSeries(breaker);
    const created = await this.breakerSetupApi.createBreakerById(breakerId, breaker).catch(async (error: unknown) => {
      const stored = await regardless(this.lookUpBreaker(breakerId));
      if (!stored) throw error;
      await this.breakerSetupApi.patchBreakerById(breakerId, breaker); // an earlier try may have made it
      return { ...stored, ...breaker };
    });
    return this.breakers.insert({ ...breaker, ...created });
  }

  async patchBreakerById(breakerId: string, changes: Partial<ResidentialBreaker>): Promise<void> {
    await this.breakerSetupApi.patchBreakerById(breakerId, { ...changes });
    this.mergeIntoKnownBreaker(breakerId, changes);
  }

  async setBreakerIdentifyStateById(breakerId: string, blinkLED: boolean): Promise<void> {
    await this.breakerSetupApi.setBreakerIdentifyStateById(breakerId, blinkLED);
    this.mergeIntoKnownBreaker(breakerId, { blinkLED });
  }

  /** A breaker that is gone already, as after a removal whose answer was lost, counts as removed. */
  async removeBreakerFromCurrentPanelSetup(breakerId: string, stopsBlinking = false): Promise<void> {
    try {
      if (stopsBlinking) await this.setBreakerIdentifyStateById(breakerId, false);
      await this.breakerSetupApi.removeBreakerById(breakerId);
    } catch (error) {
      if (!(await regardless(this.lookUpBreaker(breakerId).then((stored) => !stored)))) throw error;
    }
    this.breakers.delete(breakerId);
  }

  // The walk through the breakers

  get hasBreakerSetupEntries(): boolean {
    return this.iterator().ids.length > 0;
  }

  get breakerSetupStandardCount(): number {
    return this.iterator().standardIds.length;
  }

  get breakerSetupMeteringAccessoryCount(): number {
    return this.iterator().meteringAccessoryIds.length;
  }

  getBreakerSetupCountByCategory(category: BreakerGroupCategory): number {
    return category === BreakerGroupCategory.METERING_ACCESSORY
      ? this.breakerSetupMeteringAccessoryCount
      : this.breakerSetupStandardCount;
  }

  hasBreakerIdForIteratorIndex(index: number): boolean {
    return !!this.iterator().ids[index];
  }

  initializeBreakerSetupIterator(breakers: readonly ResidentialBreaker[]): ResidentialBreaker[] {
    const stored = this.breakers.upsertMany(copiesOf(breakers));
    this.iterator.set(createSetupIterator(stored, this.breakers.values()));
    return stored;
  }

  initializeBreakerSetupIteratorAndMapCacheWithDiffs(
    previous: readonly ResidentialBreaker[],
    discovered: readonly ResidentialBreaker[],
  ): void {
    this.breakers.upsertMany(copiesOf([...previous, ...discovered]));
    this.initializeBreakerSetupIterator(this.breakers.getMany(getIdsToSetUp(this.panelSize, previous, discovered)));
  }

  /** Before the first breaker is shown, no other may blink. */
  async normalizeBreakerIteratorStates(): Promise<void> {
    const blinking = (await this.loadPanelBreakersByPanelId(this.cachedPanelId)).filter(({ blinkLED }) => blinkLED);
    await mapAsync(blinking, ({ id }) => regardless(this.setBreakerIdentifyStateById(id, false)));
  }

  createBreakerConfigurationContext(index: number | string): BreakerConfigurationContext {
    const iteratorIndex = parseIntSafe(index, 10, 0);
    return this.createBreakerConfigurationContextFromBreakerId(this.iterator().ids[iteratorIndex] ?? '', iteratorIndex);
  }

  createBreakerConfigurationContextFromBreakerId(breakerId: string, iteratorIndex = -1): BreakerConfigurationContext {
    const panel = { size: this.panelSize, breakers: this.breakers.values() };
    return Object.assign(createConfigurationContext(breakerId, panel, this.iterator()), { iteratorIndex });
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

  // The panel's way into the cloud

  async performCloudJoinActions(): Promise<void> {
    const { flowEnded } = this;
    await retryLoop(() => this.assertPanelConnectedToCloud(flowEnded), CLOUD_JOIN_CHECKS, flowEnded);
    if (this.autoAssignResidenceIdFromSession) {
      await this.claimCachedPanelWithResidenceId(this.session.preferredResidenceId!);
    }
  }

  /** Once begun, it ends with the panels that it began with. */
  async claimCachedPanelWithResidenceId(residenceId: number, forceAdd = false): Promise<void> {
    if (this.isMocked) return sleep(MOCK_CLOUD_DELAY_MS);
    const { cachedPanelId, breakerPanelPreviousId, flowType } = this;
    if (forceAdd || this.cachedPanelResidenceId !== residenceId) {
      await writeOrAsk(
        () => this.manager.addPanelToResidence(cachedPanelId, residenceId),
        async () => {
          const { residentialBreakerPanel } = await this.discoverPanelById(cachedPanelId);
          const isClaimed = residentialBreakerPanel?.residenceId === residenceId;
          return isClaimed && !!(await this.session.loadBreakerPanelInfoById(cachedPanelId, true));
        },
      );
      if (this.cachedPanelId === cachedPanelId) this.cachedPanelInfo = { residenceId };
    } else {
      logger.warn(`panel residence ID is already set to ${residenceId} and forceAdd flag is not set, skipping call`);
      await this.session.loadBreakerPanelInfoById(cachedPanelId, true);
    }
    if (flowType === FlowType.REPLACEMENT) {
      await writeOrAsk(
        () => this.manager.replacePanelConfiguration(breakerPanelPreviousId!, cachedPanelId),
        async () => {
          await this.session.loadResidentialBreakerPanelsAndBreakers();
          const panels = this.session.residentialBreakerPanels;
          return panels.has(cachedPanelId) && !panels.has(breakerPanelPreviousId!);
        },
      );
    }
  }

  startForcedUpdateProcess(): Observable<string> {
    return this.isMocked
      ? this.manager.mockForcedUpdateProcessById(this.cachedPanelId)
      : this.manager.startForcedUpdateProcessById(this.cachedPanelId);
  }

  // What the pages say of a failure

  readonly showWifiScanErrorDialog = (error: unknown) => this.showFailure('WIFI_SCAN_FAILED', error);
  readonly showResidenceJoinErrorDialog = (error: unknown) => this.showFailure('RESIDENCE_JOIN_FAILED', error);
  readonly showPanelUpdateErrorDialog = (error: unknown) => this.showFailure('PANEL_UPDATE_FAILED', error);
  readonly showBreakerUpdateErrorDialog = (error: unknown) => this.showFailure('BREAKER_UPDATE_FAILED', error);

  private async showFailure(key: string, error: unknown): Promise<HTMLIonAlertElement> {
    const [text, reason] = [await this.dialogs.text(key), errorText(error)];
    const literal = reason ? `${text} (${reason})` : text;
    return this.dialogs.tell({ header: 'ERROR', subHeader: { literal }, buttons: [plainButton('OK')] });
  }

  private loadDefaultCustomPanelAttributes(): void {
    this.attributes.set(liveRecord(defaultAttributes(this.panel())));
  }

  /** Nothing of another panel stays behind. */
  private switchToPanel(panel: Panel | undefined): void {
    if (panel?.id !== this.cachedPanelId) this.panel.set(undefined);
    if (panel) this.cachedPanelInfo = panel;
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

  /** The cloud's word on the residence counts, not that of the hub or of the panel that it replaces. */
  private async assertPanelConnectedToCloud(flowEnded: AbortSignal): Promise<void> {
    const reply = await this.discoverPanelById(this.cachedPanelId);
    flowEnded.throwIfAborted();
    logger.debug('discoverPanelById(): ', reply);
    const panel = reply.residentialBreakerPanel;
    this.cachedPanelInfo = { ...panel, residenceId: panel?.residenceId ?? null };
    if (panel?.status !== 'READY') throw reply;
  }

  private async discoverPanelById(
    id: string,
  ): Promise<{ connected: boolean; residentialBreakerPanel?: Partial<Panel> }> {
    if (!this.isMocked) return cloudCall(this.panelApi.discover(id), DISCOVER_TIMEOUT_MS);
    await sleep(MOCK_CLOUD_DELAY_MS);
    return { connected: true, residentialBreakerPanel: { status: 'READY' } };
  }
}

/**
 * A write that the cloud did not refuse may have happened all the same. If not, it is tried again: the hub has closed its
 * access point by now, so the person can't simply start over.
 */
async function writeOrAsk(write: () => Promise<unknown>, didHappen: () => Promise<boolean>, tries = 3): Promise<void> {
  try {
    await write();
  } catch (error) {
    if (isRefusal(error)) throw error;
    if (await regardless(didHappen())) return;
    if (tries === 1) throw error;
    await sleep(CLAIM_PAUSE_MS);
    await writeOrAsk(write, didHappen, tries - 1);
  }
}

function defaultAttributes(panel?: Panel): PanelAttributes {
  return {
    name: panel?.name ?? 'Breaker Panel 1',
    panelSize: sanitizePanelSize(panel?.panelSize),
    orientation: sanitizePanelOrientation(panel?.orientation),
  };
}

/** Which halves are linked follows from the composites alone, so the mark that the session's rows carry stays behind. */
function copiesOf(breakers: readonly ResidentialBreaker[]): ResidentialBreaker[] {
  return breakers.map((breaker) => ({ ...breaker, hsbmaVirtualRootId: undefined }));
}
