/*
 * Fills the gap where a form would stand, choosing by the state of the session and the account.
 * The overlay counts as loading until the bootstrap is done. A person with an access token id is
 * asked to try again later, because signing in is not what is missing; anyone else gets a button
 * to the login page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { FlexOverlayComponent } from '../../ui/components/flex-overlay.component';

/** Takes the place of a form while nobody is known: not loaded yet, not to be loaded, or not signed in. */
@Component({
  selector: 'app-missing-person',
  template: `
    <app-flex-overlay [isLoading]="!session.didBootstrap">
      @if (account.hasAccessTokenId) {
        <span>{{ 'GENERIC_ERROR_TRY_AGAIN_LATER' | translate }}</span>
      } @else {
        <ion-button color="app-green-base" routerLink="/login">{{ 'LOGIN' | translate }}</ion-button>
      }
    </app-flex-overlay>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexOverlayComponent, IonButton, RouterLink, TranslatePipe],
})
export class MissingPersonComponent {
  protected readonly session = inject(AppSessionService);
  protected readonly account = inject(AccountManagerService);
}
