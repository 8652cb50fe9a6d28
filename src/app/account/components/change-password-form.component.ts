import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonSquareButtonComponent } from '../../ui/components/common-square-button.component';
import type { EditingPasswords, RequirementGateValidator } from '../models/password-rules';
import { PasswordFieldComponent } from './password-field.component';
import { PasswordRulesComponent } from './password-rules.component';

/** The present password and a new one, which the given record receives while somebody types. */
@Component({
  selector: 'app-change-password-form',
  template: `
    <app-password-field
      eyeTellsState
      name="currentPassword"
      autocomplete="current-password"
      [label]="'CURRENT_PASSWORD' | translate"
      [placeholder]="'CURRENT_PASSWORD' | translate"
      [(value)]="passwords().currentPassword"
    />
    <app-password-field
      eyeTellsState
      name="newPassword"
      [placeholder]="'NEW_PASSWORD' | translate"
      [label]="'NEW_PASSWORD' | translate"
      [(value)]="passwords().newPassword1"
    />
    <app-password-field
      eyeTellsState
      name="confirmation"
      [label]="'CONFIRM_PASSWORD' | translate"
      [placeholder]="'CONFIRM_PASSWORD' | translate"
      [(value)]="passwords().newPassword2"
    />
    <app-password-rules [rules]="rules()" />
    <app-common-square-button [disabled]="!canSubmit()" (select)="canSubmit() && confirm.emit()">
      {{ 'SUBMIT' | translate }}
    </app-common-square-button>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CommonSquareButtonComponent, PasswordFieldComponent, PasswordRulesComponent, TranslatePipe],
})
export class ChangePasswordFormComponent {
  readonly passwords = input.required<EditingPasswords>();
  readonly rules = input.required<RequirementGateValidator>();
  readonly confirm = output<void>();

  protected readonly canSubmit = computed(() => {
    const { currentPassword, newPassword1, newPassword2 } = this.passwords();
    return this.rules().meetsAllRequirements() && newPassword1 === newPassword2 && !!currentPassword;
  });
}
