/*
 * Builds a new virtual breaker as a draft and saves it to the panel. Once the panel is loaded,
 * initialize puts the draft into template, and the form's two-way bindings write straight into
 * that object, so save passes on the very object that was edited. Both save and back go through
 * runAndLeave, which leaves the page when their work answers true. Until there is a draft, the
 * page shows the load overlay and offers no save button.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialBreaker } from '../../../cloud/models/residential-breaker';
import { liveRecord } from '../../../core/util/live-record';
import { CloudPanelBreakers } from '../../../load-center-setup/services/panel-breakers';
import { CustomBackActionService } from '../../../ui/back/custom-back-action.service';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { LoadCenterVirtualBreakerSettingsComponent } from '../../components/load-center-virtual-breaker-settings.component';
import { getDisplayableBreakersFromList } from '../../models/breaker-groups';
import { getBreakerPositionOptions, getNameAtPosition } from '../../models/breaker-positions';
import { sanitizePanelSize } from '../../models/panel';
import { createVirtualBreakerTemplate } from '../../models/virtual-breakers';
import { LoadCenterDialogsService } from '../../services/load-center-dialogs.service';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { PanelPage } from '../panel-page';

/** Declares a breaker without electronics, so that the grid and the directory show what sits on its position. */
@Component({
  selector: 'app-load-center-create-virtual-breaker',
  template: `
    @let breaker = template();
    <ion-header
      asksBeforeBack
      [heading]="'BREAKER_DETAILS' | translate"
      [subheading]="breaker?.name ?? ''"
      (back)="back()"
    >
      @if (breaker) {
        <ion-buttons slot="end">
          <ion-button (click)="save(breaker)">{{ 'SAVE' | translate }}</ion-button>
        </ion-buttons>
      }
    </ion-header>

    <ion-content>
      @if (breaker) {
        <div class="app-web form">
          <p>{{ 'EMPTY_BREAKER_DETAILS' | translate }}</p>
          <app-load-center-virtual-breaker-settings
            [positionOptions]="positionOptions()"
            [(hardwareType)]="breaker.hwVersion"
            [(branchType)]="breaker.branchType"
            [position]="breaker.position"
            (positionChange)="move(breaker, $event)"
            [(poles)]="breaker.poles"
            [(breakerName)]="breaker.name"
          />
        </div>
      } @else {
        <app-flex-overlay [load]="load" isLoading text="PANEL_NOT_LOADED" (retry)="initialize()" />
      }
    </ion-content>
  `,
  styleUrl: '../settings-form.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    FlexOverlayComponent,
    IonButton,
    IonButtons,
    IonContent,
    LoadCenterVirtualBreakerSettingsComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class LoadCenterCreateVirtualBreakerPage extends PanelPage {
  private readonly manager = inject(LoadCenterManagerService);
  private readonly translate = injectTranslate();
  private readonly panelDialogs = inject(LoadCenterDialogsService);
  private readonly behindOverlay = waitingOverlay();
  private readonly backAction = inject(CustomBackActionService);
  private readonly action = pageAction();

  /**
   * A string, converted with Number when the draft is made: '12' becomes 12, and the default ''
   * becomes 0.
   */
  readonly position = input('');

  /**
   * Undefined means that the panel is not loaded yet; the form and the save button depend on it.
   */
  protected readonly template = signal<ResidentialBreaker | undefined>(undefined);
  /** The new breaker comes last, so a position that is taken names its occupant. */
  protected readonly positionOptions = computed(() => {
    // The assertion holds because a computed runs when it is read, and the template reads this one
    // just where a draft exists.
    const template = this.template()!;
    // Leaves out the draft's own id, so that it is not listed twice should the cache already hold
    // it.
    const others = this.manager.getCachedBreakersByPanelId(this.panelId()).filter(({ id }) => id !== template.id);
    const size = sanitizePanelSize(this.panel()?.panelSize);
    return getBreakerPositionOptions(size, [...getDisplayableBreakersFromList(others), template]);
  });

  /**
   * Also serves as the retry of the overlay. Each run drops the former draft and starts a fresh
   * one at the position from the input.
   */
  protected initialize(): void {
    this.template.set(undefined);
    void this.load.run(
      () => this.loadPanel(),
      () =>
        this.template.set(
          liveRecord(createVirtualBreakerTemplate(this.translate, this.panelId(), Number(this.position()))),
        ),
    );
  }

  /**
   * Position and name change together, as the name can depend on the position. The new name is
   * worked out from the old one before either field is written.
   */
  protected move(breaker: ResidentialBreaker, position: number): void {
    Object.assign(breaker, { position, name: getNameAtPosition(this.translate, breaker.name, position) });
  }

  /**
   * Without a draft there is nothing to discard, so the answer is true at once and no dialog
   * opens. Otherwise the dialog's answer decides.
   */
  protected back(): Promise<void> {
    return this.runAndLeave(async () => !this.template() || this.panelDialogs.showDiscardChangesConfirmationDialog());
  }

  /** The occupants give way only once the new breaker is there. */
  protected save(template: ResidentialBreaker): Promise<void> {
    return this.runAndLeave(async () => {
      // The panel is there: save needs a draft, and initialize sets one after loadPanel has
      // succeeded.
      const breakers = new CloudPanelBreakers(this.manager, this.panel()!);
      const occupants = breakers.getOccupants(template);
      // Asked before the first write, so a refusal leaves the panel as it was and the form open.
      if (!(await this.panelDialogs.confirmDisplacing(occupants))) return false;
      await this.behindOverlay(async () => {
        // Creation goes first: if it fails, the error skips the next line and the occupants keep
        // their positions.
        await breakers.createBreakerById(template.id, template);
        await breakers.clearBreakerPositions(occupants);
      });
      return true;
    });
  }

  /**
   * False from the work means stay, and nothing else happens. An error also keeps the page open
   * and brings up the save error dialog, so the draft is still there for another try.
   */
  private runAndLeave(work: () => Promise<boolean>): Promise<void> {
    return this.action.run(work, {
      done: (isDone) => isDone && this.backAction.execute(`/load-center/panel-breakers/${this.panelId()}`),
      failed: (error) => this.panelDialogs.showGenericBreakerSaveErrorDialog(error),
    });
  }
}
