/*
 * Lists the members of an organization apart from the user's own entry, and shows the details of
 * one when it is focused. Each load enters the organization and stores its members in a signal,
 * from which the visible list is derived. Removing a member asks first and then loads the list
 * again, whether the request succeeded or failed. Going back closes the details before it leaves
 * the page.
 */
import { TitleCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResidentialOrganizationPermission } from '../../../cloud/models/residential-organization-permission';
import { cancelButton, confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { parseIntSafe } from '../../../core/util/values';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { AlertDialogManagerService } from '../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { FactComponent } from '../../components/fact.component';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';

/**
 * An entry is a permission that refers to a person, so its id identifies the permission and not
 * the person.
 */
type Installer = ResidentialOrganizationPermission;

/** The other members of the company: their list, or the details of one. */
@Component({
  selector: 'app-users',
  templateUrl: './users.page.html',
  styleUrl: './users.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    FactComponent,
    FlexOverlayComponent,
    IllustratedTaskComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    PageHeaderComponent,
    TitleCasePipe,
    TranslatePipe,
    TransparentOutlineButtonComponent,
  ],
})
export class UsersPage {
  private readonly proNavigation = inject(ProNavigationService);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(DialogService);
  private readonly alerts = inject(AlertDialogManagerService);
  /**
   * Stays null without a usable parameter instead of becoming 0, because the fallback in
   * organizationId works only for null and undefined.
   */
  private readonly routeId = parseIntSafe(inject(ActivatedRoute).snapshot.paramMap.get('residentialOrganizationId'));
  private readonly action = pageAction();
  private readonly members = signal<Installer[]>([]);
  protected readonly pro = inject(ProService);

  protected readonly load = pageLoad();
  /**
   * Drops entries without a person and the one that equals the user's own permission. While that
   * permission is undefined, the comparison removes nobody.
   */
  protected readonly installers = computed(() =>
    this.members().filter(({ id, person }) => person && id !== this.pro.organizationPermission?.id),
  );
  /**
   * Undefined stands for the list, a value for the details of that member.
   */
  protected readonly focusedInstaller = signal<Installer | undefined>(undefined);

  /**
   * A getter rather than a field, so that an id which ProService receives only after this page was
   * constructed is still found.
   */
  private get organizationId(): number | null {
    return this.routeId ?? this.pro.organizationId;
  }

  ionViewWillEnter(): void {
    void this.initialize();
  }

  protected initialize(): Promise<void> {
    // The focused entry belongs to the previous list and may be gone from the next one, so the
    // page returns to the list before loading.
    this.focusedInstaller.set(undefined);
    // The first function fetches and the second stores what it returned. If no organization could
    // be entered, the empty array replaces the former members.
    return this.load.run(
      async () =>
        (await this.proNavigation.enterOrganization(this.routeId)) ? this.pro.getInstallersForOrganization() : [],
      (members) => this.members.set(members),
    );
  }

  protected removeInstaller({ person }: Installer): Promise<void> {
    const buttons = [cancelButton(), confirmButton('REMOVE')];
    // The address is read inside the arrow function, after the confirmation below has made sure
    // that there is a person with one. That order is what permits the non-null assertion.
    return this.action.runCovered(() => this.pro.removeInstaller(this.organizationId, person!.email), {
      // Without an address this gives false and no dialog opens, which counts as a refusal.
      confirm: async () =>
        !!person?.email && this.dialogs.ask({ header: 'REMOVE_INSTALLER', message: 'REMOVE_INSTALLER_MSG', buttons }),
      // Loading again also clears the focused member, so a removal from the details ends on the
      // updated list.
      done: () => this.initialize(),
      // A removal without an answer may have happened.
      failed: () => Promise.all([this.alerts.showGenericErrorAlert(), this.initialize()]),
    });
  }

  protected navigateToInviteInstaller(): Promise<boolean> {
    // Uses the getter, so the path is complete even if this page was opened without an id of its
    // own.
    return this.navigation.navigateForward(`/pro-user/users/${this.organizationId}/invite-installer`);
  }

  /**
   * With details open, the first call only closes them and the second leaves for the
   * organization's page.
   */
  protected back(): void {
    if (this.focusedInstaller()) this.focusedInstaller.set(undefined);
    else void this.navigation.navigateBack(`/pro-user/organization-details/${this.organizationId}`);
  }
}
