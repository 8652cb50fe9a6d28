import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AppPlatform } from '../../core/platform/app-platform';
import { EnrollmentProgressSpinnerComponent } from './enrollment-progress-spinner.component';
import {
  EnrollmentGraphicType,
  EnrollmentWifiSettingsGraphicComponent,
} from './enrollment-wifi-settings-graphic.component';
import { NothingFoundComponent } from './nothing-found.component';

const looks = {
  'vantra-smart': { devicePlaceholderText: 'HARLUND-XXXX', graphicHeight: '46vh', spinnerHeight: '25vh' },
  'load-center': { devicePlaceholderText: 'HDATA-XXXX', graphicHeight: '38vh', spinnerHeight: '20vh' },
};

/** The body of a step in which the person joins the access point of a switch or of a panel. */
@Component({
  selector: 'app-open-wifi-settings-view',
  template: `
    @let look = looks[enrollmentType()];
    @switch (state()) {
      @case ('ACTIVE') {
        <p>{{ 'WAITING_FOR_WIFI_DEVICE_DIRECT_CONNECTION' | translate }}</p>
        @if (showCancelOptions()) {
          <p>{{ 'WAITING_FOR_WIFI_DEVICE_DIRECT_CONNECTION_EXTENDED' | translate }}</p>
        }
        <app-enrollment-progress-spinner [height]="look.spinnerHeight" />
      }
      @case ('SUCCESS') {
        <p>{{ 'DEVICE_DIRECT_CONNECTION_ESTABLISHED' | translate }}</p>
        <app-enrollment-progress-spinner [height]="look.spinnerHeight" />
      }
      @case ('ERROR') {
        @if (explainsPermission()) {
          <h2>{{ 'ONE_MORE_THING' | translate }}</h2>
          <p>{{ 'YOUR_RUNNING_IOS_14' | translate }}</p>
          <p>{{ 'LOCAL_NETWORK_PERMISSION_DESCRIPTION' | translate }}</p>
        } @else {
          <app-nothing-found
            titleKey="COULD_NOT_CONNECT"
            messageKey="WAITING_FOR_WIFI_DEVICE_DIRECT_CONNECTION_FAILED"
          />
        }
      }
      @default {
        <p>{{ 'NEXT_USE_DEVICE_WIFI_FOR_DIRECT_CONNECT' | translate: { productType: productType() } }}</p>
        <p>{{ 'GO_TO_WIFI_SETTINGS_AND_SELECT_DEVICE' | translate: look }}</p>
        @if (isIphone) {
          <p>{{ 'IPHONE_OPENS_SETTINGS_OF_APP' | translate }}</p>
        }
        <app-enrollment-wifi-settings-graphic [enrollmentType]="enrollmentType()" [height]="look.graphicHeight" />
      }
    }
    @if (isIphone && (explainsPermission() || state() === 'ACTIVE')) {
      <p>{{ 'IPHONE_OPENS_SETTINGS_OF_APP' | translate }}</p>
    }
  `,
  styleUrl: './wizard-text.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    EnrollmentProgressSpinnerComponent,
    EnrollmentWifiSettingsGraphicComponent,
    NothingFoundComponent,
    TranslatePipe,
  ],
})
export class OpenWifiSettingsViewComponent {
  /** How the wait for the access point stands. */
  readonly state = input<'IDLE' | 'ACTIVE' | 'SUCCESS' | 'ERROR'>('IDLE');
  /** The wait takes longer than usual. */
  readonly showCancelOptions = input(false);
  /** The error is that iOS has yet to ask for access to the local network. */
  readonly explainsPermission = input(false);
  /** Translated. */
  readonly productType = input('');
  readonly enrollmentType = input<`${EnrollmentGraphicType}`>(EnrollmentGraphicType.VANTRA_SMART);

  protected readonly looks = looks;
  /** There an app can open no settings but its own. */
  protected readonly isIphone = AppPlatform.isIOS;
}
