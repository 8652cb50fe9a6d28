/*
 * Holds the person's own account and the users of their residences in one page that switches
 * between five views. A signal names the current view; the edit methods move forward and smartBack
 * moves back, asking first if there are unsaved edits. While the page is shown, a change in any
 * residence loads the users again. The page provides its own person editor, so edits last across
 * views but are not shared with other pages.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ChangePasswordFormComponent } from '../../../account/components/change-password-form.component';
import { MissingPersonComponent } from '../../../account/components/missing-person.component';
import { PersonFieldsComponent } from '../../../account/components/person-fields.component';
import { PersonEditorService } from '../../../account/services/person-editor.service';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { pageAction } from '../../../ui/pages/page-action';
import type { ResidenceUser } from '../../models/residence-users';
import { ResidenceManagerService } from '../../services/residence-manager.service';
import { UserAccessService } from '../../services/user-access.service';
import { AccountDeletionComponent } from './account-deletion.component';
import { InviteUserComponent } from './invite-user.component';
import { UserAccessComponent } from './user-access.component';
import { UserRowsComponent } from './user-rows.component';

/**
 * Views within one page, not addresses of their own, so going back between them is the work of
 * smartBack and not of the router.
 */
export enum UserListViewMode {
  mainUserList = 'mainUserList',
  editMainUser = 'editMainUser',
  changePassword = 'changePassword',
  inviteUser = 'inviteUser',
  editInvitedUser = 'editInvitedUser',
}

/**
 * The Record type makes the compiler ask for a title whenever a view is added. Both edit views
 * share one title key.
 */
const titles: Record<UserListViewMode, string> = {
  mainUserList: 'USERS',
  editMainUser: 'EDIT_USER',
  changePassword: 'CHANGE_PASSWORD',
  inviteUser: 'INVITE_A_USER',
  editInvitedUser: 'EDIT_USER',
};

/** The person's own account, and everybody with whom they share their residences. */
@Component({
  selector: 'app-user-list',
  templateUrl: './user-list.page.html',
  styleUrl: './user-list.page.scss',
  providers: [PersonEditorService],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AccountDeletionComponent,
    ChangePasswordFormComponent,
    InviteUserComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    LoadFailureComponent,
    MissingPersonComponent,
    PageHeaderComponent,
    PersonFieldsComponent,
    TranslatePipe,
    TransparentOutlineButtonComponent,
    UserAccessComponent,
    UserRowsComponent,
  ],
})
export class UserListPage {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();
  /**
   * Holds the subscription that lasts from entering the page to leaving it.
   */
  private readonly whileShown = new RxSubscriptionContext();

  protected readonly account = inject(AccountManagerService);
  protected readonly residences = inject(ResidenceManagerService);
  protected readonly access = inject(UserAccessService);
  protected readonly editor = inject(PersonEditorService);

  /**
   * Lets the template compare the view with the enum values.
   */
  protected readonly Mode = UserListViewMode;
  protected readonly titles = titles;
  protected readonly view = signal(UserListViewMode.mainUserList);
  /**
   * Kept by the page, so the choice outlasts a change of view.
   */
  protected readonly chosenHomes = signal<ReadonlySet<number>>(new Set());
  /**
   * An address and not a user object, so the user can be looked up afresh after the list has been
   * loaded again. Empty until a user is first opened.
   */
  protected readonly editedEmail = signal('');

  /**
   * Subscribes before the first load, so a change that comes in during that load starts another
   * one. Neither load is awaited, and entering the page does not wait for them.
   */
  ionViewWillEnter(): void {
    this.whileShown.set(this.session.onAnyResidenceStateChange.subscribe(() => void this.access.loadUsers()));
    void this.access.loadUsers();
  }

  /**
   * Ionic can keep the page alive after it is left, so waiting for its destruction would let
   * hidden pages go on loading users.
   */
  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  protected editSelf(): void {
    this.view.set(UserListViewMode.editMainUser);
  }

  protected editUser({ email }: ResidenceUser): void {
    this.editedEmail.set(email);
    this.view.set(UserListViewMode.editInvitedUser);
  }

  protected savePerson(): Promise<void> {
    return this.action.run(() => this.editor.save(), {
      // A save without success keeps the edit view and its entries.
      done: (isSaved) => isSaved && this.view.set(UserListViewMode.mainUserList),
    });
  }

  protected async smartBack(): Promise<void> {
    // Asked before the view is looked at, so unsaved edits are caught wherever the person goes
    // back from. Declining stops here and changes nothing.
    if (this.editor.savable()) {
      if (!(await this.residences.confirmDoNotSave())) return;
      // The editor belongs to the page and outlives the edit view, so leaving that view alone
      // would not drop the edits.
      this.editor.discard();
    }
    // Goes back one level at a time: from the password view to the person's own data, then to the
    // list, then to the devices tab.
    switch (this.view()) {
      case UserListViewMode.mainUserList:
        await this.navigation.navigateBack('landing-tabs/devices');
        return;
      case UserListViewMode.changePassword:
        this.view.set(UserListViewMode.editMainUser);
        return;
    }
    // Reached from the remaining three views, which all lie directly below the list.
    this.view.set(UserListViewMode.mainUserList);
  }
}
