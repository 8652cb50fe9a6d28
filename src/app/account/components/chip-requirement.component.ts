/*
 * Shows a short text in a rounded chip with a tick or a cross. A single flag drives the border and
 * icon colours, the icon and its spoken label, so that the state is not told by colour alone. The
 * text is shown as given, so the parent has to translate it.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';

/** One password rule: met or missing. */
@Component({
  selector: 'app-chip-requirement',
  template: `
    <span class="chip" [class.passed]="passed()">
      <ion-icon
        role="img"
        [name]="passed() ? 'checkmark' : 'close'"
        [attr.aria-label]="(passed() ? 'SPOKEN.PASSWORD_RULE_MET' : 'SPOKEN.PASSWORD_RULE_MISSING') | translate"
      />
      {{ text() }}
    </span>
  `,
  styles: `
    :host {
      display: inline-block;
    }
    .chip {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      padding: 3px 10px 3px 3px;
      font: var(--app-type-note);
      border: 1px solid var(--ion-border-color);
      border-radius: 14px;
    }
    ion-icon {
      padding: 3px;
      color: var(--app-ink);
      background: var(--app-color-ocean-lighten-60);
      border-radius: 50%;
    }
    .passed {
      border-color: var(--app-led);
    }
    .passed ion-icon {
      background: var(--app-led);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, TranslatePipe],
})
export class ChipRequirementComponent {
  /**
   * The transform lets the bare attribute `passed` count as true, and the string "false" as false.
   */
  readonly passed = input(false, { transform: booleanAttribute });
  readonly text = input('');
}
