import { ChangeDetectionStrategy, Component, DestroyRef, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { cloudCall } from '../../../cloud/cloud-call';
import { PersonApi } from '../../../cloud/services';
import { DialogService, plainButton } from '../../../core/overlays/dialog.service';
import { regardless } from '../../../core/util/async';
import { getLoggerForName } from '../../../core/util/logging';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { pageAction } from '../../../ui/pages/page-action';
import { MissingPersonComponent } from '../../components/missing-person.component';
import { AfterSignInService } from '../../services/after-sign-in.service';

const logger = getLoggerForName('VerifyEmailPage');

/** Waits until the person has followed the link in the mail. */
@Component({
  selector: 'app-verify-email',
  templateUrl: './verify-email.page.html',
  styleUrls: ['../../account-form.scss', './verify-email.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    CustomBackButtonComponent,
    EnrollmentCloseButtonComponent,
    IllustrationComponent,
    MissingPersonComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonToolbar,
    NgHardbRealTimeWatcherDirective,
    TranslatePipe,
  ],
})
export class VerifyEmailPage {
  private readonly personApi = inject(PersonApi);
  private readonly session = inject(AppSessionService);
  private readonly afterSignIn = inject(AfterSignInService);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(DialogService);
  private readonly action = pageAction({ endsWithPage: true });

  protected readonly account = inject(AccountManagerService);

  constructor() {
    const leaving = new AbortController();
    inject(DestroyRef).onDestroy(() => leaving.abort());
    this.account
      .waitForUserEmailVerification(undefined, undefined, leaving.signal)
      .catch((error) => logger.warn('the address was not verified in time: ', error));
  }

  protected close(): Promise<boolean> {
    return this.navigation.navigateRoot('/login');
  }

  /** An invitation may have been accepted in the browser, too: whoever has a home by now needs no new one. */
  protected continue(): Promise<void> {
    return this.action.runCovered(() => regardless(this.session.loadResidentialBaseModels()), {
      done: () => this.afterSignIn.openFirstPage('Forward'),
    });
  }

  protected resend(): Promise<void> {
    const send = () => cloudCall(this.personApi.verifyEmail(this.account.personId!));
    const buttons = [plainButton('DIALOGS_OK')];
    return this.action.runCovered(send, {
      done: () => this.dialogs.tell({ header: 'EMAIL_RESENT.TITLE', message: 'EMAIL_RESENT.MESSAGE', buttons }),
    });
  }
}
