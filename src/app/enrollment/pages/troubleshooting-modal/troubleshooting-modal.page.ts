import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ModalController } from '../../../ui/modals/modal-controller';
import { EnrollmentTroubleshootingAction } from '../../models/troubleshooting-action';

/** What to check when no bridge finds a two-wire device. */
@Component({
  selector: 'app-enrollment-troubleshooting-modal',
  template: `
    <ion-header heading="" withoutBack>
      <ion-buttons slot="end">
        <app-enrollment-close-button (click)="cancel()" />
      </ion-buttons>
    </ion-header>
    <ion-content appCustomBackListener (back)="cancel()">
      <div class="app-web">
        <h2>{{ 'NOT_SEEING_YOUR_DEVICE' | translate }}</h2>
        <ul>
          <li>
            <button type="button" (click)="choose(actions.SHOW_ENROLLMENT_MODE_HELP)">
              <span [innerHTML]="'ENROLLMENT_TROUBLESHOOTING_STEPS.TWO_WIRE.PART_1' | translate"></span>
            </button>
          </li>
          <li [innerHTML]="'ENROLLMENT_TROUBLESHOOTING_STEPS.TWO_WIRE.PART_2' | translate"></li>
        </ul>
        <button type="button" (click)="choose(actions.CONTACT_SUPPORT)">
          <span [innerHTML]="'ENROLLMENT_TROUBLESHOOTING_STEPS.CONTACT_SUPPORT' | translate"></span>
        </button>
      </div>
    </ion-content>
  `,
  styleUrls: ['../../components/wizard-text.scss', '../../components/help-text.scss'],
  styles: `
    .app-web {
      padding-bottom: var(--app-space-4);
    }
    button {
      display: block;
      min-height: var(--app-touch);
      padding: 0;
      font: inherit;
      color: inherit;
      text-align: start;
      background: none;
      cursor: pointer;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CustomBackListenerDirective,
    EnrollmentCloseButtonComponent,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class EnrollmentTroubleshootingModalPage {
  private readonly modals = inject(ModalController);

  protected readonly actions = EnrollmentTroubleshootingAction;

  protected choose(action: EnrollmentTroubleshootingAction): Promise<boolean> {
    return this.modals.dismiss(action, AlertButtonRole.CONFIRM);
  }

  protected cancel(): Promise<boolean> {
    return this.modals.dismiss(undefined, AlertButtonRole.CANCEL);
  }
}
