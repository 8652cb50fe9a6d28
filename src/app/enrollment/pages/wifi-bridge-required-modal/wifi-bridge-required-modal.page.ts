/*
 * Explains that a bridge is needed and reports the person's answer to whoever opened the modal. It
 * does no navigation and starts no set-up itself: every button goes through `close`, which passes
 * on a role and a small data object, and the opener acts on the two together.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ModalController } from '../../../ui/modals/modal-controller';

/** Tells that a two-wire device is added through a bridge, and offers to set one up first. */
@Component({
  selector: 'app-wifi-bridge-required-modal',
  template: `
    <ion-header heading="" withoutBack>
      <ion-buttons slot="end">
        <app-enrollment-close-button (click)="close(roles.CANCEL)" />
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div class="app-web">
        <app-illustration name="enrollment/flashing-LED-bridge" />
        <h1>{{ 'WIFI_BRIDGE_REQUIRED' | translate }}</h1>
        <p>{{ 'SETUP_BRIDGE_BEFORE_DEVICE' | translate }}</p>
        <ion-button expand="block" color="app-green-base" (click)="close(roles.CONFIRM)">
          {{ 'SETUP_BRIDGE' | translate }}
        </ion-button>
        <ion-button expand="block" fill="clear" (click)="close(roles.CANCEL, { learnMore: true })">
          {{ 'LEARN_MORE' | translate }}
        </ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      display: grid;
      grid-template-rows: minmax(5rem, 1fr);
      gap: var(--app-space-3);
      max-width: 480px;
      min-height: 100%;
      padding-bottom: var(--app-space-4);
      text-align: center;
    }
    h1,
    p,
    ion-button {
      margin: 0;
    }
    h1 {
      font: var(--app-type-heading);
    }
    p {
      margin-bottom: var(--app-space-2);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentCloseButtonComponent,
    IllustrationComponent,
    IonButton,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class WifiBridgeRequiredModalPage {
  private readonly modals = inject(ModalController);

  /**
   * Templates see members of the class and not imported names, so the enum has to be exposed here.
   */
  protected readonly roles = AlertButtonRole;

  /**
   * The role alone doesn't tell the answers apart. Setting up a bridge gives `CONFIRM` with
   * `learnMore: false`; the close button gives `CANCEL` with `learnMore: false`; "learn more"
   * gives `CANCEL` too, but with `learnMore: true`. An opener that ignores the data would take
   * that last one for a plain dismissal.
   */
  protected close(role: AlertButtonRole, data = { learnMore: false }): Promise<boolean> {
    // The data goes first here, the reverse of the order in `close`.
    return this.modals.dismiss(data, role);
  }
}
