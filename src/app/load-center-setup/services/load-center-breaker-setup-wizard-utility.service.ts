/*
 * Keeps the state of one running add-breakers wizard in signals and moves the app into and out of
 * its pages. A start records the panel and the source, gives the setup service its API, and then
 * opens the discovery page. Loading a breaker replaces the context, the copy and the pairing
 * together. Setters then change the copy or the pairing, and the neighbours, the moved composite
 * and the occupants are computed from them and from the setup service's breakers. Saving hands the
 * copy and those computed values to the setup service, which does the writing.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { injectLater } from '../../core/inject-later';
import { getLoggerForName } from '../../core/util/logging';
import { EnrollmentStartupFlowRouterService } from '../../enrollment/services/enrollment-startup-flow-router.service';
import { getNameAtPosition } from '../../load-center/models/breaker-positions';
import { BreakerConfigurationContext, BreakerGroupCategory } from '../../load-center/models/breaker-setup';
import {
  BreakerBranchType,
  getBreakerBranchTypeLabel,
  sanitizeBreakerBranchType,
} from '../../load-center/models/breaker-types';
import { isBreakerUpdating } from '../../load-center/models/breaker-update';
import { isPanelInBootloaderMode } from '../../load-center/models/panel';
import { createVirtualBreakerId, isVirtualBreakerTemplate } from '../../load-center/models/virtual-breakers';
import { AppSessionService } from '../../session/app-session.service';
import { WizardEndService } from '../../ui/back/wizard-end.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { injectTranslate } from '../../ui/language/inject-translate';
import { getAdjacentHalves, getCompositeAround } from '../models/breaker-setup';
import {
  BreakerSetupExitCode as ExitCode,
  BreakerSetupSourceContext as Source,
  breakerWizardPage,
  setupPage,
} from '../models/enrollment-flow';
import { BreakerSetupApi } from './breaker-setup-api';
import { LoadCenterEnrollmentUtilityService } from './load-center-enrollment-utility.service';

const logger = getLoggerForName('LoadCenterBreakerSetupWizardUtilityService');

const MOCK_PANEL_ID = 'MOCK-BREAKER-SETUP-WIZARD-PANEL-00001';
/**
 * These are the members that the setters below can change. The check for unsaved changes compares
 * just these, so a further editable member has to be added here too.
 */
const EDITED_MEMBERS = ['name', 'position', 'branchType', 'hwVersion', 'poles'] as const;
/**
 * Stands in wherever no breaker is loaded or found. It is shared, which works because edits build
 * a new object and leave this one as it is.
 */
const noBreaker: ResidentialBreaker = { id: '', residentialBreakerPanelId: '', name: '', position: 0, poles: 0 };

/** The add-breakers wizard: who started it, and the breaker that is being set up, which is edited on a copy. */
@Injectable({ providedIn: 'root' })
export class LoadCenterBreakerSetupWizardUtilityService {
  private readonly navigation = inject(NavController);
  private readonly wizardEnd = inject(WizardEndService);
  private readonly session = inject(AppSessionService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly flows = inject(EnrollmentStartupFlowRouterService);
  private readonly translate = injectTranslate();
  /**
   * The module is imported on demand, and just the two enrollment starts wait for it.
   */
  private readonly enrollmentApi = injectLater(() =>
    import('./load-center-composite-enrollment-api.service').then((m) => m.LoadCenterCompositeEnrollmentApiService),
  );

  private readonly start = signal({ panelId: '', source: Source.STANDARD });
  /**
   * This initializer already calls the setup service, so the field has to stay below the injected
   * ones.
   */
  private readonly context = signal(this.setup.createBreakerConfigurationContextFromBreakerId(''));
  /** The breaker as the form first showed it, but at its stored position. */
  private readonly unedited = signal(noBreaker);
  /**
   * Replace this object, don't mutate it: a signal tells its dependents about a new reference, and
   * the computed values below would otherwise go stale.
   */
  private readonly copy = signal(noBreaker);
  private readonly pairing = signal({ isWanted: true, halfId: '' });
  /** A second try at a pairing must not make a second composite. */
  private compositeId = '';
  /**
   * Holds for one form of the same breaker. Loading any breaker afresh clears it.
   */
  private keepsEdits = false;

  /**
   * Follows the position chosen in the form, not the stored one, so the list changes while the
   * person picks a place. It is empty for a breaker that is no metering accessory.
   */
  private readonly neighbours = computed(() => {
    const others = this.setup.breakers.filter(({ id }) => id !== this.breakerId);
    return this.breakerIsMeteringAccessory ? getAdjacentHalves(this.setup.panelSize, others, this.breakerPosition) : [];
  });
  /** A half that was paired on an earlier visit of its page doesn't move alone. */
  private readonly movedComposite = computed(() =>
    this.breakerPosition === this.unedited().position
      ? undefined
      : getCompositeAround(this.copy(), this.setup.breakers.values()),
  );
  /**
   * When a paired half moves, the whole composite is checked, since it takes its other half along
   * to the new place.
   */
  private readonly occupants = computed(() => this.setup.getOccupants(this.movedComposite() ?? this.copy()));

  // Into the wizard and out of it

  get panelId(): string {
    return this.start().panelId;
  }

  get sourceContext(): Source {
    return this.start().source;
  }

  get hasEnrollmentSourceContext(): boolean {
    return this.sourceContext !== Source.STANDARD;
  }

  /** Opens the search for new breakers of a panel in the cloud. */
  startStandardBreakerSetupWizard(panelId: string): Promise<boolean> {
    return this.startBreakerSetupWizard(panelId, Source.STANDARD);
  }

  /** The same, but a hub that can't search yet is offered its update instead. */
  async startBreakerSetupWizardWithSafeGuards(panelId: string): Promise<boolean> {
    // Declining the update resolves to false and leaves the person on the current page.
    if (!isPanelInBootloaderMode(this.session.residentialBreakerPanels.get(panelId))) {
      return this.startStandardBreakerSetupWizard(panelId);
    }
    const wantsUpdate = await this.alerts.showLoadCenterBootloaderModeCriticalUpdateConfirmation();
    return wantsUpdate && this.navigation.navigateForward('/system-updates');
  }

  /** For the hub that the phone is connected to. */
  async startEnrollmentBreakerSetupWizard(): Promise<boolean> {
    // The panel id is read before the wait for the API module, because arguments are evaluated
    // from left to right.
    return this.startBreakerSetupWizard(this.setup.cachedPanelId, Source.ENROLLMENT, await this.enrollmentApi());
  }

  /** A hub that knows all its breakers needs no discovery. */
  openEnrollmentBreakerSteps(hasDiscoveredBreakers: boolean): Promise<boolean> {
    return hasDiscoveredBreakers
      ? this.navigation.navigateForward(setupPage('breaker-setup-complete'))
      : this.startEnrollmentBreakerSetupWizard();
  }

  async startMockEnrollmentBreakerSetupWizard(): Promise<boolean> {
    this.begin(MOCK_PANEL_ID, Source.MOCK_ENROLLMENT, await this.enrollmentApi());
    return this.flows.startMockLoadCenterWizard(breakerWizardPage(`breaker-discovery/${MOCK_PANEL_ID}`));
  }

  /** An address that was opened by itself, such as after a reload, means that panel in the cloud. */
  resumeForPanelId(panelId: string): void {
    // An enrollment start for the same panel is kept, because beginning again as STANDARD would
    // take its API away. After an enrollment start for panel A, resuming A changes nothing, while
    // resuming B begins B as STANDARD.
    if (panelId !== this.panelId || !this.hasEnrollmentSourceContext) this.begin(panelId, Source.STANDARD);
  }

  /**
   * The exit code matters just for ENROLLMENT. The other sources have one way out each.
   */
  async navigateBackToSourceContext(exitCode = ExitCode.SUCCESS): Promise<boolean> {
    // The id is empty until a wizard has begun, so there is no panel page to build a route for.
    if (!this.panelId) {
      logger.warn('the wizard has no panel to return to');
      return this.navigation.navigateBack('/landing-tabs/devices');
    }
    switch (this.sourceContext) {
      case Source.STANDARD:
        this.wizardEnd.end();
        return this.navigation.navigateForward(['/load-center/panel-breakers', this.panelId]);
      case Source.MOCK_ENROLLMENT:
        return this.navigation.navigateBack('/development/dashboard');
      case Source.ENROLLMENT:
        // Success goes on to the panel view and a skipped discovery goes on to the network choice.
        // Any other code goes back to the Wi-Fi settings page.
        if (exitCode === ExitCode.SUCCESS) return this.navigation.navigateForward(setupPage('panel-view'));
        return exitCode === ExitCode.ERROR_DISCOVERY_SKIPPED
          ? this.navigation.navigateForward(setupPage('wifi-ethernet-fork'))
          : this.navigation.navigateBack(setupPage('open-wifi-settings'));
    }
  }

  // The breaker that is being set up

  initializeBreakerSetupContextFromIterator(index: number | string): void {
    // The sync has to come before the context is created, because the index is looked up in the
    // setup service's breakers. An enrollment keeps the breakers it already has there.
    if (!this.hasEnrollmentSourceContext) this.setup.syncToSessionBreakers();
    this.overwriteBreakerSetupContext(this.setup.createBreakerConfigurationContext(index));
  }

  /**
   * If saving breaker "b1" fails and its edits are kept, the next call for "b1" only clears the
   * flag, so the copy, the pairing and the composite id all survive. A second call for "b1", or a
   * call for another id, loads from the store again.
   */
  initializeBreakerSetupContextFromBreakerId(breakerId: string): void {
    if (this.keepsEdits && breakerId === this.breakerId) this.keepsEdits = false;
    else this.overwriteBreakerSetupContext(this.setup.createBreakerConfigurationContextFromBreakerId(breakerId));
  }

  /** After a failed save: the next form for this breaker shows what was typed. */
  keepEditsForNextForm(): void {
    this.keepsEdits = true;
  }

  get breakerId(): string {
    return this.context().breakerId;
  }

  get iteratorIndex(): number {
    return this.context().iteratorIndex;
  }

  get hasNextIteratorIndex(): boolean {
    return this.setup.hasBreakerIdForIteratorIndex(this.iteratorIndex + 1);
  }

  get categoryIndex(): number {
    return this.context().groupCategoryIndex;
  }

  get categorySetupCount(): number {
    return this.setup.getBreakerSetupCountByCategory(this.context().groupCategory);
  }

  get breakerPositionOptions(): BreakerConfigurationContext['positionOptions'] {
    return this.context().positionOptions;
  }

  get breakerIsMeteringAccessory(): boolean {
    return this.context().groupCategory === BreakerGroupCategory.METERING_ACCESSORY;
  }

  get targetBreaker(): ResidentialBreaker {
    return this.copy();
  }

  /**
   * Looks up the record in the setup service at each call, so it can differ from the unedited
   * snapshot that was taken when the form was loaded.
   */
  get breakerOriginal(): ResidentialBreaker | undefined {
    return this.setup.breakers.get(this.breakerId);
  }

  get isMissingBreakerModel(): boolean {
    return !this.context().breakerExists;
  }

  /** It was made for an empty position, and the panel doesn't hold it yet. */
  get isNewBreaker(): boolean {
    return isVirtualBreakerTemplate(this.breakerOriginal);
  }

  get isBreakerUpdateActive(): boolean {
    return isBreakerUpdating(this.breakerOriginal);
  }

  get canBreakerModelStateBeMutated(): boolean {
    return !this.isMissingBreakerModel && !this.isBreakerUpdateActive;
  }

  /**
   * A new breaker is left out because the panel doesn't hold it yet, so there is nothing there
   * that could blink.
   */
  get canIdentifyBreaker(): boolean {
    return this.canBreakerModelStateBeMutated && !this.isNewBreaker;
  }

  get isBreakerIdentifyActive(): boolean {
    return !!this.breakerOriginal?.blinkLED;
  }

  /**
   * A proposed name alone doesn't count, as the unedited breaker carries it too. A proposed
   * position does: stored at 0 and first shown at 5, the breaker has unsaved changes before
   * anything is typed.
   */
  get targetBreakerHasUnsavedChanges(): boolean {
    return EDITED_MEMBERS.some((member) => this.copy()[member] !== this.unedited()[member]);
  }

  /** Who would lose their position to the breaker. */
  get overlappedBreakers(): ResidentialBreaker[] {
    return this.occupants();
  }

  get selectedPositionIsAlreadyTaken(): boolean {
    return this.occupants().length > 0;
  }

  /** Two poles can displace two breakers. */
  get overlappedBreakerName(): string {
    return this.occupants()
      .map(({ name }) => name)
      .filter(Boolean)
      .join(', ');
  }

  get breakerName(): string {
    return this.copy().name;
  }

  set breakerName(name: string) {
    this.edit({ name });
  }

  get breakerPoles(): number {
    return this.copy().poles ?? 0;
  }

  set breakerPoles(poles: number) {
    this.edit({ poles });
  }

  get breakerHardwareType(): string {
    return this.copy().hwVersion ?? '';
  }

  set breakerHardwareType(hwVersion: string) {
    this.edit({ hwVersion });
  }

  get breakerBranchType(): string {
    return this.copy().branchType ?? '';
  }

  /** Names the breaker too. */
  set breakerBranchType(value: string) {
    // Choosing a type replaces a name that was typed before it, while a name typed afterwards
    // stays.
    const branchType = sanitizeBreakerBranchType(value);
    this.edit({ branchType, name: this.proposeName(branchType, this.breakerPosition) });
  }

  get breakerPosition(): number {
    return this.copy().position;
  }

  set breakerPosition(position: number) {
    // Name and position change in one edit, so no computed value sees the new place with the old
    // name.
    this.edit({ position, name: getNameAtPosition(this.translate, this.breakerName, position) });
  }

  get adjacentMeteringAccessories(): ResidentialBreaker[] {
    return this.neighbours();
  }

  /** The chosen half while it is a neighbour, else the first neighbour. */
  get pairedMeteringAccessoryId(): string {
    const ids = this.neighbours().map(({ id }) => id);
    // With neighbours b and c and c chosen, this gives c. If a move leaves only d as a neighbour,
    // it gives d, but the choice of c stays stored and counts again after moving back. Without
    // neighbours it is empty.
    return ids.find((id) => id === this.pairing().halfId) ?? ids[0] ?? '';
  }

  set pairedMeteringAccessoryId(halfId: string) {
    this.pairing.update((pairing) => ({ ...pairing, halfId }));
  }

  get applyMeteringAccessoryPairing(): boolean {
    return this.pairing().isWanted;
  }

  set applyMeteringAccessoryPairing(isWanted: boolean) {
    this.pairing.update((pairing) => ({ ...pairing, isWanted }));
  }

  get willPairWithTargetMeteringAccessoryId(): boolean {
    const halves = [this.breakerId, this.pairedMeteringAccessoryId];
    return (
      this.applyMeteringAccessoryPairing && halves.every((id) => this.setup.canPairBreakerIdAsMeteringAccessory(id))
    );
  }

  /**
   * Writes nothing for a breaker that is missing or being updated, which skips it. Nobody loses a position to one that
   * could not be stored.
   */
  async performBreakerSetupApplyActions(): Promise<void> {
    if (!this.canBreakerModelStateBeMutated) return logger.warn(`breaker "${this.breakerId}" is skipped`);
    // All of this is read before the first write, because the writes can change the stored
    // breakers that the composite and the occupants are computed from.
    const [breaker, composite, occupants] = [this.copy(), this.movedComposite(), this.occupants()];
    // This is false or undefined when no pairing is wanted or possible, or when the other half
    // isn't found, and the last step is then left out.
    const partner =
      this.willPairWithTargetMeteringAccessoryId && this.setup.breakers.get(this.pairedMeteringAccessoryId);
    const { name, position, branchType } = breaker;
    // A rejected write here ends the method, so the composite, the occupants and the pairing stay
    // untouched. Saving also turns off the identify light.
    await this.setup.patchPlacedBreaker(breaker, { blinkLED: false, name, position, branchType });
    if (composite) await this.setup.patchPlacedBreaker(composite, { position: composite.position });
    await this.setup.clearBreakerPositions(occupants);
    // Pairing comes last, once both the breaker's own place and the displaced breakers are
    // settled. A retry passes the same composite id as long as the edits were kept.
    if (partner) await this.setup.combineHsbmaPhysicalAssetsUsingSetupApi(breaker, partner, this.compositeId);
  }

  /** A virtual breaker is written whole. */
  async saveVirtualBreaker(): Promise<void> {
    // The occupants are taken before the write for the same reason as in
    // performBreakerSetupApplyActions, and are cleared only once the write has succeeded.
    const [breaker, occupants] = [this.copy(), this.occupants()];
    if (this.isNewBreaker) await this.setup.createBreakerById(breaker.id, breaker);
    else await this.setup.patchBreakerById(breaker.id, { ...breaker, blinkLED: false });
    await this.setup.clearBreakerPositions(occupants);
  }

  performBreakerDeletionActions(): Promise<void> {
    return this.setup.removeBreakerFromCurrentPanelSetup(this.breakerId, this.canIdentifyBreaker);
  }

  async setBreakerIdentifyActive(isActive: boolean): Promise<void> {
    // For a breaker that is missing, updating or new, the request is dropped without an error.
    if (this.canIdentifyBreaker) await this.setup.setBreakerIdentifyStateById(this.breakerId, isActive);
  }

  private startBreakerSetupWizard(panelId: string, source: Source, api?: BreakerSetupApi): Promise<boolean> {
    // The state has to be set before the page opens, so that resuming this panel there finds a
    // matching start and keeps an enrollment.
    this.begin(panelId, source, api);
    return this.navigation.navigateForward([breakerWizardPage('breaker-discovery'), panelId]);
  }

  private begin(panelId: string, source: Source, api?: BreakerSetupApi): void {
    this.start.set({ panelId, source });
    // Breakers listed for another panel must not be walked through under this one. Starting again
    // on the cached panel keeps its list.
    if (panelId !== this.setup.cachedPanelId) this.setup.initializeBreakerSetupIterator([]);
    // STANDARD starts come without an API and pass undefined here, which also replaces the one an
    // earlier enrollment assigned.
    this.setup.assignBreakerSetupApi(api);
  }

  private overwriteBreakerSetupContext(context: BreakerConfigurationContext): void {
    this.keepsEdits = false;
    // Each fresh load gets a new id, so two different pairings don't share a composite.
    this.compositeId = createVirtualBreakerId(this.setup.cachedPanelId);
    // The context must be set before breakerOriginal is read below, since that getter takes the
    // breaker's id from it.
    this.context.set(context);
    this.pairing.set({ isWanted: true, halfId: '' });
    const stored = this.breakerOriginal ?? noBreaker;
    const branchType = sanitizeBreakerBranchType(stored.branchType);
    const position = context.positionInitializer;
    // The name is proposed for the position that the form will show, while the position itself
    // stays the stored one. A nameless breaker without a type, stored at 0 and shown at 5, gets
    // the numbered name for 5.
    this.unedited.set({ ...stored, branchType, name: stored.name || this.proposeName(branchType, position) });
    this.copy.set(this.unedited());
    // The setter works on the name in the copy, so the copy has to be filled first. Going through
    // it changes the copy alone and leaves the unedited position for comparison.
    if (position !== stored.position) this.breakerPosition = position;
  }

  /** What is on the circuit, in the person's language, or else the breaker's place. */
  private proposeName(branchType: string | undefined, position: number): string {
    // A missing or empty type is treated like NONE and gives the numbered name.
    return !branchType || branchType === BreakerBranchType.NONE
      ? this.translate('BREAKER_NUMBER', { position })
      : getBreakerBranchTypeLabel(branchType, this.translate);
  }

  private edit(changes: Partial<ResidentialBreaker>): void {
    this.copy.update((breaker) => ({ ...breaker, ...changes }));
  }
}
