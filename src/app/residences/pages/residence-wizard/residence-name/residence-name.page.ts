/*
 * Asks for the name of a new residence and checks it before the wizard goes on. The name is
 * written straight into the shared draft, and continuing reloads the residences to check it
 * against them. While the page is shown to somebody without a home, it also looks for one when the
 * app resumes or a connection returns, and leaves the wizard if it finds one. Such a person can
 * log out from here as well, which discards the draft.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { exhaustMap, filter, merge, startWith } from 'rxjs';
import { ConnectionReturn } from '../../../../core/connection-return';
import { DialogService, plainButton } from '../../../../core/overlays/dialog.service';
import { AppPlatform } from '../../../../core/platform/app-platform';
import { regardless } from '../../../../core/util/async';
import { getLoggerForName } from '../../../../core/util/logging';
import { RxSubscriptionContext } from '../../../../core/util/subscriptions';
import { AccountManagerService } from '../../../../session/account/account-manager.service';
import { AppSessionService } from '../../../../session/app-session.service';
import { CommonSquareButtonComponent } from '../../../../ui/components/common-square-button.component';
import { InputStackedLabelComponent } from '../../../../ui/components/input-stacked-label.component';
import { AlertDialogManagerService } from '../../../../ui/dialogs/alert-dialog-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { IllustratedTaskComponent } from '../../../components/illustrated-task.component';
import { SetupWizardHeaderComponent } from '../../../components/setup-wizard-header.component';
import { NameVerificationResult, NameVerificationResultType } from '../../../models/name-verification';
import { ResidenceManagerService } from '../../../services/residence-manager.service';
import { ResidenceSetupWizardUtilityService } from '../../../services/residence-setup-wizard-utility.service';

const logger = getLoggerForName('ResidenceNamePage');

/** First step of a new residence. */
@Component({
  selector: 'app-residence-name',
  template: `
    <app-setup-wizard-header />
    <ion-content>
      <app-illustrated-task
        [heading]="'CREATE_YOUR_RESIDENCE' | translate"
        [text]="'ENTER_RESIDENCE_NAME_DESCRIPTION' | translate"
      >
        <app-input-stacked-label
          isRequired
          autocapitalize="words"
          [label]="'RESIDENCE_NAME' | translate"
          [placeHolder]="'RESIDENCE_NAME' | translate"
          [(value)]="residenceName"
        />
        <app-common-square-button (select)="onContinue()">{{ 'CONTINUE' | translate }}</app-common-square-button>
        @if (isNewUser) {
          <ion-button fill="clear" (click)="logout()">{{ 'LOGOUT' | translate }}</ion-button>
        }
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
    SetupWizardHeaderComponent,
    TranslatePipe,
  ],
})
export class ResidenceNamePage {
  private readonly residences = inject(ResidenceManagerService);
  private readonly session = inject(AppSessionService);
  private readonly account = inject(AccountManagerService);
  private readonly navigation = inject(NavController);
  private readonly alerts = inject(AlertDialogManagerService);
  private readonly dialogs = inject(DialogService);
  private readonly wizard = inject(ResidenceSetupWizardUtilityService);
  private readonly returns = inject(ConnectionReturn);
  private readonly action = pageAction({ endsWithPage: true });
  /**
   * Holds the search for homes for as long as the page is in view; entering fills it and leaving
   * clears it.
   */
  private readonly whileShown = new RxSubscriptionContext();

  /** Whoever was invited accepts in the browser, and has a home on their return. */
  ionViewWillEnter(): void {
    // startWith makes the first check on entry, without waiting for a resume. The first filter
    // lets people who already have a home add another without being sent away. exhaustMap drops
    // triggers that come during a load, so a resume and a return close together cause one request.
    // A rejection reaching the stream would end it and stop later checks, hence the wrapper around
    // the load.
    const foundHomes = merge(AppPlatform.resumeCycle, this.returns).pipe(
      startWith(undefined),
      filter(() => this.isNewUser),
      exhaustMap(() => regardless(this.session.loadResidentialBaseModels())),
      filter(() => !this.session.residences.isEmpty()),
    );
    this.whileShown.set(foundHomes.subscribe(() => void this.wizard.navigateBackToSourceContext()));
  }

  ionViewWillLeave(): void {
    // Ionic can keep this page alive below the next steps. A search still running would then pull
    // the person out of the wizard in the middle of the address.
    this.whileShown.clear();
  }

  get residenceName(): string {
    // The draft has no name at first, and the input needs a string.
    return this.residences.editingResidence.name ?? '';
  }

  set residenceName(name: string) {
    this.residences.editingResidence.name = name;
  }

  protected get isNewUser(): boolean {
    // Before the bootstrap the list is empty for everyone, so emptiness alone would take a person
    // with homes for a new one.
    return this.session.didBootstrap && this.session.residences.isEmpty();
  }

  protected onContinue(): Promise<void> {
    // A rejected name is a normal result and arrives in done with success unset; it is not an
    // error of the action. Both branches return their promise.
    return this.action.runCovered(() => this.verifyResidenceName(), {
      done: (result) =>
        result.success
          ? this.navigation.navigateForward('/residence-setup-wizard/residence-location-services')
          : this.showResidenceCreationErrorDialogForResult(result),
    });
  }

  protected async logout(): Promise<void> {
    // A failed logout is logged and goes no further, so the draft is still cleared and the login
    // page still opens.
    await this.account.logout().catch((error) => logger.warn('logout failure! -> ', error));
    // The draft belongs to a service and not to this page. Left there, the name would greet
    // whoever logs in next.
    this.residences.clearEditingResidence();
    await this.navigation.navigateRoot('/login');
  }

  /** Against the residences as the cloud has them now. */
  private async verifyResidenceName(): Promise<NameVerificationResult> {
    // Has to finish before the check, or a home added meanwhile on another device could be missed
    // and its name taken twice.
    await this.session.loadResidentialBaseModels();
    return this.residences.verifyResidenceName(this.residenceName);
  }

  private showResidenceCreationErrorDialogForResult({ type }: NameVerificationResult): Promise<HTMLIonAlertElement> {
    // A duplicate gets its own alert. Other failures, whatever their type, end in the dialog that
    // asks for a name.
    return type === NameVerificationResultType.ERR_DUPLICATE_NAME
      ? this.alerts.showDuplicateResidenceNameErrorAlert()
      : this.dialogs.tell({
          header: 'ENTER_RESIDENCE_NAME',
          buttons: [plainButton('DIALOGS_OK')],
        });
  }
}
