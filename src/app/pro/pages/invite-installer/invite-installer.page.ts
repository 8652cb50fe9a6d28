/*
 * Takes one e-mail address and sends it to ProService as an invitation for the organization whose
 * id stands in the route. The typed text lives in a signal, a computed check on it enables the
 * button, and the request runs through the page action. When that succeeds, a dialog confirms it
 * and the page returns to the installers list, which is also where cancelling leads. Entering the
 * page makes the navigation service enter the same organization, and a failure there is logged.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { confirmButton, DialogService } from '../../../core/overlays/dialog.service';
import { getLoggerForName } from '../../../core/util/logging';
import { emailPattern } from '../../../core/util/text';
import { parseIntSafe } from '../../../core/util/values';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';

const logger = getLoggerForName('InviteInstallerPage');

/** Invites somebody into the company by mail. */
@Component({
  selector: 'app-invite-installer',
  template: `
    <ion-header [heading]="'INVITE_INSTALLER' | translate" [backRoute]="installersPage" />
    <ion-content>
      <app-illustrated-task [text]="'INVITE_INSTALLERS_EXPLANATION' | translate">
        <app-input-stacked-label
          name="email"
          inputType="email"
          maxlength="512"
          [label]="'EMAIL' | translate"
          [placeHolder]="'EMAIL' | translate"
          [(value)]="inviteeEmail"
        />
        <app-common-square-button [disabled]="!canInvite()" (select)="inviteInstaller()">{{
          'INVITE' | translate
        }}</app-common-square-button>
        <ion-button fill="clear" (click)="leave()">{{ 'CANCEL' | translate }}</ion-button>
      </app-illustrated-task>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    IllustratedTaskComponent,
    InputStackedLabelComponent,
    IonButton,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class InviteInstallerPage {
  private readonly pro = inject(ProService);
  private readonly proNavigation = inject(ProNavigationService);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(DialogService);
  /**
   * Falls back to 0 when the route yields no usable number, so the paths and calls below can rely
   * on a number.
   */
  private readonly organizationId =
    parseIntSafe(inject(ActivatedRoute).snapshot.paramMap.get('residentialOrganizationId')) ?? 0;
  private readonly action = pageAction();

  /**
   * Must stay below organizationId, because field initialisers run from top to bottom. With id 42
   * this is /pro-user/users/42, shared by the header's back route and leave().
   */
  protected readonly installersPage = `/pro-user/users/${this.organizationId}`;
  protected readonly inviteeEmail = signal('');
  protected readonly canInvite = computed(() => emailPattern().test(this.inviteeEmail()));

  /**
   * Ionic calls this on every entry, also when a kept page is shown again, while the constructor
   * runs once for each instance.
   */
  ionViewWillEnter(): void {
    this.proNavigation
      .enterOrganization(this.organizationId)
      .catch((error) => logger.fatal('initialize() FATAL: ', error));
  }

  protected inviteInstaller(): Promise<void> {
    // The arrow function reads the address when the action calls it, not when it is created.
    const invite = () => this.pro.inviteInstaller(this.organizationId, this.inviteeEmail());
    return this.action.runCovered(invite, {
      done: async () => {
        const buttons = [confirmButton('DONE')];
        // Awaited before leaving, so the form stays behind the dialog until it has been answered.
        await this.dialogs.ask({ header: 'INVITATION_SENT_TITLE', message: 'INVITATION_SENT_MSG', buttons });
        await this.leave();
      },
    });
  }

  /**
   * Goes to a fixed path with the back animation, whatever page came before this one.
   */
  protected leave(): Promise<boolean> {
    return this.navigation.navigateBack(this.installersPage);
  }
}
