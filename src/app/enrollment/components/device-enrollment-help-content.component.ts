/*
 * Renders translated help text from a single options object, whose keys go through the translate
 * pipe in the template.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EnrollmentHelpContentOptions } from '../models/help-instructions';

/** An introduction and numbered steps. The title is left to the page's header. */
@Component({
  selector: 'app-device-enrollment-help-content',
  template: `
    <p>{{ options().descriptionKey ?? '' | translate }}</p>
    @if (options().stepKeys; as stepKeys) {
      <ol>
        @for (key of stepKeys; track $index) {
          <li>{{ key | translate }}</li>
        }
      </ol>
    }
  `,
  styleUrls: ['./wizard-text.scss', './help-text.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [TranslatePipe],
})
export class DeviceEnrollmentHelpContentComponent {
  /**
   * Both keys may be missing: the default shows an empty paragraph and no list, so the component
   * also renders before any options are set.
   */
  readonly options = input<EnrollmentHelpContentOptions>({});
}
