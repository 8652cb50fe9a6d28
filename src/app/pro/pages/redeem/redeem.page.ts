/*
 * Shows the chosen gift cards for a last look and spends the points when the user submits. The
 * cards come from the route, and each entry loads the current point total, without which
 * submitting stays disabled. The redemption runs behind a waiting overlay, and its result picks
 * the next step: a refusal reloads the total, an unconfirmed one leads back to the rewards with a
 * notice, and anything else opens the confirmation page. A flag in the shared RedemptionService
 * tells that page that it was reached by a redemption.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { cancelButton, DialogService } from '../../../core/overlays/dialog.service';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { WizardPageComponent } from '../../../ui/components/wizard-page.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { GiftCardComponent } from '../../components/gift-card.component';
import { costInPoints, parseGiftCardParams } from '../../models/gift-cards';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';
import { RedemptionResult, RedemptionService } from '../../services/redemption.service';

const rewardsPage = '/pro-user/rewards';

/** The chosen gift cards once more, before the points are spent. */
@Component({
  selector: 'app-redeem',
  template: `
    <app-wizard-page
      withoutCancel
      backRoute="/pro-user/rewards"
      [heading]="'REVIEW' | translate"
      [instruction]="'REVIEW_REWARD_TITLE' | translate"
      [confirmText]="'SUBMIT' | translate"
      [isConfirmDisabled]="!canSubmit"
      (confirm)="submit()"
    >
      @if (load.didFail) {
        <app-load-failure compact text="PRO_POINTS_NOT_LOADED" (retry)="initialize()" />
      } @else if (hasTooFewPoints) {
        <p role="alert">{{ 'NOT_ENOUGH_POINTS' | translate }}</p>
      }
      @for (card of giftCards; track card.value) {
        <app-gift-card [value]="card.value" [quantity]="card.quantity" />
      }
      @if (load.isLoading) {
        <app-list-spinner />
      }
    </app-wizard-page>
  `,
  styles: `
    app-gift-card {
      margin-top: var(--app-space-3);
    }
    app-list-spinner {
      min-height: 6rem;
    }
    p {
      margin: 0;
      padding: var(--app-space-3) var(--app-space-4);
      border: 1px solid var(--app-color-yellow-darken-20);
      border-radius: var(--app-radius-control);
      background: var(--app-color-yellow-lighten-80);
      font: var(--app-type-name);
      color: var(--app-ink);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [GiftCardComponent, ListSpinnerComponent, LoadFailureComponent, TranslatePipe, WizardPageComponent],
})
export class RedeemPage {
  private readonly pro = inject(ProService);
  private readonly redemption = inject(RedemptionService);
  private readonly proNavigation = inject(ProNavigationService);
  private readonly navigation = inject(NavController);
  private readonly behindOverlay = waitingOverlay();
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly action = pageAction();

  /**
   * Parsed once, at construction. A parameter that cannot be parsed gives an empty list, which
   * disables submitting and makes initialize() turn back to the rewards page.
   */
  protected readonly giftCards =
    parseGiftCardParams(inject(ActivatedRoute).snapshot.paramMap.get('giftCards') ?? '') ?? [];
  protected readonly load = pageLoad();

  /**
   * An unknown total counts as Infinity, so no shortage is claimed before it is known. Cards for
   * 500 points are too many for a total of 400, but not for exactly 500.
   */
  protected get hasTooFewPoints(): boolean {
    return this.load.isLoaded && costInPoints(this.giftCards) > (this.pro.targetTotalPoints ?? Infinity);
  }

  protected get canSubmit(): boolean {
    // Tested separately because hasTooFewPoints is false for an unknown total and would let the
    // submission through.
    const isKnown = this.load.isLoaded && this.pro.targetTotalPoints !== undefined;
    return isKnown && this.giftCards.length > 0 && !this.hasTooFewPoints;
  }

  ionViewWillEnter(): void {
    void this.initialize();
  }

  protected initialize(): Promise<void> {
    return this.load.run(async () => {
      // The organization has to be entered before its points are requested; if that yields false,
      // the load ends without a request.
      if (!(await this.proNavigation.enterOrganization())) return;
      await (this.giftCards.length ? this.pro.getTotalPoints() : this.proNavigation.turnAway(rewardsPage));
    });
  }

  protected async submit(): Promise<void> {
    // Checks again at the moment of the event instead of relying on how the button was last drawn.
    if (!this.canSubmit) return;
    // The signal is read only after the redemption has settled, so leaving at any time during the
    // wait is noticed. The redemption does not receive the signal and runs on after the user has
    // left.
    const redeem = async (left: AbortSignal) => {
      const result = await this.behindOverlay(() => this.redemption.redeem(this.giftCards));
      // Who went back meanwhile must not take the silence for a failure and pay again.
      if (left.aborted && result === 'unconfirmed') await this.tellUnconfirmed();
      return result;
    };
    await this.action.run(redeem, { done: (result) => this.show(result) });
  }

  /** Once points may have been spent this page leaves the history, so that no way back submits again. */
  private async show(result: RedemptionResult): Promise<void> {
    if (result === 'refused') {
      // Where somebody else has spent the points, the page says so.
      await this.initialize();
      // The reload decides what the user sees. With cards for 500 points, a new total of 300
      // brings up the notice in the template and no alert; a total of 600 leaves the refusal
      // unexplained, so the general alert appears.
      if (!this.hasTooFewPoints) await this.alerts.showGenericErrorAlert();
    } else if (result === 'unconfirmed') {
      // Leaves first and tells afterwards, so that the submit button is no longer behind the
      // dialog when it closes.
      await this.proNavigation.turnAway(rewardsPage);
      await this.tellUnconfirmed();
    } else {
      // Has to be set before navigating: the confirmation page reads the flag on entry and turns
      // the user away when it is false.
      this.redemption.isJustRedeemed = true;
      await this.navigation.navigateForward('/pro-user/redeemed', { replaceUrl: true });
    }
  }

  private async tellUnconfirmed(): Promise<void> {
    await this.dialogs.tell({ header: 'ERROR', message: 'REDEMPTION_UNCONFIRMED', buttons: [cancelButton('OK')] });
  }
}
