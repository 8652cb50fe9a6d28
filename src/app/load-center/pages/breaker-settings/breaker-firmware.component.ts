/*
 * Offers a breaker's firmware update and orders it from the hub once nothing stands in the way.
 * The template switches on flags that a context object derives from the page's live row, so
 * progress and errors appear without local state. A tap runs as a page action: look for an
 * obstacle, ask the person, look again, then start. Failures go to the surrounding page, which
 * reports them.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { pageAction } from '../../../ui/pages/page-action';
import { ResidentialBreakerContext } from '../../models/residential-breaker-context';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { BreakerPage } from './breaker-page';

/** The versions of a breaker's two chips, or the update that is on offer. The hub installs it. */
@Component({
  selector: 'app-breaker-firmware',
  template: `
    @if (breaker.hasAvailableUpdate) {
      <ion-button
        expand="block"
        fill="outline"
        color="app-green-base"
        [disabled]="breaker.hasUpdateStatus"
        (click)="updateBreaker()"
      >
        @if (breaker.hasUpdateError) {
          <span class="error">{{ 'UPDATE_FIRMWARE_ERROR' | translate }}</span>
        } @else if (breaker.hasUpdateStatus) {
          {{ 'UPDATING' | translate }}{{ percentage }}
        } @else {
          {{ 'UPDATE_AVAILABLE' | translate }}
        }
      </ion-button>
    } @else {
      <div>{{ breaker.firmwareVersionBLE }}</div>
      <div>{{ breaker.firmwareVersionSiLabs }}</div>
    }
  `,
  styles: `
    ion-button {
      margin: var(--app-space-1) 0 0;
    }
    .error {
      color: var(--ion-color-danger);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, TranslatePipe],
})
export class BreakerFirmwareComponent {
  private readonly page = inject(BreakerPage);
  private readonly manager = inject(LoadCenterManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly action = pageAction();

  protected readonly breaker = new ResidentialBreakerContext(this.page.breaker);

  /** Some hubs tell their progress in place of a word. */
  protected get percentage(): string {
    const { updateStatus } = this.breaker;
    // A status of "45" becomes " 45%", while a word turns into NaN and adds nothing after
    // "UPDATING".
    return Number.isFinite(Number(updateStatus)) ? ` ${updateStatus}%` : '';
  }

  protected updateBreaker(): Promise<void> {
    return this.action.run(() => this.askAndStart(), { failed: (error) => this.page.reportFailure(error) });
  }

  private async askAndStart(): Promise<void> {
    const header = 'FIRMWARE_UPDATE';
    const obstacle = this.findObstacle();
    // An obstacle is explained in a dialog with a single button, and the attempt ends there.
    if (obstacle) return void (await this.dialogs.tell({ header, message: obstacle, buttons: [cancelButton('OKAY')] }));
    // Without an obstacle to name, a breaker that cannot be updated ends the attempt silently.
    if (!this.breaker.canUpdate) return;
    const buttons = [cancelButton(), confirmButton('OKAY')];
    // Declining ends here. After a yes, both conditions are read again, and if either changed, the
    // method starts over, so the person sees the present obstacle and no order goes out on an
    // outdated answer.
    if (!(await this.dialogs.ask({ header, message: 'FIRMWARE_UPDATE_WARNING_MESSAGE', buttons }))) return;
    // The question may have stood open for a while.
    if (this.findObstacle() || !this.breaker.canUpdate) return this.askAndStart();
    await this.manager.startBreakerUpdate(this.page.breaker()!);
  }

  /** The text key of what has to happen first. */
  private findObstacle(): string | undefined {
    // The order would wait in the cloud, and the button would read "Updating" while nothing is.
    if (!this.page.panel()?.online) return 'LOAD_CENTER_IS_OFFLINE';
    // One update at a time per panel: any breaker of it that is updating blocks this one.
    if (this.manager.doesPanelHaveUpdatingBreakerByPanelId(this.page.panelId())) return 'A_BREAKER_IS_ALREADY_UPDATING';
    const { hasSilabsUpdate, currentStateIsValidForUpdate } = this.breaker;
    // The breaker's own state matters only when the update includes the SiLabs part; otherwise an
    // unsuitable state is no obstacle.
    return hasSilabsUpdate && !currentStateIsValidForUpdate ? 'TURN_OFF_BREAKER_MANUALLY' : undefined;
  }
}
