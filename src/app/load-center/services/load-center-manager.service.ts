/*
 * Stands between the load center's pages and the cloud's panel and breaker APIs. Reads are
 * answered from the session's tables, and writes go out through cloudCall, after which callers get
 * the record as the table then holds it. Breaker discovery and the forced panel update are long
 * runs that callers follow as observables; their code is imported when a run starts. The same
 * class also serves the list of system updates through the FirmwareUpdateModelSchema methods,
 * which lead back to the panel methods.
 */
import { inject, Injectable } from '@angular/core';
import { defer, Observable, switchMap } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { deleteAndMakeSure } from '../../cloud/delete-in-cloud';
import { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { CustomNotificationRule, ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import type { ResidentialFeedItem } from '../../cloud/models/residential-feed-item';
import { ResidenceApi, ResidentialBreakerApi, ResidentialBreakerPanelApi } from '../../cloud/services';
import { injectLater } from '../../core/inject-later';
import { AsyncQueue, mapAsync } from '../../core/util/async';
import { Semver } from '../../core/util/semver';
import type { OrderCheck } from '../../core/util/timed-request';
import {
  FirmwareUpdateContext,
  FirmwareUpdateModelSchema,
  FirmwareVersionContext,
} from '../../firmware/models/firmware-update';
import { AppSessionService } from '../../session/app-session.service';
import { getBlinkingIds, purgeHsbmaVirtualRoots } from '../models/breaker';
import {
  BreakerGroupContext,
  createBreakerGroupContext,
  getDisplayableBreakersFromGroupContext,
  linkCompositeComponentsToRoots,
} from '../models/breaker-groups';
import { BreakerDiscoveryProgress, DEFAULT_BREAKER_DISCOVERY_TIMEOUT } from '../models/breaker-setup';
import { isTrippedRemotely } from '../models/breaker-status';
import { isBreakerUpdating } from '../models/breaker-update';
import type { LoadCenterFeedGrouping } from '../models/feed';
import { sanitizePanelOrientation } from '../models/panel';
import type { LoadCenterForcedUpdateEvent } from '../models/panel-update';
import { stripVirtualBreakerTemplateSeries } from '../models/virtual-breakers';
import type { KwhPromptResult } from './load-center-dialogs.service';
import { SingleRun } from './single-run';

type Panel = ResidentialBreakerPanel;

/** Changes panels and breakers in the cloud. The session's tables follow once the cloud has accepted a change. */
@Injectable({ providedIn: 'root' })
export class LoadCenterManagerService implements FirmwareUpdateModelSchema<Panel> {
  private readonly session = inject(AppSessionService);
  private readonly residenceApi = inject(ResidenceApi);
  private readonly panelApi = inject(ResidentialBreakerPanelApi);
  private readonly breakerApi = inject(ResidentialBreakerApi);
  /**
   * The dialogs come in through import(), and from their module only a type is imported at the
   * top, so it is not loaded along with this one.
   */
  private readonly dialogs = injectLater(() =>
    import('./load-center-dialogs.service').then((m) => m.LoadCenterDialogsService),
  );

  /**
   * The session's own tables under shorter names, not copies. Field initialisers run from top to
   * bottom, so session has to stay declared above these two.
   */
  private readonly panels = this.session.residentialBreakerPanels;
  private readonly breakers = this.session.residentialBreakers;
  private readonly notificationSaves = new AsyncQueue();
  /**
   * There is one runner for all panels, so a new run replaces the one before it even if that was
   * for another panel. Discovery and forced update have separate runners and do not end each
   * other.
   */
  private readonly discovery = new SingleRun<BreakerDiscoveryProgress>('breaker discovery');
  private readonly forcedUpdate = new SingleRun<LoadCenterForcedUpdateEvent>('forced update');

  // Panels

  get targetPanel(): Panel | undefined {
    return this.panels.focus;
  }

  set targetPanel(panel: Panel | undefined) {
    this.panels.focus = panel;
  }

  get targetPanelId(): string | undefined {
    return this.panels.focusKey;
  }

  /** Loads the panel with its breakers and focuses it. */
  loadBreakerPanelInfoById(panelId: string): Promise<Panel> {
    return this.session.loadBreakerPanelInfoById(panelId, true);
  }

  async patchPanelById(
    panelId: string,
    changes: Partial<Panel>,
    isCarriedOut?: OrderCheck<Panel>,
  ): Promise<Panel | undefined> {
    // The id belongs in the address and not in the body: { id: 'other', name: 'Oven' } sends {
    // name: 'Oven' }.
    const { id: _, ...attributes } = changes;
    await cloudCall(this.panelApi.patchAttributes(panelId, attributes), 5000, isCarriedOut);
    // Read again after the call, so that a report from the hub that came in meanwhile is part of
    // the result. It is undefined if the panel has left the table.
    return this.panels.get(panelId);
  }

  /**
   * Sends the present values of the named fields, so change the panel first and then name what was
   * changed.
   */
  updatePanel(panel: Panel, ...keys: (keyof Panel)[]): Promise<Panel | undefined> {
    return this.patchPanelById(panel.id, pick(panel, keys));
  }

  setPanelOrientationById(panelId: string, orientation: number): Promise<Panel | undefined> {
    return this.patchPanelById(panelId, { orientation: sanitizePanelOrientation(orientation) });
  }

  /** The triggers of all breakers are one list, so saves run in turn and each changes the list as it is then. */
  changeCustomNotifications(
    panelId: string,
    change: (list: CustomNotificationRule[] | undefined) => CustomNotificationRule[],
  ): Promise<Panel | undefined> {
    // The list is read inside the queued job and not when the save is asked for. If two saves each
    // add a rule to [a], the second starts from [a, b] and sends [a, b, c]; read earlier, it would
    // send [a, c] and lose b. The list is undefined if the panel is not in the table or has no
    // rules yet.
    return this.notificationSaves.add(() =>
      this.patchPanelById(panelId, { customNotifications: change(this.panels.get(panelId)?.customNotifications) }),
    );
  }

  factoryResetBreakersByPanelId(panelId: string): Promise<Panel | undefined> {
    return this.patchPanelById(panelId, { factoryResetBreaker: true });
  }

  factoryResetHSBMAsByPanelId(panelId: string): Promise<Panel | undefined> {
    return this.patchPanelById(panelId, { factoryResetHSBMA: true });
  }

  async removePanelById(panelId: string): Promise<void> {
    // A 404 to the delete counts as done. If no answer arrives, the look-up decides: a record that
    // is gone means success, one that is still there or cannot be looked up means failure. A
    // failure throws, and the session then keeps the panel.
    await deleteAndMakeSure(this.panelApi.removePanel(panelId), () => this.panelApi.findById(panelId));
    this.session.forgetPanel(panelId);
  }

  async addPanelToResidence(panelId: string, residenceId: number): Promise<Panel> {
    // The API takes the residence first, the other way round from this method.
    const request = this.residenceApi.registerResidentialBreakerPanel(residenceId, panelId);
    return this.panels.upsert(await cloudCall(request, 10000));
  }

  /** Hands all that is known of a panel over to its new hub. */
  async replacePanelConfiguration(oldPanelId: string, newPanelId: string): Promise<Panel> {
    // The API wants the new id first, the reverse of this method's parameters. Both are strings,
    // so the compiler would not notice a swap.
    const panel = this.panels.upsert(await cloudCall(this.panelApi.replaceQHB(newPanelId, oldPanelId)));
    // With equal ids this would throw away the record that was stored one line above.
    if (oldPanelId !== newPanelId) this.session.forgetPanel(oldPanelId);
    return panel;
  }

  // Breakers

  getCachedBreakersByPanelId(panelId: string): ResidentialBreaker[] {
    return this.breakers.filter((breaker) => breaker.residentialBreakerPanelId === panelId);
  }

  /**
   * Makes no request. It gives the cached list as a promise, for callers that await one.
   */
  async getBreakersByPanelId(panelId: string): Promise<ResidentialBreaker[]> {
    return this.getCachedBreakersByPanelId(panelId);
  }

  /**
   * Built anew on each call, so a breaker that is added later is missing from a context that a
   * caller has kept.
   */
  getCachedBreakerGroupContextByPanelId(panelId: string): BreakerGroupContext<ResidentialBreaker> {
    return createBreakerGroupContext(this.getCachedBreakersByPanelId(panelId));
  }

  /** What the panel's grid shows. It also tells each metering half its composite, so no template may call it. */
  getCachedDisplayableBreakersByPanelId(panelId: string): ResidentialBreaker[] {
    const groups = this.getCachedBreakerGroupContextByPanelId(panelId);
    linkCompositeComponentsToRoots(groups);
    return getDisplayableBreakersFromGroupContext(groups);
  }

  createBreakerById(breakerId: string, attributes: Partial<ResidentialBreaker>): Promise<ResidentialBreaker> {
    return this.addNewBreaker(new ResidentialBreaker({ id: breakerId, ...attributes }));
  }

  /** Into the panel that the breaker names, or else the focused one. */
  async addNewBreaker(template: ResidentialBreaker): Promise<ResidentialBreaker> {
    // The series is taken off a copy, so the caller's template keeps it.
    const breaker = { ...template };
    stripVirtualBreakerTemplateSeries(breaker);
    // An empty panel id counts as none. A panel must then have the focus, or there is no address
    // to post to.
    const panelId = breaker.residentialBreakerPanelId || this.targetPanelId!;
    return this.breakers.upsert(await cloudCall(this.panelApi.createResidentialBreakers(panelId, breaker), 10000));
  }

  async patchBreakerById(
    breakerId: string,
    changes: Partial<ResidentialBreaker>,
    isCarriedOut?: OrderCheck<ResidentialBreaker>,
  ): Promise<ResidentialBreaker | undefined> {
    const { id: _, ...attributes } = changes;
    await cloudCall(this.breakerApi.patchAttributes(breakerId, attributes), 5000, isCarriedOut);
    // The table's record and not what was sent: if STARTED goes out and the hub reports UPDATING
    // before the answer, the caller gets UPDATING.
    return this.breakers.get(breakerId);
  }

  updateBreaker(breaker: ResidentialBreaker, ...keys: (keyof ResidentialBreaker)[]) {
    return this.patchBreakerById(breaker.id, pick(breaker, keys));
  }

  /** The halves of a composite are detached again afterwards. */
  async removeBreakerById(breakerId: string): Promise<true> {
    // Kept from before the request, because the record can leave the table while the delete is
    // under way and the ids of its halves are needed afterwards. It is undefined for a breaker
    // that is not in the table.
    const removed = this.breakers.get(breakerId);
    await deleteAndMakeSure(this.breakerApi.removeBreaker(breakerId), () => this.breakerApi.findById(breakerId));
    // The halves are fetched from the table after the wait, so the records changed here are the
    // present ones. This and the removal below are reached only when the delete has succeeded.
    purgeHsbmaVirtualRoots(this.breakers.get(removed?.hsbmaId), this.breakers.get(removed?.hsbmaId2));
    this.breakers.delete(breakerId);
    return true;
  }

  isBreakerIdentifying(breakerId: string): boolean {
    // For a metering pair the ids are those of its halves, and one blinking half is enough for the
    // pair to count as identifying.
    return getBlinkingIds(this.breakers, breakerId).some((id) => this.breakers.get(id)?.blinkLED);
  }

  async setBreakerIdentifyStateById(breakerId: string, active: boolean): Promise<ResidentialBreaker | undefined> {
    const ids = getBlinkingIds(this.breakers, breakerId);
    // A pair has both halves patched. If one of the requests fails, the caller gets the error,
    // although the other half may have changed.
    await mapAsync(ids, (id) => this.patchBreakerById(id, { blinkLED: !!active }));
    return this.breakers.get(breakerId);
  }

  async toggleBreakerIdentifyStateById(breakerId: string): Promise<ResidentialBreaker | undefined> {
    // Refused before anything is sent; as the method is async, the caller sees a rejected promise.
    if (!this.breakers.has(breakerId)) throw new Error('invalid_breaker_id');
    // If only one half of a pair blinks, the pair counts as identifying, so both halves are sent
    // false and end up alike.
    return this.setBreakerIdentifyStateById(breakerId, !this.isBreakerIdentifying(breakerId));
  }

  setBreakerRemoteTripStateById(breakerId: string, active: boolean): Promise<ResidentialBreaker | undefined> {
    return this.patchBreakerById(breakerId, { remoteTrip: !!active }, isTrippedRemotely);
  }

  startBreakerUpdate({ id }: ResidentialBreaker): Promise<ResidentialBreaker | undefined> {
    // Only the id of the breaker passed in is used. The order is given by writing the status, and
    // isBreakerUpdating recognises a breaker that has taken it up.
    return this.patchBreakerById(id, { updateStatus: 'STARTED' }, isBreakerUpdating);
  }

  doesPanelHaveUpdatingBreakerByPanelId(panelId: string): boolean {
    return this.getCachedBreakersByPanelId(panelId).some(isBreakerUpdating);
  }

  // Finding new breakers

  startBreakerDiscovery(panelId: string, seconds?: number): Promise<unknown> {
    // Zero is a whole number and is passed on as it is. A missing value, NaN or 2.5 falls back to
    // the default.
    const timeout = Number.isInteger(seconds) ? seconds! : DEFAULT_BREAKER_DISCOVERY_TIMEOUT;
    return cloudCall(this.panelApi.discoverBreakersStart(panelId, { timeout }));
  }

  async stopBreakerDiscovery(panelId: string): Promise<ResidentialBreaker[]> {
    await cloudCall(this.panelApi.discoverBreakersStop(panelId));
    // The breakers that were found enter the table with this load, so it has to come between the
    // stop and the read. It also moves the focus to this panel.
    await this.loadBreakerPanelInfoById(panelId);
    // All breakers of the panel, not just the new ones.
    return this.getCachedBreakersByPanelId(panelId);
  }

  runBreakerDiscoveryProcessByPanelId(panelId: string): Observable<BreakerDiscoveryProgress> {
    // The run gets this manager and makes its start and stop calls through it. A run that is
    // replaced ends with an error and sends no stop, which would otherwise cut short the discovery
    // that took its place.
    return this.discovery.start(async () => (await import('./breaker-discovery')).discoverBreakers(this, panelId));
  }

  // The panel's firmware

  /** Empty unless a connected panel is offered a newer one. */
  getPanelUpdateVersion(panel: Panel | undefined): string {
    const isOffered = panel?.status === 'READY' && panel.updateAvailability === 'UPDATE_AVAILABLE';
    return isOffered && Semver.lt(panel.packageVer, panel.updateVersion) ? panel.updateVersion! : '';
  }

  doesPanelHaveUpdate(panel: Panel | undefined): boolean {
    return !!this.getPanelUpdateVersion(panel);
  }

  isPanelUpdating(panel: Panel | undefined): boolean {
    // Whatever status is set counts as updating; its value is not looked at.
    return !!panel?.updateStatus;
  }

  forceFirmwareCheckByPanelId(panelId: string): Promise<Panel | undefined> {
    return this.patchPanelById(panelId, { diagnosticData: { CHECK_FOR_FIRMWARE: true } });
  }

  updatePanelById(panelId: string): Promise<Panel | undefined> {
    // Wrapped in an arrow function so that isPanelUpdating keeps its this when cloudCall runs the
    // check.
    return this.patchPanelById(panelId, { updateStatus: 'STARTED' }, (panel) => this.isPanelUpdating(panel));
  }

  startForcedUpdateProcessById(panelId: string): Observable<LoadCenterForcedUpdateEvent> {
    return this.forcedUpdate.start(async () =>
      (await import('./forced-panel-update')).forcePanelUpdate({
        // The run gets three functions tied to this panel instead of the manager. Loading and
        // focusing are separate, so polling need not move the focus.
        load: () => this.session.loadBreakerPanelBaseModelById(panelId),
        focus: () => this.panels.setFocusByKey(panelId),
        startUpdate: () => this.updatePanelById(panelId),
      }),
    );
  }

  mockForcedUpdateProcessById(_panelId?: string): Observable<LoadCenterForcedUpdateEvent> {
    // The panel id is not used. The import waits for a subscriber, and switchMap then passes on
    // the events of the mock run.
    return defer(() => import('./forced-panel-update')).pipe(switchMap((m) => m.mockPanelUpdate()));
  }

  // For the list of system updates

  getHardbModelName(): string {
    // Notifications about panels carry the same string as their modelName.
    return 'ResidentialBreakerPanel';
  }

  getAllHardbModels(): Panel[] {
    return this.panels.values();
  }

  loadAllHardbModels(): Promise<unknown> {
    return this.session.loadResidentialBreakerPanelsAndBreakers();
  }

  hardbModelHasActiveUpdate(panel: Panel): boolean {
    return this.isPanelUpdating(panel);
  }

  async parseHardbModelUpdateContext(panel: Panel): Promise<FirmwareUpdateContext> {
    return new FirmwareUpdateContext({
      device: panel,
      modelId: panel.id,
      modelName: this.getHardbModelName(),
      isCloudOtaEnabled: true,
      // Looked up on each call, so it follows changes to this record, while the version on offer
      // below is worked out once, when the context is built.
      isConnectedDelegate: () => !!panel.online,
      versionContext: FirmwareVersionContext.fromResidentialBreakerPanel(panel, this.getPanelUpdateVersion(panel)),
    });
  }

  triggerHardbModelUpdate(panel: Panel): Promise<unknown> {
    return this.updatePanelById(panel.id);
  }

  forceHardbModelFirmwareCheck(panel: Panel): Promise<unknown> {
    return this.forceFirmwareCheckByPanelId(panel.id);
  }

  // Events

  /** The newest hundred of the chosen residence, or of one of its panels. */
  async loadFeedItems(panelId?: string): Promise<ResidentialFeedItem[]> {
    // Without a panel id the filter is for the whole residence.
    const filter = (await import('../models/feed')).getResidentialFeedEventFilter(panelId);
    const items = await cloudCall(
      this.residenceApi.getResidentialFeedItems(this.session.preferredResidenceId!, filter),
    );
    // The items are stored in the session as well, so the result and the table come from the same
    // load.
    return this.session.residentialFeedItems.upsertMany(items);
  }

  async loadGroupedFeedItemsForPanel(panelId?: string): Promise<LoadCenterFeedGrouping[]> {
    return (await import('../models/feed')).createFeedGroupingsByDay(await this.loadFeedItems(panelId));
  }

  // Dialogs that other features show too

  async showBreakerReplacementConfirmationDialog(name: string): Promise<boolean> {
    return (await this.dialogs()).showBreakerReplacementConfirmationDialog(name);
  }

  async setKwhWithPrompt(): Promise<KwhPromptResult> {
    return (await this.dialogs()).setKwhWithPrompt();
  }
}

function pick<T extends object>(record: T, keys: (keyof T)[]): Partial<T> {
  // A field that the record lacks becomes a key with the value undefined, which JSON leaves out of
  // the body. To clear a field in the cloud it therefore has to hold null or another real value.
  return Object.fromEntries(keys.map((key) => [key, record[key]])) as Partial<T>;
}
