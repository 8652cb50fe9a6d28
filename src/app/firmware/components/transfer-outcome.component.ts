import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../ui/components/illustration.component';

/** How the transfer of an image has ended. Content inside tells more. */
@Component({
  selector: 'app-transfer-outcome',
  template: `
    <app-illustration size="md" [name]="didFail() ? 'communication-error' : 'illustration-system-updates'" />
    <h2>
      {{ (didFail() ? 'WIFI_LOCAL_OTA_STATE.UPDATE_ERROR' : 'WIFI_LOCAL_OTA_STATE.UPDATE_COMPLETE') | translate }}
    </h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      padding-top: var(--app-space-6);
      text-align: center;
    }
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-3);
      font: var(--app-type-heading);
    }
  `,
  host: { role: 'status' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, TranslatePipe],
})
export class TransferOutcomeComponent {
  readonly didFail = input(false, { transform: booleanAttribute });
}
