/*
 * Shows the residences of the session in a modal, where a tap on a name makes that residence the
 * chosen one and a tap on the cog opens its settings. The list and the mark come straight from the
 * session, so nothing is passed in and nothing is handed back on closing. Choosing closes the
 * modal after the switch has worked, while opening settings closes it first and navigates
 * afterwards. The height is computed from the number of rows rather than left to the content.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AppSessionService } from '../../../session/app-session.service';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { CustomBackTriggerDirective } from '../../../ui/back/custom-back-trigger.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { ModalController } from '../../../ui/modals/modal-controller';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';

/** px */
const rowHeight = 88;

/** Hangs from the name of the chosen residence and offers the others, and the settings of each. */
@Component({
  selector: 'app-residence-dropdown-selection-modal',
  template: `
    <div class="list" appCustomBackListener (back)="dismiss()">
      @if (mayCoverScreen()) {
        <div class="row end">
          <button
            type="button"
            class="icon"
            appCustomBackTrigger="residence-choice-close"
            [attr.aria-label]="'SPOKEN.CLOSE' | translate"
          >
            <app-close-icon color="" />
          </button>
        </div>
      }
      @for (residence of session.residences.values(); track residence.id) {
        @let isChosen = residence.id === session.residenceId;
        <div class="row">
          <button
            type="button"
            class="residence"
            [attr.aria-current]="isChosen || null"
            (click)="onSelectResidence(residence.id)"
          >
            <ion-icon
              name="checkmark"
              color="app-green-base"
              aria-hidden="true"
              [style.visibility]="isChosen ? null : 'hidden'"
            />
            <span>{{ residence.name }}</span>
          </button>
          <button
            type="button"
            class="icon"
            [attr.aria-label]="residence.name + ', ' + ('RESIDENCE_SETTINGS' | translate)"
            (click)="onOpenResidenceSettings(residence.id)"
          >
            <ion-icon name="ios-cog" aria-hidden="true" />
          </button>
        </div>
      }
    </div>
  `,
  styleUrl: './residence-dropdown-selection-modal.page.scss',
  host: { class: 'app-plate', '[style.height]': 'height()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CloseIconComponent, CustomBackListenerDirective, CustomBackTriggerDirective, IonIcon, TranslatePipe],
})
export class ResidenceDropdownSelectionModalPage {
  private readonly modals = inject(ModalController);
  private readonly behindOverlay = waitingOverlay();
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly session = inject(AppSessionService);

  /** Then nothing beside the list may be left to tap on. */
  protected readonly mayCoverScreen = computed(() => this.session.residences.size() >= 10);
  /**
   * Counts the close button as a row of its own when it is shown. With 3 residences that is 3
   * rows, 264px; with 10 it is 11 rows, 968px. A single residence would give 88px and is raised to
   * 120px. The constant has to match the height of the rows in the stylesheet, or the list is cut
   * short or leaves a gap.
   */
  protected readonly height = computed(() => {
    const rows = this.session.residences.size() + (this.mayCoverScreen() ? 1 : 0);
    // The inset is added outside of max, so the space under a notch is extra and never eats into
    // the rows or the minimum.
    return `calc(max(120px, ${rows * rowHeight}px) + env(safe-area-inset-top))`;
  });

  /**
   * Tapping the residence that is already chosen takes the same path. The modal closes in the done
   * step, so a failed switch leaves the list open.
   */
  protected onSelectResidence(residenceId: number): Promise<void> {
    const choose = () => this.session.setResidenceFocus(residenceId);
    return this.action.runCovered(choose, { done: () => this.dismiss() });
  }

  /**
   * Leaves the chosen residence as it is; the id in the route alone says whose settings to show.
   */
  protected onOpenResidenceSettings(residenceId: number): Promise<void> {
    return this.action.run(async () => {
      // The modal has to be gone before the page changes, or it would lie over the settings. Both
      // steps share one action, which therefore outlives the closing of this component's modal.
      await this.behindOverlay(() => this.dismiss());
      await this.navigation.navigateForward(`/residence-settings/dashboard/${residenceId}`);
    });
  }

  /**
   * Used by the back listener, which the close button triggers too, and by both ways out of the
   * list. It passes no data, so whoever opened the modal has to look at the session for the
   * outcome.
   */
  protected dismiss(): Promise<boolean> {
    return this.modals.dismiss();
  }
}
