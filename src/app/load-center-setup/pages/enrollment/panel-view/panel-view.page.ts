/*
 * Shows the hub's breakers on a panel drawing, lets the person edit any slot, and then finalizes
 * the panel. Tapping a slot opens the setup modal; its result is saved or deleted through the
 * wizard service, and the list is loaded again afterwards. Modal, wizard and page meet in the
 * shared enrollment service, which holds the breakers by id, so an empty slot needs a temporary
 * entry there while it is edited. Confirming finalizes the panel and goes on to the installer's
 * choice.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreaker } from '../../../../cloud/models/residential-breaker';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { LoadCenterPanelViewComponent } from '../../../../load-center/components/load-center-panel-view.component';
import { BreakerSlotType } from '../../../../load-center/models/breaker';
import { BreakerPanelSlot } from '../../../../load-center/models/panel-layout';
import {
  createVirtualBreakerTemplate,
  isVirtualBreakerTemplate,
} from '../../../../load-center/models/virtual-breakers';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { ModalManagerService } from '../../../../ui/modals/modal-manager.service';
import { ModalResult, ModalResultAction } from '../../../../ui/modals/modal-result';
import { pageAction } from '../../../../ui/pages/page-action';
import { pageLoad } from '../../../../ui/pages/page-load';
import { waitingOverlay } from '../../../../ui/pages/waiting-overlay';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterBreakerSetupWizardUtilityService } from '../../../services/load-center-breaker-setup-wizard-utility.service';
import { LoadCenterCompositeEnrollmentApiService } from '../../../services/load-center-composite-enrollment-api.service';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/**
 * Slots of these types are saved with the setup actions; every other type, EMPTY included, is
 * edited and saved as a virtual breaker.
 */
const smartSlotTypes = [BreakerSlotType.SMART, BreakerSlotType.HSBMA_PHYSICAL_ORPHAN];

/** The whole panel as its hub holds it, to be corrected before it is commissioned. */
@Component({
  selector: 'app-load-center-enrollment-panel-view',
  template: `
    <app-wizard-page
      backRoute="/landing-tabs"
      backAsRoot
      withoutCancel
      [heading]="'REVIEW' | translate"
      [instruction]="'REVIEW_YOUR_PANEL_MESSAGE' | translate"
      [confirmText]="'CONFIRM_AND_CONTINUE' | translate"
      (confirm)="onFinish()"
    >
      <ion-buttons appLeaveSetup />
      @if (load.didFail) {
        <app-load-failure [compact]="!!breakers()" (retry)="initialize()" />
      }
      @if (breakers() || !load.didFail) {
        <app-load-center-panel-view
          [breakerPanel]="setup.cachedPanelInfo"
          [breakers]="breakers()"
          (select)="onBreakerSlotSelect($event)"
        />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    LeaveSetupButtonComponent,
    LoadCenterPanelViewComponent,
    LoadFailureComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class LoadCenterEnrollmentPanelViewPage {
  private readonly api = inject(LoadCenterCompositeEnrollmentApiService);
  private readonly translate = injectTranslate();
  private readonly wizard = inject(LoadCenterBreakerSetupWizardUtilityService);
  private readonly modals = inject(ModalManagerService);
  private readonly navigation = inject(NavController);
  private readonly behindOverlay = waitingOverlay();
  private readonly editing = pageAction();
  private readonly commissioning = pageAction();
  protected readonly setup = inject(LoadCenterEnrollmentUtilityService);

  protected readonly load = pageLoad();
  /**
   * Undefined means that no load has succeeded yet, which differs from an empty list. If the first
   * load fails, only the failure shows. If a later one fails, the old list stays on screen with a
   * compact notice above it.
   */
  protected readonly breakers = signal<ResidentialBreaker[] | undefined>(undefined);

  ionViewWillEnter(): void {
    // Comes before the load and before any edit, so that the shared service already works with
    // this page's api when a slot is tapped.
    this.setup.assignBreakerSetupApi(this.api);
    void this.initialize();
  }

  protected initialize(): Promise<void> {
    return this.load.run(
      () => this.api.getDisplayableBreakers(),
      (breakers) => this.breakers.set(breakers),
    );
  }

  protected onBreakerSlotSelect({ primaryBreaker, primaryBreakerType, position }: BreakerPanelSlot): Promise<void> {
    return this.editing.run(async () => {
      // Decided before the edit, from the tapped slot. For any other type the slot must have a
      // primary breaker, because its id is read without a check.
      const isNew = primaryBreakerType === BreakerSlotType.EMPTY;
      // The modal is opened by id alone, so an empty slot first gets a template stored at its
      // position.
      const { id } = isNew
        ? this.setup.breakers.insert(createVirtualBreakerTemplate(this.translate, this.setup.cachedPanelId, position))
        : primaryBreaker!;
      try {
        await this.edit(id, !smartSlotTypes.includes(primaryBreakerType));
      } finally {
        // Whatever still is a template was not saved, for instance after a cancel, and would
        // otherwise stay behind as a breaker nobody set up. Being in finally, this also runs when
        // the edit throws.
        if (isVirtualBreakerTemplate(this.setup.breakers.get(id))) this.setup.breakers.delete(id);
      }
      // Runs after a cancel too. If the edit throws, it is skipped, as the error passes on once
      // the template is cleared away.
      await this.initialize();
    });
  }

  protected onFinish(): Promise<void> {
    return this.commissioning.run(() => this.api.finalizeConnectedPanelSetup(), {
      // Handed over as a bare function, so it has to work without being called on the service.
      done: () => this.navigation.navigateForward(setupPage('installer-fork')),
      failed: this.setup.showPanelUpdateErrorDialog,
    });
  }

  /** After a write that failed, the form opens again with what was typed. */
  private async edit(breakerId: string, isVirtual: boolean): Promise<void> {
    const modal = await this.modals.openLoadCenterBreakerSetupModal(breakerId, isVirtual);
    // An overlay that comes and goes while the modal is still closing leaves the page hidden from screen readers.
    const { data } = await modal.onDidDismiss<ModalResult<ResidentialBreaker>>();
    // A modal closed without a result counts as cancelled. Nothing is written, and the edit ends
    // normally.
    if (!data || data.action === ModalResultAction.CANCELED) return;
    try {
      await this.behindOverlay(() => {
        // Deletion goes first and is the same for both kinds; only saving depends on isVirtual.
        if (data.action === ModalResultAction.DELETED) return this.wizard.performBreakerDeletionActions();
        return isVirtual ? this.wizard.saveVirtualBreaker() : this.wizard.performBreakerSetupApplyActions();
      });
    } catch (error) {
      // Awaited twice: once for the dialog to open, once for it to be closed. The form must not
      // open on top of the message.
      await (await this.setup.showBreakerUpdateErrorDialog(error)).onDidDismiss();
      // Has to be called before the next form opens, or that form would have no kept edits to
      // start from.
      this.wizard.keepEditsForNextForm();
      // Repeats until a write succeeds or the person cancels: two failed saves and a good one make
      // three nested calls. Awaiting it matters, since the caller removes a leftover template as
      // soon as the outermost call returns, while a form might still need it.
      await this.edit(breakerId, isVirtual);
    }
  }
}
