/*
 * Confirms a redemption once and then lets the user return to the dashboard. On entry it moves the
 * flag of the shared RedemptionService into its own signal, which controls both the content and
 * the button text. Without the flag, as when the page is opened directly, it shows no confirmation
 * and turns the user away.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { ProNavigationService } from '../../services/pro-navigation.service';
import { RedemptionService } from '../../services/redemption.service';

/** Confirms the redemption that was just made. */
@Component({
  selector: 'app-redeemed',
  template: `
    <app-wizard-page
      withoutCancel
      [confirmText]="isConfirmed() ? 'OKAY' : ''"
      (confirm)="proNavigation.backToDashboard()"
    >
      @if (isConfirmed()) {
        <app-illustrated-task [heading]="'REWARD_REDEEMED_TITLE' | translate">
          <app-flex-image
            height="35vh"
            [src]="'pro-reward-redeemed/illustration-contractor-rewards.svg' | assetPath: 'illustrations'"
          />
          <p>{{ 'REWARD_REDEEMED_DESC' | translate }}</p>
        </app-illustrated-task>
      }
    </app-wizard-page>
  `,
  styles: `
    p {
      margin: 0;
      color: var(--app-text-soft);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, IllustratedTaskComponent, TranslatePipe, WizardPageComponent],
})
export class RedeemedPage {
  private readonly redemption = inject(RedemptionService);
  protected readonly proNavigation = inject(ProNavigationService);

  /**
   * Starts as false, so nothing is confirmed before the first entry. The template needs this copy
   * because the service's flag is cleared at once.
   */
  protected readonly isConfirmed = signal(false);

  ionViewWillEnter(): void {
    this.isConfirmed.set(this.redemption.isJustRedeemed);
    // Cleared only after it was copied. One redemption thus confirms one entry: coming here again
    // without a new one finds false and leads away.
    this.redemption.isJustRedeemed = false;
    if (!this.isConfirmed()) void this.proNavigation.turnAway();
  }
}
