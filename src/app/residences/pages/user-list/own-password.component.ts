/*
 * Changes the signed-in person's password with a shared form component. The password service owns
 * the edited values and the rules, and this component starts the change and tells its parent when
 * it has succeeded.
 */
import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { ChangePasswordFormComponent } from '../../../account/components/change-password-form.component';
import { PasswordManagerService } from '../../../account/services/password-manager.service';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';

/** A new password for the signed-in person. */
@Component({
  selector: 'app-own-password',
  template: `
    <app-change-password-form [passwords]="passwords.editingPasswords" [rules]="rules" (confirm)="submit()" />
  `,
  styleUrl: './user-view.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChangePasswordFormComponent],
})
export class OwnPasswordComponent {
  private readonly translate = injectTranslate();
  private readonly action = pageAction();
  protected readonly passwords = inject(PasswordManagerService);
  /**
   * Created once for each instance. It reads the passwords field, so it must stay below it.
   */
  protected readonly rules = this.passwords.createRules();

  readonly changed = output<void>();

  protected submit(): Promise<void> {
    return this.action.run(() => this.passwords.changePassword(), {
      done: async (isChanged) => {
        // Without a change the form stays as it is, with no message and no event.
        if (!isChanged) return;
        // The alert is awaited first, so the parent hears of the change only after this call has
        // settled.
        await this.passwords.sendAlert(this.translate('PASSWORD_CHANGED'));
        this.changed.emit();
      },
    });
  }
}
