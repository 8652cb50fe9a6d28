import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FooterProgress } from '../../ui/components/footer-fixed-buttons.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';
import { IotDeviceWifiJoinProgressDisplayComponent } from './iot-device-wifi-join-progress-display.component';

/** "joined" is for coming back to a join that has succeeded: it offers the next step. */
export type JoinState = 'joining' | 'failed' | 'joined';

/** The whole screen of a step that joins a device. Texts come translated; `ion-buttons` inside stand in the header. */
@Component({
  selector: 'app-join-view',
  template: `
    @let didFail = state() === 'failed';
    <app-wizard-page
      [heading]="heading()"
      [progress]="state() === 'joining' ? progress() : undefined"
      [confirmText]="
        didFail ? recoveryText() || ('TRY_AGAIN' | translate) : state() === 'joined' ? ('NEXT' | translate) : ''
      "
      [alternativeText]="didFail ? startOverText() : ''"
      [cancelText]="'CONTACT_SUPPORT_SHORT' | translate"
      [withoutCancel]="!didFail"
      (confirm)="didFail ? recover.emit() : next.emit()"
      (alternative)="startOver.emit()"
      (cancel)="contactSupport.emit()"
    >
      <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
      <app-iot-device-wifi-join-progress-display
        [showJoinFailure]="didFail"
        [isLocalNetworkJoinError]="isLocalNetworkJoinError()"
        [progressMessage]="progressMessage()"
        [userFriendlyErrorMessage]="failureMessage()"
        [errorCodeMessage]="('ERROR' | translate) + ': ' + joinError()"
      />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IotDeviceWifiJoinProgressDisplayComponent, TranslatePipe, WizardPageComponent],
})
export class JoinViewComponent {
  readonly heading = input('');
  readonly state = input<JoinState>('joining');
  readonly progress = input<FooterProgress>('indeterminate');
  readonly progressMessage = input('');
  readonly failureMessage = input('');
  /** What follows "Error: ". */
  readonly joinError = input('');
  readonly isLocalNetworkJoinError = input(false);
  /** In place of "Try Again". */
  readonly recoveryText = input('');
  /** With it a failure offers a third button. */
  readonly startOverText = input('');

  readonly recover = output<void>();
  readonly startOver = output<void>();
  readonly contactSupport = output<void>();
  readonly next = output<void>();
}
