import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { LoadingController } from '@ionic/angular/loading-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ChangePasswordFormComponent } from '../../../account/components/change-password-form.component';
import { MissingPersonComponent } from '../../../account/components/missing-person.component';
import { PersonFieldsComponent } from '../../../account/components/person-fields.component';
import { PasswordManagerService } from '../../../account/services/password-manager.service';
import { PersonEditorService } from '../../../account/services/person-editor.service';
import { cancelButton, confirmButton, DialogService, plainButton } from '../../../core/overlays/dialog.service';
import { runWithLoadingOverlay } from '../../../core/overlays/loading-overlay';
import { mapAsync } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { emailPattern } from '../../../core/util/text';
import { ProService } from '../../../pro/services/pro.service';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { MatchesFooterActiveStatePipe } from '../../../ui/pipes/matches-footer-active-state.pipe';
import { describeAccess, residencesByAccess, ResidenceUser } from '../../models/residence-users';
import { InvitationManagerService } from '../../services/invitation-manager.service';
import { ResidenceManagerService } from '../../services/residence-manager.service';

const logger = getLoggerForName('UserListPage');

export enum UserListViewMode {
  mainUserList = 'mainUserList',
  editMainUser = 'editMainUser',
  changePassword = 'changePassword',
  inviteUser = 'inviteUser',
  editInvitedUser = 'editInvitedUser',
}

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
    ChangePasswordFormComponent,
    CloseIconComponent,
    CommonSquareButtonComponent,
    FooterFixedButtonsComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonCheckbox,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    LoadFailureComponent,
    MatchesFooterActiveStatePipe,
    MissingPersonComponent,
    PageHeaderComponent,
    PersonFieldsComponent,
    RouterLink,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class UserListPage {
  private readonly session = inject(AppSessionService);
  private readonly invitations = inject(InvitationManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly loadings = inject(LoadingController);
  private readonly navigation = inject(NavController);
  private readonly translate = inject(TranslateService);
  private readonly action = pageAction();
  private readonly whileShown = new RxSubscriptionContext();

  protected readonly account = inject(AccountManagerService);
  protected readonly residences = inject(ResidenceManagerService);
  protected readonly pro = inject(ProService);
  protected readonly editor = inject(PersonEditorService);
  protected readonly passwords = inject(PasswordManagerService);
  protected readonly passwordRules = this.passwords.createRules();

  protected readonly Mode = UserListViewMode;
  protected readonly titles = titles;
  protected readonly view = signal(UserListViewMode.mainUserList);
  protected readonly describeAccess = describeAccess;

  protected readonly invitee = this.invitations.editingInvitee;
  protected readonly chosenHomes = signal<ReadonlySet<number>>(new Set());
  protected readonly canInvite = computed(
    () => !!this.chosenHomes().size && emailPattern().test(this.invitee.email ?? ''),
  );

  private readonly editedEmail = signal('');
  protected readonly editedUser = computed(() =>
    this.residences.residenceUsers.find(({ email }) => email === this.editedEmail()),
  );
  protected readonly sections = computed(() => {
    const { accepted, pending, uninvited } = residencesByAccess(this.editedUser()!, this.residences.ownedResidences);
    return [
      { title: 'ACCEPTED', status: 'ACTIVE_USER', residences: accepted, canRevoke: true },
      { title: 'PENDING', status: 'PENDING', residences: pending, canRevoke: true, canResend: true },
      { title: 'NOT_INVITED', status: 'NOT_INVITED', residences: uninvited },
    ];
  });

  ionViewWillEnter(): void {
    this.whileShown.set(this.session.onAnyResidenceStateChange.subscribe(() => void this.loadUsers()));
    void this.loadUsers();
  }

  ionViewWillLeave(): void {
    this.whileShown.clear();
  }

  protected fullName({ person }: ResidenceUser): string {
    return [person?.firstName, person?.lastName].filter(Boolean).join(' ');
  }

  // The own account

  protected editSelf(): void {
    this.editor.start();
    this.view.set(UserListViewMode.editMainUser);
  }

  protected savePerson(): Promise<void> {
    return this.action.run(() => this.editor.save(), {
      done: (isSaved) => isSaved && this.view.set(UserListViewMode.mainUserList),
    });
  }

  protected submitPasswordChange(): Promise<void> {
    return this.action.run(() => this.passwords.changePassword(), {
      done: async (isChanged) => {
        if (!isChanged) return;
        await this.passwords.sendAlert(this.text('PASSWORD_CHANGED'));
        this.view.set(this.editor.savable() ? UserListViewMode.editMainUser : UserListViewMode.mainUserList);
      },
    });
  }

  /** Asks twice. Without the account the person is signed out. */
  protected deleteSelf(): Promise<void> {
    const remove = async () => {
      if (!(await this.account.deleteAccountWarning())) return;
      await this.account.deletePerson(this.account.person!);
      await this.account.logout().catch((error) => logger.debug('the account has gone: ', error));
      await this.navigation.navigateRoot('/login');
    };
    return this.action.run(remove, {
      failed: (error) => error !== 'Delete failed.' && this.alerts.showGenericErrorAlert(error),
    });
  }

  // Other people

  protected editPerson({ email }: ResidenceUser): void {
    this.editedEmail.set(email);
    this.view.set(UserListViewMode.editInvitedUser);
  }

  protected choose(residenceId: number, isChosen: boolean): void {
    const others = [...this.chosenHomes()].filter((id) => id !== residenceId);
    this.chosenHomes.set(new Set(isChosen ? [...others, residenceId] : others));
  }

  /** By the form, or again for one residence. */
  protected async inviteUser(email = this.invitee.email, residenceId?: number): Promise<void> {
    const homes = residenceId ? [residenceId] : [...this.chosenHomes()];
    if (!email?.includes('@')) return this.sendAlert(this.text('ENTER_VALID_EMAIL'));
    if (!homes.length) return this.sendAlert(this.text('SELECT_RESIDENCE_TO_INVITE_USER'));
    const invite = async () =>
      (await this.confirmInvitation())
        ? runWithLoadingOverlay(this.loadings, () => this.completeInvitations(homes, email))
        : undefined;
    await this.action.run(invite, {
      done: async (isSent) => {
        if (isSent === undefined) return;
        this.view.set(UserListViewMode.mainUserList);
        await this.sendAlert(
          isSent
            ? this.text('INVITATION_SENT_TO_WITH_SPACE') + email + this.text('SUCCESSFULLY_EXCLAMATION')
            : this.text('INVITATION_SENDING_FAILED'),
        );
      },
    });
  }

  protected revokeUser(residenceId: number, email: string): Promise<void> {
    const remove = async () => {
      const isRemoved = await this.residences.deleteUser(residenceId, email, true, false);
      await this.loadUsers();
      if (isRemoved) return true;
      // The answer may have been lost.
      const user = this.residences.residenceUsers.find((other) => other.email === email);
      return !this.residences.areUsersMissing() && !user?.residences.some(({ id }) => id === residenceId);
    };
    const revoke = async () =>
      (await this.residences.showDeleteWarning('DELETE_USER', 'DELETE_USER_WARNING'))
        ? runWithLoadingOverlay(this.loadings, remove)
        : undefined;
    return this.action.run(revoke, {
      done: async (isRevoked) => {
        if (isRevoked === undefined) return;
        if (!isRevoked) return void (await this.alerts.showGenericErrorAlert());
        this.view.set(UserListViewMode.mainUserList);
        await this.residences.showSuccess();
      },
    });
  }

  protected async smartBack(): Promise<void> {
    if (this.editor.savable()) {
      if (!(await this.residences.confirmDoNotSave())) return;
      this.editor.discard();
    }
    switch (this.view()) {
      case UserListViewMode.mainUserList:
        await this.navigation.navigateBack('landing-tabs/devices');
        return;
      case UserListViewMode.changePassword:
        this.view.set(UserListViewMode.editMainUser);
        return;
    }
    this.view.set(UserListViewMode.mainUserList);
  }

  /** The list shows also what a partly failed round has sent. */
  private async completeInvitations(homes: readonly number[], email: string): Promise<boolean> {
    try {
      await mapAsync(homes, (id) => this.invitations.inviteUser(email, id));
      this.chosenHomes.set(new Set());
      return true;
    } catch (error) {
      logger.warn('could not send all invitations: ', error);
      return false;
    } finally {
      await this.loadUsers();
    }
  }

  protected async loadUsers(): Promise<void> {
    try {
      await this.session.waitForBootstrap();
      await this.residences.setResidenceUsers();
    } catch (error) {
      logger.fatal('FATAL - User List Page', error);
    }
  }

  private confirmInvitation(): Promise<boolean> {
    const buttons = [cancelButton(), confirmButton('OK')];
    return this.dialogs.ask({ header: 'INVITE_A_USER', message: 'INVITE_USER_MESSAGE', buttons });
  }

  private async sendAlert(message: string): Promise<void> {
    await this.dialogs.tell({ message: { literal: message }, buttons: [plainButton('DIALOGS_OK')] });
  }

  private text(key: string): string {
    return this.translate.instant(key);
  }
}
