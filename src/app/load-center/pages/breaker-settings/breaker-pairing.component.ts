/*
 * Lets the person pick a second metering half and a place beside the first, then has the cloud
 * combine the two. The choices form a chain of signals: the panel's orphan halves give the
 * partners, the chosen partner resets or keeps the position, and both together give the partner
 * that enables the button. Applying it first asks about breakers that would be displaced, then
 * sends the request behind a waiting overlay. The id of the planned composite outlives a failed
 * try, so a repeat can find out whether the earlier one succeeded after all. The page is left only
 * after a completed pairing.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreaker } from '../../../cloud/models/residential-breaker';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../load-center-setup/services/load-center-breaker-setup-wizard-utility.service';
import { CloudPanelBreakers } from '../../../load-center-setup/services/panel-breakers';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { Choice, ChoiceFieldComponent, plainChoices } from '../../components/choice-field.component';
import { getAdjacentPanelPositions, isValidPanelPosition, sanitizePanelSize } from '../../models/panel';
import { createVirtualCompositeBreaker } from '../../models/virtual-breakers';
import { LoadCenterDialogsService } from '../../services/load-center-dialogs.service';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { BreakerPage } from './breaker-page';
import { IdentifyButtonComponent } from './identify-button.component';

/** The choice that was made while it is on offer, else the first. */
const keepOrFirst = <T>(choices: Choice<T>[], chosen?: T): T | undefined =>
  (choices.find(({ value }) => value === chosen) ?? choices.at(0))?.value;

/** Joins a detached metering half with another to one two-pole breaker. */
@Component({
  selector: 'app-breaker-pairing',
  template: `
    <div class="form">
      @if (partners().length) {
        <h2>{{ 'METERING_ACCESSORY_GROUP' | translate }}</h2>
        <app-choice-field
          [label]="'LOAD_CENTER_SELECT_PAIRED_METERING_ACCESSORY' | translate"
          [choices]="partners()"
          [value]="partnerId()"
          (valueChange)="partnerId.set($event)"
        />
        <app-choice-field
          [label]="'LOAD_CENTER_SELECT_PAIRED_METERING_ACCESSORY_POSITION' | translate"
          [choices]="positions()"
          [value]="partnerPosition()"
          (valueChange)="partnerPosition.set($event)"
        />
        <ion-button color="app-green-base" [disabled]="!partner()" (click)="onCreateMeteringAccessoryGroup()">
          {{ 'LOAD_CENTER_APPLY_PAIRED_METERING_ACCESSORY' | translate }}
        </ion-button>
        <app-identify-button [breakerId]="half().id" [text]="'IDENTIFY_HSBMA' | translate" />
      } @else {
        <p>{{ 'LOAD_CENTER_SELECT_PAIRED_METERING_ACCESSORY_NONE_FOUND' | translate }}</p>
        <ion-button color="app-green-base" (click)="breakerSetup.startStandardBreakerSetupWizard(page.panelId())">
          {{ 'ENROLL_MORE_DEVICES' | translate }}
        </ion-button>
      }
    </div>
  `,
  styleUrl: '../settings-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, IdentifyButtonComponent, IonButton, TranslatePipe],
})
export class BreakerPairingComponent {
  protected readonly page = inject(BreakerPage);
  protected readonly breakerSetup = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly panelDialogs = inject(LoadCenterDialogsService);
  private readonly behindOverlay = waitingOverlay();
  private readonly action = pageAction();

  /** With the name and position that the page's fields hold. */
  readonly half = input.required<ResidentialBreaker>();

  /**
   * This breaker is an orphan half itself and has to be taken out, or it could be paired with
   * itself.
   */
  private readonly otherHalves = computed(() =>
    this.manager
      .getCachedBreakerGroupContextByPanelId(this.page.panelId())
      .orphanHsbmaBreakers.filter(({ id }) => id !== this.page.breakerId()),
  );
  protected readonly partners = computed(() =>
    this.otherHalves().map(({ id, name, position }) => ({ value: id, label: `${name} (${position})` })),
  );
  protected readonly positions = computed(() => {
    // The position comes from the input, so an unsaved move on the page already changes which
    // neighbours are offered. A position that is not valid for the panel size offers none, and
    // that keeps the button disabled.
    const [size, { position }] = [sanitizePanelSize(this.page.panel()?.panelSize), this.half()];
    return plainChoices(isValidPanelPosition(size, position) ? getAdjacentPanelPositions(size, position) : []);
  });
  protected readonly partnerId = linkedSignal<Choice<string>[], string | undefined>({
    source: this.partners,
    // The list is computed anew whenever the cached halves change. A choice that is still in it
    // survives; one that vanished gives way to the first entry, or to undefined in an empty list.
    computation: (partners, previous) => keepOrFirst(partners, previous?.value),
  });
  protected readonly partnerPosition = linkedSignal<string | undefined, number | undefined>({
    source: this.partnerId,
    // Only a change of partner runs this again. Reading the positions untracked keeps a move of
    // this half from silently picking another place: the old choice stays, and if it is no longer
    // adjacent, the partner becomes undefined until the person chooses again.
    computation: (_, previous) => keepOrFirst(untracked(this.positions), previous?.value),
  });

  /** A copy at the chosen position; nothing while that is not next to this half. */
  protected readonly partner = computed(() => {
    const row = this.otherHalves().find(({ id }) => id === this.partnerId());
    // The chosen position is looked up among those on offer now, since the stored choice may be
    // outdated.
    const position = this.positions().find(({ value }) => value === this.partnerPosition())?.value;
    return row && position ? { ...row, position } : undefined;
  });

  /** The same for all tries: one without an answer may have made the composite. */
  private compositeId?: string;

  protected onCreateMeteringAccessoryGroup(): Promise<void> {
    // Both halves are read once, at the tap, so a live update or another choice during the dialogs
    // does not change what gets paired. The assertion holds because the button is disabled without
    // a partner.
    return this.action.run(() => this.pair(this.half(), this.partner()!), {
      done: (isPaired) => isPaired && this.page.leave(),
      failed: (error) => void this.page.reportFailure(error),
    });
  }

  /**
   * Resolves to false only when the person declines to displace other breakers, which keeps the
   * page open. Failed requests reject and are reported.
   */
  private async pair(half: ResidentialBreaker, partner: ResidentialBreaker): Promise<boolean> {
    const panelId = this.page.panelId();
    // Shallow copies go in, so fields assigned on them do not reach the rows held by the signals.
    // A repeated try passes the id of the earlier one.
    const planned = createVirtualCompositeBreaker(panelId, { ...half }, { ...partner }, this.compositeId)!;
    // Built anew at each use, because the reload below may have replaced the panel since the
    // question was asked.
    const panelBreakers = () => new CloudPanelBreakers(this.manager, this.page.panel()!);
    if (!(await this.panelDialogs.confirmDisplacing(panelBreakers().getOccupants(planned)))) return false;
    await this.behindOverlay(async () => {
      // Only a repeat has an id here. The panel is loaded first because the check that follows
      // reads the cache, which may not yet show a composite made by the earlier try.
      if (this.compositeId) await this.manager.loadBreakerPanelInfoById(panelId);
      if (this.isInCloud()) return;
      // Stored before the request goes out. Set afterwards, it would be missing in just the case
      // it serves: a request that took effect but whose answer was lost.
      this.compositeId = planned.id;
      await panelBreakers().combineHsbmaPhysicalAssetsUsingSetupApi(half, partner, planned.id);
    });
    return true;
  }

  private isInCloud(): boolean {
    // On a first try the id is undefined and matches no breaker, so the request is sent.
    return this.manager.getCachedBreakersByPanelId(this.page.panelId()).some(({ id }) => id === this.compositeId);
  }
}
