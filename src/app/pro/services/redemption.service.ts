import { inject, Injectable, signal } from '@angular/core';
import { cloudCall } from '../../cloud/cloud-call';
import { ResidentialOrganizationApi } from '../../cloud/services';
import { assert, statusOf } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { costInPoints, emptyChoice, GiftCardOption } from '../models/gift-cards';
import { ProService } from './pro.service';

const logger = getLoggerForName('RedemptionService');

export enum ProRewardsType {
  activity = 'ACTIVITY',
  redeem = 'REDEEM',
}

/** An unconfirmed redemption may have spent the points. */
export type RedemptionResult = 'redeemed' | 'refused' | 'unconfirmed';

/** The way from choosing gift cards to having paid for them, which three pages share. */
@Injectable({ providedIn: 'root' })
export class RedemptionService {
  private readonly pro = inject(ProService);
  private readonly organizations = inject(ResidentialOrganizationApi);

  readonly tab = signal(ProRewardsType.activity);
  readonly choice = signal(emptyChoice());
  /** Opens the confirmation page, once. */
  isJustRedeemed = false;

  startOver(): void {
    this.tab.set(ProRewardsType.activity);
    this.choice.set(emptyChoice());
  }

  async loadRewards(): Promise<void> {
    await Promise.all([this.pro.getTransactionsForOrganization(), this.pro.getTotalPoints()]);
  }

  /** Asks once and never again: every request that arrives spends points. The cloud is told only how many. */
  async redeem(cards: readonly GiftCardOption[]): Promise<RedemptionResult> {
    const id = this.pro.organizationId;
    assert(id, 'no_organization_in_focus');
    let result: RedemptionResult = 'redeemed';
    try {
      await cloudCall(this.organizations.redeemPoints(id, costInPoints(cards)), 30_000);
    } catch (error) {
      logger.warn('the redemption failed: ', error);
      const status = statusOf(error) ?? 0;
      if (status >= 400 && status < 500) return 'refused';
      result = 'unconfirmed';
    }
    this.startOver();
    this.pro.forgetTotalPoints();
    this.loadRewards().catch((error) => logger.warn('could not load the points that are left: ', error));
    return result;
  }
}
