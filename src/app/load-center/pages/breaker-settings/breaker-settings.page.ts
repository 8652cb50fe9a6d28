/*
 * Runs the settings page of one breaker and serves as the shared context for the components inside
 * it. Readings and state come from the live session row, while the person's edits lie over it and
 * are sent together on save; energy intake and the trip order go out at once instead. Saving,
 * going back and deleting share one page action, and tripping has its own. Two effects react to
 * the row: one leaves the page when the breaker is gone and no action runs, the other forgets a
 * trip order once the breaker reports the trip. Each visit has to begin with a reset of edits and
 * trip flag.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../core/util/async';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { refusal } from '../../../core/util/errors';
import { BreakerPositionAssignmentWizardUtilityService } from '../../../load-center-setup/services/breaker-position-assignment-wizard-utility.service';
import { CloudPanelBreakers } from '../../../load-center-setup/services/panel-breakers';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { RealTimeDiagnosticsModalService } from '../../../ui/modals/real-time-diagnostics-modal.service';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { branchTypeChoices, positionChoices } from '../../components/breaker-choices';
import { ChoiceFieldComponent } from '../../components/choice-field.component';
import { LoadCenterVirtualBreakerSettingsComponent } from '../../components/load-center-virtual-breaker-settings.component';
import { PanelOfflineCardComponent } from '../../components/panel-offline-card.component';
import { SwitchRowComponent } from '../../components/switch-row.component';
import { BreakerSlotType, getVirtualBreakerModel } from '../../models/breaker';
import { getDisplayableBreakersFromList } from '../../models/breaker-groups';
import { getBreakerPositionOptions, getNameAtPosition } from '../../models/breaker-positions';
import { BreakerBranchType } from '../../models/breaker-types';
import { EnergyGraphValueType, energyValueText } from '../../models/energy-graph';
import { sanitizePanelSize } from '../../models/panel';
import { ResidentialBreakerContext } from '../../models/residential-breaker-context';
import { LoadCenterBreakerHasErrorPipe } from '../../pipes/load-center-breaker-has-error.pipe';
import { LoadCenterBreakerStatusPipe } from '../../pipes/load-center-breaker-status.pipe';
import { LoadCenterDialogsService } from '../../services/load-center-dialogs.service';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { PanelPage } from '../panel-page';
import { BreakerEdit } from './breaker-edit';
import { BreakerFirmwareComponent } from './breaker-firmware.component';
import { BreakerPage } from './breaker-page';
import { BreakerPairingComponent } from './breaker-pairing.component';
import { BreakerTriggersComponent } from './breaker-triggers.component';
import { BreakerUsageComponent } from './breaker-usage.component';
import { IdentifyButtonComponent } from './identify-button.component';

/** One breaker: what it reports, always from its live row, and what the person can change and order. */
@Component({
  selector: 'app-load-center-panel-breaker-settings',
  templateUrl: './breaker-settings.page.html',
  styleUrls: ['../settings-form.scss', './breaker-settings.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [{ provide: BreakerPage, useExisting: forwardRef(() => LoadCenterPanelBreakerSettingsPage) }],
  imports: [
    BlurOnEnterKeyDirective,
    BreakerFirmwareComponent,
    BreakerPairingComponent,
    BreakerTriggersComponent,
    BreakerUsageComponent,
    ChoiceFieldComponent,
    FlexOverlayComponent,
    IdentifyButtonComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonLabel,
    IonSegment,
    IonSegmentButton,
    LoadCenterBreakerHasErrorPipe,
    LoadCenterBreakerStatusPipe,
    LoadCenterVirtualBreakerSettingsComponent,
    NgTemplateOutlet,
    PageHeaderComponent,
    PanelOfflineCardComponent,
    SwitchRowComponent,
    TranslatePipe,
  ],
})
export class LoadCenterPanelBreakerSettingsPage extends PanelPage implements BreakerPage {
  private readonly manager = inject(LoadCenterManagerService);
  private readonly panelDialogs = inject(LoadCenterDialogsService);
  private readonly assignmentWizard = inject(BreakerPositionAssignmentWizardUtilityService);
  private readonly behindOverlay = waitingOverlay();
  private readonly translate = injectTranslate();
  protected readonly account = inject(AccountManagerService);
  protected readonly diagnostics = inject(RealTimeDiagnosticsModalService);

  readonly breakerId = input('');
  /** Never one of another panel, whatever the address says, and none once the panel was deleted. */
  readonly breaker = computed(() => {
    // The id alone is not enough: a row found under it counts only if it names this page's panel
    // and that panel still exists. All that follows reads the breaker through this check, so
    // undefined is a normal value here.
    const row = this.session.residentialBreakers.get(this.breakerId());
    return this.panel() && row?.residentialBreakerPanelId === this.panelId() ? row : undefined;
  });

  protected readonly SlotType = BreakerSlotType;
  protected readonly noBranchType = BreakerBranchType.NONE;
  /**
   * This and the edit below receive the signal itself, not its present value, so they follow the
   * row. Fields initialize from top to bottom, so the breaker has to be declared above them.
   */
  protected readonly context = new ResidentialBreakerContext(this.breaker);
  protected readonly edit = new BreakerEdit(this.breaker);
  protected readonly action = pageAction();
  /**
   * Kept apart from the other action, so each has its own busy state. The effect that leaves the
   * page waits for both.
   */
  protected readonly tripping = pageAction();
  protected readonly showsUsage = signal(false);
  /**
   * Saved by itself as soon as it is chosen. It is no part of the edit, so it neither counts as an
   * unsaved change nor waits for the save button.
   */
  protected readonly energyIntake = new ChoiceEdit(
    () => !!this.breaker()?.energyIntake,
    (energyIntake) => this.manager.patchBreakerById(this.breakerId(), { energyIntake }),
  );

  protected readonly positionOptions = computed(() => {
    // The options are built from the breakers as cached, not from the edit, so an unsaved move
    // does not alter them.
    const breakers = getDisplayableBreakersFromList(this.manager.getCachedBreakersByPanelId(this.panelId()));
    return getBreakerPositionOptions(sanitizePanelSize(this.panel()?.panelSize), breakers);
  });
  protected readonly positions = computed(() => positionChoices(this.positionOptions()));
  protected readonly branchTypes = computed(() => branchTypeChoices(this.translate, this.edit.breaker()?.branchType));

  /** A current keeps its place when it falls to zero, so that nothing below it moves under the person's finger. */
  protected readonly readings = computed(() => {
    // A single-pole breaker with a rating of 0 shows current and poles. A dipole one rated 20
    // shows all four rows, including a second current of 0, because that row depends on the
    // breaker's kind and not on its value.
    const { current, current2, poles, rating, isDipole } = this.context;
    return [
      { label: 'ELECTRICAL_CURRENT', value: current, isShown: true },
      { label: 'ELECTRICAL_POLES', value: poles, isShown: poles > 0 },
      { label: 'ELECTRICAL_CURRENT_2', value: current2, isShown: isDipole },
      { label: 'ELECTRICAL_RATING', value: rating, isShown: rating > 0 },
    ]
      .filter(({ isShown }) => isShown)
      .map(({ label, value }) => ({ label, value: energyValueText(value, EnergyGraphValueType.RAW) }));
  });

  /** An order for a hub that is away would wait in the cloud, and trip the breaker when nobody expects it. */
  private readonly takesOrders = computed(() => !!this.panel()?.online && !this.manager.isPanelUpdating(this.panel()));
  /** On this visit, until the breaker reports it. Its row may keep `remoteTrip` long after it was switched on again. */
  private readonly didOrderTrip = signal(false);
  /**
   * An order blocks another only while both the local flag and the row's `remoteTrip` are set. If
   * a request fails and the row never gets `remoteTrip`, the flag alone does not block a new
   * attempt.
   */
  protected readonly canTrip = computed(() => {
    const isOnItsWay = this.didOrderTrip() && !!this.breaker()?.remoteTrip;
    return !!this.breaker() && this.takesOrders() && !this.context.hasTrippedState && !isOnItsWay;
  });

  /** Deleted here or elsewhere, or never one of this panel. */
  private readonly isGone = computed(() => this.load.isLoaded && !!this.panel() && !this.breaker());

  constructor() {
    super();
    // A running action postpones leaving, so the page is not pulled away during a save or a trip
    // order. The call is untracked, so that signals read while navigating do not become triggers
    // of this effect.
    effect(() => {
      if (this.isGone() && !this.action.isBusy() && !this.tripping.isBusy()) untracked(() => void this.leave());
    });
    // Without this reset, a breaker that tripped on order and was switched on again could not be
    // tripped a second time on the same visit, as long as its row keeps `remoteTrip`.
    effect(() => {
      if (this.context.hasTrippedState) this.didOrderTrip.set(false);
    });
  }

  /**
   * The panel is loaded after the dialog closes. If the failure came from the breaker having been
   * removed, its row then disappears and the effect in the constructor leaves the page.
   */
  override async reportFailure(error: unknown): Promise<void> {
    await this.panelDialogs.showGenericBreakerSaveErrorDialog(error);
    // The cloud announces no removed breaker.
    await regardless(this.session.loadBreakerPanelInfoById(this.panelId()));
  }

  async leave(): Promise<boolean> {
    // A save or an effect may finish after the person has gone elsewhere; navigating then would
    // pull them off another page.
    if (!this.isShown) return false;
    return this.assignmentWizard.isActive
      ? this.assignmentWizard.navigateBackToUnPositionedBreakers()
      : this.navigation.navigateBack(['/load-center/panel-breakers', this.panelId()]);
  }

  protected initialize(): void {
    // The edit stores bare values without the breaker they were meant for. Anything left from an
    // earlier visit would be laid over the row shown next.
    this.edit.clear();
    this.didOrderTrip.set(false);
    // Focus is set only for a row that passed the panel check; an id of another panel gets none.
    void this.load.run(
      () => this.loadPanel(),
      () => this.breaker() && this.session.residentialBreakers.setFocusByKey(this.breakerId()),
    );
  }

  protected move(position: number): void {
    // Position and name change in one step, starting from the edited name and not the saved one.
    // Moving from 3 to 5 and back to 3 leaves no position change, as the edit drops values that
    // equal the row.
    this.edit.set({ position, name: getNameAtPosition(this.translate, this.edit.breaker()!.name, position) });
  }

  protected setPoles(poles: number): void {
    // The model of a virtual breaker depends on its pole count, so the two are set together and
    // reach the cloud in the same request.
    this.edit.set({ poles, model: getVirtualBreakerModel(poles) });
  }

  protected setEnergyIntake(isOn: boolean): Promise<void> {
    return this.orReport(this.energyIntake.choose(isOn));
  }

  protected back(): Promise<void> {
    // Without changes the work yields true at once and the page is left; otherwise the answer to
    // the question decides.
    return this.runAndLeave(
      async () => !this.edit.hasChanges() || this.panelDialogs.showDiscardChangesConfirmationDialog(),
    );
  }

  protected save(): Promise<void> {
    return this.runAndLeave(async () => {
      // Taken once, before any request. The computed changes shrink as the live row takes over
      // saved values, so reading them later could lose part of what must be sent.
      const [edited, changes] = [this.edit.breaker()!, this.edit.changes()];
      // A new pole count is handled like a move, because the occupants are determined from the
      // whole edited breaker and not from its position alone.
      const isMove = 'position' in changes || 'poles' in changes;
      const breakers = new CloudPanelBreakers(this.manager, this.panel()!);
      const occupants = isMove ? breakers.getOccupants(edited) : [];
      if (!(await this.panelDialogs.confirmDisplacing(occupants))) return false;
      // Set only after the person agreed, and before the first request. If a later request fails,
      // position and poles still count as changes, so the next save sends them again and looks for
      // occupants again.
      if (isMove) this.edit.beginMove();
      await this.behindOverlay(async () => {
        // With name, poles and position 7 changed, the first request carries name and poles, the
        // second only position 7. A change of poles alone skips the second but still clears the
        // occupants. These come last, so they keep their places if an earlier request fails.
        const { position, ...others } = changes;
        if (Object.keys(others).length) await this.manager.patchBreakerById(edited.id, others);
        if (position !== undefined) await breakers.patchPlacedBreaker(edited, { position });
        await breakers.clearBreakerPositions(occupants);
      });
      return true;
    });
  }

  /** Of a composite this frees the halves. The page leaves by itself once its breaker is gone. */
  protected deleteBreaker(): Promise<void> {
    // No step here leaves the page. After the reload the row is missing, and the effect in the
    // constructor navigates once the action is no longer busy.
    const remove = async () => {
      await this.manager.removeBreakerById(this.breakerId());
      await regardless(this.session.loadResidentialBreakerPanelsAndBreakers());
    };
    return this.action.runCovered(remove, {
      confirm: () => this.panelDialogs.showDeleteBreakerConfirmationDialog(),
      failed: (error) => void this.reportFailure(error),
    });
  }

  /** One question, one order, never repeated. Only the breaker's own report shows it as tripped. */
  protected onTripBreaker(): Promise<void> {
    return this.tripping.run(
      async (left) => {
        // The signal tells that the page was left while the question was open; a yes given then
        // sends nothing.
        if (!(await this.panelDialogs.showTripBreakerConfirmationDialog()) || left.aborted) return;
        // The question may have stood open for a while.
        if (!this.takesOrders()) {
          // Thrown so that it reaches the person through the failure handler. A panel that is
          // online but takes no orders is updating, hence the two texts.
          throw refusal(this.translate(this.panel()?.online ? 'UPDATING_FIRMWARE' : 'LOAD_CENTER_IS_OFFLINE'));
        }
        // The panel does take orders at this point, so what remains is a breaker that is gone, has
        // already tripped, or has an order on its way. None of these needs a message.
        if (!this.canTrip()) return;
        // Set ahead of the request, because the row may report `remoteTrip` before the answer
        // arrives, and the order has to count as pending from then on.
        this.didOrderTrip.set(true);
        await this.manager.setBreakerRemoteTripStateById(this.breakerId(), true);
      },
      { failed: (error) => this.reportFailure(error) },
    );
  }

  /**
   * The work resolves to whether the page may be left: false, as after a declined question, keeps
   * it open with its edits, and a rejection is reported instead.
   */
  private runAndLeave(work: () => Promise<boolean>): Promise<void> {
    return this.action.run(work, {
      done: (isDone) => isDone && this.leave(),
      failed: (error) => void this.reportFailure(error),
    });
  }
}
