import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';
import { NothingFoundComponent } from './nothing-found.component';

/** A device being handed its settings, or why that failed. Texts come translated. */
@Component({
  selector: 'app-iot-device-wifi-join-progress-display',
  template: `
    @if (showJoinFailure()) {
      <app-nothing-found
        messageKey=""
        [titleKey]="isLocalNetworkJoinError() ? 'COULD_NOT_CONNECT_TO_WIFI' : 'COULD_NOT_CONNECT'"
      >
        <p>{{ userFriendlyErrorMessage() }}</p>
        @if (errorCodeMessage()) {
          <p class="error-code">{{ errorCodeMessage() }}</p>
        }
      </app-nothing-found>
    } @else {
      <p>{{ progressMessage() }}</p>
      <app-flex-image
        height="50vh"
        [src]="'transfer-wifi-settings/transfer-wifi-settings.svg' | assetPath: 'enrollmentIllustration'"
      />
    }
  `,
  styleUrl: './wizard-text.scss',
  styles: `
    .error-code {
      font: var(--app-type-note);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, NothingFoundComponent],
})
export class IotDeviceWifiJoinProgressDisplayComponent {
  readonly showJoinFailure = input(false, { transform: booleanAttribute });
  /** The failure was that of joining the home's Wi-Fi network. */
  readonly isLocalNetworkJoinError = input(false, { transform: booleanAttribute });
  readonly userFriendlyErrorMessage = input('');
  readonly errorCodeMessage = input('');
  readonly progressMessage = input('');
}
