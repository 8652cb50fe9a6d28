/*
 * Deletes the signed-in person's account from a footer button, then clears the sign-in and opens
 * the login page. The button's confirm event starts deleteSelf, which hands the page action a
 * first question and the removal to run.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getErrorCode } from '../../../core/util/errors';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { pageAction } from '../../../ui/pages/page-action';
import { MatchesFooterActiveStatePipe } from '../../../ui/pipes/matches-footer-active-state.pipe';

/** The button that deletes the person's own account, fixed below their data. */
@Component({
  selector: 'app-account-deletion',
  template: `
    @if (true | matchesFooterActiveState) {
      <app-footer-fixed-buttons
        addClassButtonOne="har-delete"
        inlineColorButtonOne="app-red-base"
        fillButtonOne="outline"
        [showCancel]="false"
        [confirmText]="'DELETE_ACCOUNT' | translate"
        (confirm)="deleteSelf()"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FooterFixedButtonsComponent, MatchesFooterActiveStatePipe, TranslatePipe],
})
export class AccountDeletionComponent {
  private readonly account = inject(AccountManagerService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  /** Asks twice. Without the account the person is signed out. */
  protected deleteSelf(): Promise<void> {
    const remove = async () => {
      try {
        await this.account.deletePerson(this.account.person!);
      } catch (error) {
        // A cancelled deletion arrives as an error with this code. Returning here skips the steps
        // below, so the person stays signed in; other errors are thrown on to the page action.
        if (getErrorCode(error) === AccountManagerService.ERR_DELETION_CANCELLED) return;
        throw error;
      }
      // Runs only after the deletion has succeeded, so a failure keeps the sign-in.
      await this.account.forgetSignIn();
      // Setting a new root drops the page stack, so going back cannot reopen pages of the deleted
      // account.
      await this.navigation.navigateRoot('/login');
    };
    return this.action.run(remove, { confirm: () => this.account.deleteAccountWarning() });
  }
}
