/*
 * Explains in a modal that the load center is offline and leads on to the help page. There are two
 * ways out, and both dismiss the modal with an empty data object, so whoever opened it can tell
 * them apart by the role alone. Declining ends there, while accepting goes on to the help once the
 * modal has been dismissed.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { IconComponent } from '../../../ui/components/icon.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ModalController } from '../../../ui/modals/modal-controller';

/** Says what an offline panel means for the home, and offers help. */
@Component({
  selector: 'app-load-center-offline-warning',
  template: `
    <ion-header heading="" withoutBack>
      <ion-buttons slot="end">
        <ion-button [attr.aria-label]="'SPOKEN.CLOSE' | translate" (click)="onCancel()"><app-close-icon /></ion-button>
      </ion-buttons>
    </ion-header>

    <ion-content appCustomBackListener (back)="onCancel()">
      <div class="app-web">
        <app-icon name="generic/icon-no-wifi_white" />
        <h1>{{ 'YOUR_LOAD_CENTER_IS_OFFLINE' | translate }}</h1>
        <p>{{ 'YOUR_LOAD_CENTER_IS_OFFLINE_MESSAGE_PART_1' | translate }}</p>
        <p>{{ 'YOUR_LOAD_CENTER_IS_OFFLINE_MESSAGE_PART_2' | translate }}</p>
      </div>
    </ion-content>

    <app-footer-fixed-buttons
      [confirmText]="'GET_BACK_ONLINE' | translate"
      [cancelText]="'DISMISS' | translate"
      (confirm)="onContinue()"
      (cancel)="onCancel()"
    />
  `,
  styles: `
    .app-web {
      padding-block: var(--app-space-6) 140px;
      text-align: center;
    }
    app-icon {
      height: 16vh;
    }
    h1 {
      margin-top: var(--app-space-5);
      font: var(--app-type-display);
    }
    p {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackListenerDirective,
    FooterFixedButtonsComponent,
    IconComponent,
    IonButton,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class LoadCenterOfflineWarningPage {
  private readonly modals = inject(ModalController);
  private readonly navigation = inject(NavController);

  /**
   * The close icon, the footer's dismiss button and the back listener all end here, so each of
   * them reports the same CANCEL role.
   */
  protected onCancel(): Promise<boolean> {
    return this.modals.dismiss({}, AlertButtonRole.CANCEL);
  }

  /**
   * Reports CONFIRM and then navigates by itself, so the opener does not have to open the help
   * page.
   */
  protected async onContinue(): Promise<void> {
    // Awaited so that the modal has been dismissed before the page beneath it changes; the other
    // way round, the help page would come up behind it. The boolean it resolves to is not looked
    // at, so navigation follows either answer.
    await this.modals.dismiss({}, AlertButtonRole.CONFIRM);
    await this.navigation.navigateForward('/load-center/panel-help-offline');
  }
}
