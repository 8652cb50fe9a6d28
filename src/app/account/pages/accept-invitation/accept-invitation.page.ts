/*
 * Takes an invitation from the query parameters of a link and posts its acceptance to the cloud as
 * soon as the page is entered. Each set of parameters runs through acceptFrom(), which selects the
 * app and loads the cloud address, and then accept(), which builds the request from both. The
 * outcome comes back as an error text, empty for success, and showOutcome() turns it into the two
 * signals for the template. Leaving the page ends the listening and resets the project choice.
 */
import { HttpClient } from '@angular/common/http';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Params } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, EMPTY, switchMap } from 'rxjs';
import { CloudAuth } from '../../../cloud/cloud-auth';
import { cloudCall, replyOrFound } from '../../../cloud/cloud-call';
import { errorText, ignoreGone, isRefusal } from '../../../core/util/errors';
import { getLoggerForName } from '../../../core/util/logging';
import { RxSubscriptionContext } from '../../../core/util/subscriptions';
import { AccountManagerService } from '../../../session/account/account-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { BaseUrlManagerService } from '../../../session/connection/base-url-manager.service';
import { ProjectManagerService } from '../../../session/project-manager.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { errorSummary } from '../../../ui/dialogs/error-text';
import { ProjectAppId } from '../../models/project-app-id';
import { neverReuseRoutesInTestBuilds } from '../../services/fresh-pages';

const logger = getLoggerForName('AcceptInvitationPage');

/**
 * The Record type makes the compiler ask for a path whenever an app is added to the enum.
 */
const invitationPaths: Record<ProjectAppId, string> = {
  [ProjectAppId.VANTRA_SMART]: '/Invitations/',
  [ProjectAppId.ZELMORIN]: '/QpxInvitations/',
  [ProjectAppId.NEXARA]: '/NexaraInvitations/',
  [ProjectAppId.HCS]: '/Invitations/',
};

/** Accepts the invitation of the link that opened the page. */
@Component({
  selector: 'app-accept-invitation',
  templateUrl: './accept-invitation.page.html',
  styleUrls: ['../../account-form.scss', '../../account-result.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CommonSquareButtonComponent, IonButton, IonContent, IonHeader, IonIcon, IonToolbar, TranslatePipe],
})
export class AcceptInvitationPage {
  private readonly http = inject(HttpClient);
  private readonly auth = inject(CloudAuth);
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly baseUrl = inject(BaseUrlManagerService);
  private readonly route = inject(ActivatedRoute);
  private readonly navigation = inject(NavController);
  private readonly subscriptions = new RxSubscriptionContext();
  /**
   * Set only after a success, so a failed invitation can be tried again on the same page.
   */
  private acceptedId?: string;

  protected readonly projects = inject(ProjectManagerService);
  /**
   * While an acceptance is running, success is false and error is empty; at most one of them
   * reports an outcome.
   */
  protected readonly success = signal(false);
  protected readonly error = signal('');

  constructor() {
    neverReuseRoutesInTestBuilds();
  }

  ionViewWillEnter(): void {
    // With switchMap, newer parameters drop the outcome of an older attempt, though a request
    // already sent may still take effect. The catchError sits inside, so a failed attempt ends
    // alone and the page goes on listening for parameters.
    const acceptances = this.route.queryParams.pipe(
      switchMap((parameters) =>
        defer(() => this.acceptFrom(parameters)).pipe(
          catchError((error) => {
            logger.fatal('fatal error in consumeRouteParameters(): ', error);
            return EMPTY;
          }),
        ),
      ),
    );
    this.subscriptions.set(acceptances.subscribe(({ error }) => this.showOutcome(error)));
  }

  ionViewWillLeave(): void {
    this.subscriptions.clear();
    // acceptFrom() has switched the current app to the one in the link; that choice should not
    // outlast the page.
    this.projects.defaultProject();
  }

  protected getStarted(): Promise<boolean> {
    return this.navigation.navigateForward(this.account.isLoggedIn ? '/landing-tabs/devices' : '/login');
  }

  private showOutcome(error: string): void {
    this.error.set(error);
    this.success.set(!error);
  }

  /** The text of a failure; an empty one after success. */
  private async acceptFrom({ accessTokenId, ...parameters }: Params): Promise<{ error: string }> {
    // Clears the last outcome, so that it is not on show while the next link is processed.
    this.success.set(false);
    this.error.set('');
    // The access token was split off in the signature, which keeps it out of this log line.
    logger.info('consumption params: ', parameters);
    const { appId = '0', invitationId = '1', invitationType = '' } = parameters;
    // The app and the cloud address must both be in place before accept(), which reads them to
    // build the URL.
    this.projects.currentAppId = appId;
    await this.baseUrl.loadStoredCloudUrl();
    const { currentAppId, projectInfo } = this.projects;
    logger.info('acceptInvitation - Url Params: ', currentAppId, invitationId, invitationType, projectInfo);
    // A token in the link goes before the stored one, so the link also works for somebody who is
    // not signed in here.
    return this.accept(invitationId, accessTokenId ?? this.auth.getAccessTokenId() ?? '');
  }

  private async accept(invitationId: string, token: string): Promise<{ error: string }> {
    // Coming back to the page delivers the link again, and the cloud takes an invitation once.
    if (invitationId === this.acceptedId) return { error: '' };
    // The id comes from a link: it names an invitation and can't lead anywhere else.
    if (['', '.', '..'].includes(invitationId)) return { error: 'INVITATION_NOT_FOUND' };
    // Encoding keeps the id to one path segment: 'a/b' becomes 'a%2Fb'. It leaves dots as they
    // are, hence the check above. App 'nexara' with id '12' gives '/NexaraInvitations/12/accept'.
    const path = `${invitationPaths[this.projects.currentAppId]}${encodeURIComponent(invitationId)}/accept`;
    const url = `${this.baseUrl.currentBaseUrl}/api${path}`;
    logger.info('acceptInvite - accept url: ', url);
    try {
      // A function and not a promise, because isTaken() below has to send the same request anew.
      const send = () => cloudCall(this.http.post(`${url}?access_token=${encodeURIComponent(token)}`, {}));
      // The cloud forgets an invitation that it has taken.
      const isTaken = () =>
        send()
          .catch(ignoreGone)
          .then(() => true);
      const reply = await replyOrFound<unknown>(send(), isTaken);
      logger.info('acceptInvite - response : ', reply);
      this.acceptedId = invitationId;
      // The invitation is already accepted at this point, so trouble with loading is logged and
      // must not turn the result into an error.
      await this.loadNewResidence().catch((error) => logger.warn('could not load the new residence', error));
      return { error: '' };
    } catch (failure) {
      logger.error('acceptInvite - ERROR: ', errorSummary(failure));
      const fallback = isRefusal(failure) ? 'INVITATION_NOT_FOUND' : 'GENERIC_ERROR_TRY_AGAIN_LATER';
      // With ||, an empty error text also gives way to the fallback.
      return { error: errorText(failure) || fallback };
    }
  }

  /** The start-up may have listed the person's residences before the cloud added this one. */
  private async loadNewResidence(): Promise<void> {
    // Waiting comes first, so that the conditions below are read after the start-up has settled
    // them.
    await this.session.waitForBootstrap();
    if (this.account.isLoggedIn && this.projects.isMyHarlund) await this.session.loadResidentialBaseModels();
  }
}
