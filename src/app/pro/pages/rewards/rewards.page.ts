/*
 * Shows the organization's points and lets the user put together the gift cards to buy with them.
 * The choice and the open tab are signals in the shared RedemptionService, reset when the page is
 * constructed, while the rewards are loaded on each entry. A further card is added only if the
 * point total allows it, and the finished choice travels to the redeem page inside the route.
 */
import { TitleCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ProRewardsTransaction } from '../../../cloud/models/pro-rewards-transaction';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';
import { FactComponent } from '../../components/fact.component';
import { GiftCardComponent } from '../../components/gift-card.component';
import { changeQuantity, costInPoints, fitsAnother, toGiftCardParams } from '../../models/gift-cards';
import { ProDatePipe } from '../../pipes/pro-date.pipe';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';
import { ProRewardsType, RedemptionService } from '../../services/redemption.service';

/** The company's points: where they came from, and the gift cards that they buy. */
@Component({
  selector: 'app-rewards',
  templateUrl: './rewards.page.html',
  styleUrl: './rewards.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    FactComponent,
    GiftCardComponent,
    IonButton,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonSegment,
    IonSegmentButton,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    ProDatePipe,
    TitleCasePipe,
    TranslatePipe,
  ],
})
export class RewardsPage {
  private readonly navigation = inject(NavController);
  protected readonly proNavigation = inject(ProNavigationService);
  protected readonly pro = inject(ProService);
  protected readonly redemption = inject(RedemptionService);

  protected readonly Tab = ProRewardsType;
  protected readonly load = pageLoad();
  /**
   * Stays true while later loads run or fail. Only an undefined point total makes initialize()
   * take it back.
   */
  protected readonly loaded = signal(false);
  /**
   * Judged by cost rather than by entries, so a choice that costs 0 points counts as empty.
   */
  protected readonly hasChosen = computed(() => costInPoints(this.redemption.choice()) > 0);

  constructor() {
    // Done here and not on entry, because Ionic keeps this page while the review is open on top of
    // it: going back from there must not lose the choice.
    this.redemption.startOver();
  }

  ionViewWillEnter(): void {
    void this.initialize();
  }

  protected initialize(): Promise<void> {
    // A history that may lack a redemption must not stand in for the new one.
    if (this.pro.targetTotalPoints === undefined) this.loaded.set(false);
    return this.load.run(async () => {
      // Without an organization the load ends early and leaves loaded as it was.
      if (!(await this.proNavigation.enterOrganization())) return;
      await this.redemption.loadRewards();
      // Reached only when the rewards have arrived; a rejection skips it.
      this.loaded.set(true);
    });
  }

  protected showTab(tab: unknown): void {
    // The cast does not convert anything, so callers have to pass one of the ProRewardsType
    // values.
    this.redemption.tab.set(tab as ProRewardsType);
  }

  protected getTransactionContent({ activityType, deviceModel }: ProRewardsTransaction): string {
    // An activity 'Install' with the model 'X1' reads 'Install - X1'; without a model the activity
    // stands alone.
    return deviceModel ? `${activityType} - ${deviceModel}` : activityType;
  }

  protected shouldDisable(value: number): boolean {
    return !fitsAnother(this.redemption.choice(), value, this.pro.targetTotalPoints);
  }

  protected change(value: number, by: 1 | -1): void {
    // Only adding is limited. Taking a card away goes through even when the total is unknown or
    // already exceeded.
    if (by > 0 && this.shouldDisable(value)) return;
    // A signal informs its readers only when the new value is not identical to the old one, so
    // changeQuantity has to return a new choice rather than alter the current one.
    this.redemption.choice.update((choice) => changeQuantity(choice, value, by));
  }

  protected review(): Promise<boolean> {
    // The array form passes the choice as a path segment of its own, from which the redeem page
    // rebuilds the cards.
    return this.navigation.navigateForward(['/pro-user/redeem', toGiftCardParams(this.redemption.choice())]);
  }
}
