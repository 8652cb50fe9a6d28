/*
 * Lets a signed-in person type the current password once and the new one twice, and sends the
 * change when all of it fits. The fields write straight into an object owned by
 * PasswordManagerService, so this form keeps no copy and hands over no values on submit. The same
 * service supplies the rules, which feed both the chips and the button's state. After a successful
 * change the person gets an alert first, and only then does the parent hear of it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonSquareButtonComponent } from '../../ui/components/common-square-button.component';
import { injectTranslate } from '../../ui/language/inject-translate';
import { pageAction } from '../../ui/pages/page-action';
import { PasswordManagerService } from '../services/password-manager.service';
import { PasswordFieldComponent } from './password-field.component';
import { PasswordRulesComponent } from './password-rules.component';

/** A new password for the signed-in person. */
@Component({
  selector: 'app-change-password-form',
  template: `
    <app-password-field
      eyeTellsState
      name="currentPassword"
      autocomplete="current-password"
      [label]="'CURRENT_PASSWORD' | translate"
      [placeholder]="'CURRENT_PASSWORD' | translate"
      [(value)]="passwords.currentPassword"
    />
    <app-password-field
      eyeTellsState
      name="newPassword"
      [placeholder]="'NEW_PASSWORD' | translate"
      [label]="'NEW_PASSWORD' | translate"
      [(value)]="passwords.newPassword1"
    />
    <app-password-field
      eyeTellsState
      name="confirmation"
      [label]="'CONFIRM_PASSWORD' | translate"
      [placeholder]="'CONFIRM_PASSWORD' | translate"
      [(value)]="passwords.newPassword2"
    />
    <app-password-rules [rules]="rules" />
    <app-common-square-button [disabled]="!canSubmit()" (select)="submit()">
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
  private readonly manager = inject(PasswordManagerService);
  private readonly translate = injectTranslate();
  private readonly action = pageAction();

  readonly changed = output<void>();

  protected readonly passwords = this.manager.editingPasswords;
  protected readonly rules = this.manager.createRules();
  /**
   * All three properties are read before the first condition, so none is skipped when the rules
   * fail. Two untouched fields count as equal (undefined === undefined), so refusing an empty new
   * password is up to the rules. A matching pair with '' as current password gives false.
   */
  protected readonly canSubmit = computed(() => {
    const { currentPassword, newPassword1, newPassword2 } = this.passwords;
    return this.rules.meetsAllRequirements() && newPassword1 === newPassword2 && !!currentPassword;
  });

  protected async submit(): Promise<void> {
    // Checked again here, so that the rule doesn't rest on the button's disabled state alone.
    if (!this.canSubmit()) return;
    await this.action.run(() => this.manager.changePassword(), {
      done: async (isChanged) => {
        // A falsy result means the password was not changed: no alert, no event, and the form
        // stays as it is.
        if (!isChanged) return;
        await this.manager.sendAlert(this.translate('PASSWORD_CHANGED'));
        this.changed.emit();
      },
    });
  }
}
