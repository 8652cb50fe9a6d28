import { inject, Injectable, signal } from '@angular/core';
import { Observable } from 'rxjs';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { DialogService, plainButton } from '../../core/overlays/dialog.service';
import { mapAsync, regardless } from '../../core/util/async';
import { deepMerge } from '../../core/util/deep-merge';
import { codedError, errorText, rejectWith } from '../../core/util/errors';
import { liveRecord } from '../../core/util/live-record';
import { getLoggerForName } from '../../core/util/logging';
import { retryLoop } from '../../core/util/retry';
import { optString, parseIntSafe } from '../../core/util/values';
import { NEVER_JOINED } from '../../enrollment/models/join-process';
import {
  BreakerConfigurationContext,
  BreakerDiscoveryProgress,
  BreakerGroupCategory,
} from '../../load-center/models/breaker-setup';
import {
  isPanelInBootloaderMode,
  PanelSize,
  sanitizePanelOrientation,
  sanitizePanelSize,
} from '../../load-center/models/panel';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { createConfigurationContext, createSetupIterator, getIdsToSetUp } from '../models/breaker-setup';
import { LoadCenterEnrollmentFlowType as FlowType } from '../models/enrollment-flow';
import { BreakerSetupApi } from './breaker-setup-api';
import { copiesOf, PanelBreakers } from './panel-breakers';
import { PanelCloud, PanelCloudService } from './panel-cloud.service';

const logger = getLoggerForName('LoadCenterEnrollmentUtilityService');

const CLOUD_JOIN_CHECKS = { max: 30, delay: 2000 };

type Panel = ResidentialBreakerPanel;
export type PanelAttributes = Pick<Panel, 'name' | 'panelSize' | 'orientation'>;

/**
 * The state of a panel's set-up from its first page to its last. Outside a set-up, `syncToSessionPanelState` points it at
 * a panel in the cloud. Panel and breakers are its own copies.
 */
@Injectable({ providedIn: 'root' })
export class LoadCenterEnrollmentUtilityService extends PanelBreakers {
  private readonly session = inject(AppSessionService);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = injectTranslate();

  private readonly panel = signal<Panel | undefined>(undefined);
  private readonly attributes = signal(this.createDefaultAttributes());
  /** The attributes as the first page offered them. */
  private offered: Partial<Panel> = {};
  private readonly iterator = signal(createSetupIterator([], []));
  private flow = new AbortController();

  protected breakerSetupApi: BreakerSetupApi = this.manager;

  flowType = FlowType.STANDARD;
  /** Comes with the panel that the flow sets up. */
  cloud: PanelCloud = inject(PanelCloudService);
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
    this.hasSetupAttributesConfigured = this.resetPanelResidenceIdOnAttributePublish = false;
    this.autoAssignResidenceIdFromSession = true;
    this.breakerPanelPreviousId = null;
    this.panel.set(undefined);
    this.attributes.set(this.createDefaultAttributes());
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

  /** What the hub is to be told. One that is set up keeps all that the person didn't change. */
  get attributesToPublish(): Partial<Panel> {
    const { commissioned } = this.panel() ?? {};
    const isDue = ([member, value]: [string, unknown]) =>
      !commissioned || value !== this.offered[member as keyof Panel];
    return Object.fromEntries(Object.entries(this.attributes()).filter(isDue));
  }

  prepareCustomPanelAttributesForCommit(): void {
    this.attributes.set(this.createDefaultAttributes());
    this.offered = { ...this.attributes() };
    this.hasSetupAttributesConfigured = true;
  }

  syncToSessionPanelState(panelId: string): void {
    this.assignBreakerSetupApi();
    this.switchToPanel(this.session.residentialBreakerPanels.get(panelId));
    this.syncToSessionBreakers();
    this.initializeBreakerSetupIterator([]);
  }

  /** For a panel in the cloud, whose breakers may have been changed beside the wizard. */
  syncToSessionBreakers(): void {
    this.setPanelBreakers(this.manager.getCachedBreakersByPanelId(this.cachedPanelId));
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

  async loadPanelBreakersByPanelId(panelId: string): Promise<ResidentialBreaker[]> {
    return this.setPanelBreakers(await this.breakerSetupApi.getBreakersByPanelId(panelId));
  }

  runBreakerDiscoveryProcessByPanelId(panelId: string): Observable<BreakerDiscoveryProgress> {
    return this.breakerSetupApi.runBreakerDiscoveryProcessByPanelId(panelId);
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

  // The panel's way into the cloud

  async performCloudJoinActions(): Promise<void> {
    const { flowEnded } = this;
    await retryLoop(() => this.assertPanelConnectedToCloud(flowEnded), CLOUD_JOIN_CHECKS, flowEnded);
    if (this.autoAssignResidenceIdFromSession) {
      const claim = this.claimCachedPanelWithResidenceId(this.session.preferredResidenceId!);
      await rejectWith(claim, 'REGISTRATION_FAILURE');
    }
  }

  /** Once begun, it ends with the panels that it began with. */
  async claimCachedPanelWithResidenceId(residenceId: number, forceAdd = false): Promise<void> {
    const panelId = this.cachedPanelId;
    await this.cloud.claimPanel({
      panelId,
      residenceId,
      isInResidence: !forceAdd && this.cachedPanelResidenceId === residenceId,
      replacedPanelId: this.flowType === FlowType.REPLACEMENT ? this.breakerPanelPreviousId : null,
    });
    if (this.cachedPanelId === panelId) this.cachedPanelInfo = { residenceId };
  }

  startForcedUpdateProcess(): Observable<string> {
    return this.cloud.startForcedUpdateProcessById(this.cachedPanelId);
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

  /** Nothing of another panel stays behind. */
  private switchToPanel(panel: Panel | undefined): void {
    if (panel?.id !== this.cachedPanelId) this.panel.set(undefined);
    if (panel) this.cachedPanelInfo = panel;
  }

  /** The cloud's word on the residence counts, not that of the hub or of the panel that it replaces. */
  private async assertPanelConnectedToCloud(flowEnded: AbortSignal): Promise<void> {
    const reply = await this.cloud.discoverPanelById(this.cachedPanelId);
    flowEnded.throwIfAborted();
    logger.debug('discoverPanelById(): ', reply);
    const panel = reply.residentialBreakerPanel;
    this.cachedPanelInfo = { ...panel, residenceId: panel?.residenceId ?? null };
    if (panel?.status !== 'READY') throw panel?.status === 'SYNCHRONIZING' ? codedError(panel.status) : NEVER_JOINED;
  }

  private createDefaultAttributes(): PanelAttributes {
    return liveRecord({
      name: this.panel()?.name ?? this.translate('FIRST_PANEL_NAME'),
      panelSize: this.panelSize,
      orientation: sanitizePanelOrientation(this.panel()?.orientation),
    });
  }
}
