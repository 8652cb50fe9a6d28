/*
 * Draws a chip for each gate of a validator, in the order in which the gates were added. Names
 * work as track keys because the validator holds its gates in a map by name, so none occurs twice.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { RequirementGateValidator } from '../models/password-rules';
import { OwaspGateDescriptionPipe } from '../pipes/owasp-gate-description.pipe';
import { ChipRequirementComponent } from './chip-requirement.component';

/** One chip a rule, following the password while it is typed. */
@Component({
  selector: 'app-password-rules',
  template: `
    @for (gate of rules().getGates(); track gate.name) {
      <app-chip-requirement [passed]="rules().meetsGate(gate)" [text]="gate.name | owaspGateDescription" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--app-space-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChipRequirementComponent, OwaspGateDescriptionPipe],
})
export class PasswordRulesComponent {
  /**
   * The validator stays the same object while somebody types. The chips can follow only if the
   * function it reads the password from depends on a signal.
   */
  readonly rules = input.required<RequirementGateValidator>();
}
