/*
 * Lets the person choose the residence for the panel that the enrollment utility service has
 * cached, and claims the panel for it. Each entry loads the residences, fills the list and
 * preselects a likely one. Confirming claims the panel and then opens the update page if the panel
 * is in bootloader mode, or else the completion page.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { LeaveSetupButtonComponent } from '../../../../enrollment/components/leave-setup-button.component';
import { TickListComponent } from '../../../../enrollment/components/tick-list.component';
import { TickRow } from '../../../../enrollment/models/tick-rows';
import { AppSessionService } from '../../../../session/app-session.service';
import { FlexOverlayComponent } from '../../../../ui/components/flex-overlay.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { pageLoad } from '../../../../ui/pages/page-load';
import { RadioGroupSelection } from '../../../../ui/radio-group-selection';
import { setupPage } from '../../../models/enrollment-flow';
import { LoadCenterEnrollmentUtilityService } from '../../../services/load-center-enrollment-utility.service';

/** The residence that the panel is to belong to, where that is chosen by hand. */
@Component({
  selector: 'app-load-center-enrollment-select-residence',
  template: `
    <app-wizard-page
      withoutCancel
      [heading]="'PICK_A_RESIDENCE' | translate"
      [task]="'ADD_LOAD_CONTROL_PANEL' | translate"
      [instruction]="'SELECT_RESIDENCE_TO_ADD_PANEL' | translate"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!selection.hasSelection"
      (confirm)="onConfirmResidenceSelection()"
    >
      <ion-buttons appLeaveSetup />
      @if (!load.isLoaded) {
        <app-flex-overlay [load]="load" (retry)="loadResidenceOptions()" />
      } @else {
        <app-tick-list [rows]="rows()" [selection]="selection" />
      }
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexOverlayComponent, LeaveSetupButtonComponent, TickListComponent, TranslatePipe, WizardPageComponent],
})
export class LoadCenterEnrollmentSelectResidencePage {
  private readonly session = inject(AppSessionService);
  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  protected readonly load = pageLoad();
  protected readonly rows = signal<TickRow<number>[]>([]);
  protected readonly selection = new RadioGroupSelection<number>();

  ionViewWillEnter(): void {
    void this.loadResidenceOptions();
  }

  protected loadResidenceOptions(): Promise<void> {
    const { session } = this;
    return this.load.run(
      () => session.loadResidences(),
      (residences) => {
        // A residence without a name still gets a row, with an empty label, so that it can be
        // picked.
        this.rows.set(residences.map(({ id, name }) => ({ value: id, label: name ?? '' })));
        // The id is settled before the lookup: the preferred residence counts only when the cached
        // panel has no residence id. With cached id 7, preferred id 3 and no residence 7 in the
        // session, the lookup finds nothing and the first loaded residence is selected, not 3. An
        // empty list leaves the selection undefined.
        const likely = session.residences.get(this.setup.cachedPanelResidenceId ?? session.preferredResidenceId);
        this.selection.selected = (likely ?? residences.at(0))?.id;
      },
    );
  }

  protected onConfirmResidenceSelection(): Promise<void> {
    // The assertion relies on the confirm button, which the template disables while nothing is
    // selected.
    const claim = () => this.setup.claimCachedPanelWithResidenceId(this.selection.selected!);
    return this.action.runCovered(claim, {
      // The bootloader state is read after the claim has succeeded, so a change made during the
      // claim still decides the next page.
      done: () =>
        this.navigation.navigateForward(
          setupPage(this.setup.isCachedPanelInBootloaderMode ? 'update-required' : 'setup-complete'),
        ),
      failed: this.setup.showResidenceJoinErrorDialog,
    });
  }
}
