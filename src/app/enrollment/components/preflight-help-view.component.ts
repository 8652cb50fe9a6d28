import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SupportContactCardComponent } from '../../support/components/support-contact-card.component';
import { ContentOverflowGradientComponent } from '../../ui/components/content-overflow-gradient.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';
import { enrollmentHelpInstructionsForModelType } from '../models/help-instructions';
import { DeviceEnrollmentHelpContentComponent } from './device-enrollment-help-content.component';

/** A whole screen that tells how to put a device into enrollment mode. `ion-buttons` inside stand in the header. */
@Component({
  selector: 'app-preflight-help-view',
  template: `
    <app-wizard-page [heading]="helpMetadata().titleKey ?? '' | translate" [backRoute]="backRoute()">
      <ng-content select="ion-buttons" ngProjectAs="ion-buttons" />
      <app-device-enrollment-help-content [options]="helpMetadata()" />
      <app-support-contact-card />
      <app-content-overflow-gradient />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* The wizard page leaves that room already. */
    app-content-overflow-gradient {
      height: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    DeviceEnrollmentHelpContentComponent,
    SupportContactCardComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class PreflightHelpViewComponent {
  readonly modelType = input<string | null | undefined>('');
  readonly backRoute = input('');

  protected readonly helpMetadata = computed(() => enrollmentHelpInstructionsForModelType(this.modelType()));
}
