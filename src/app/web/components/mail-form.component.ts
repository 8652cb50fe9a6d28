/*
 * Joins a text form and a captcha, and opens a link made from the values once the form is valid
 * and the captcha answered. The parent supplies both the form and the function that makes the
 * link. Clearing empties the form and resets the captcha together, while submitting leaves both as
 * they are, so the visitor can submit again as long as the answer holds.
 */
import { ChangeDetectionStrategy, Component, DOCUMENT, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { TextForm } from '../../core/util/text-form';
import { TextFormComponent } from '../../ui/components/text-form.component';
import { CaptchaComponent, CaptchaSize } from './captcha.component';

/** A form behind a captcha. It sends nothing itself, not even the captcha's answer: the visitor's mail program does. */
@Component({
  selector: 'app-mail-form',
  template: `
    <app-text-form [form]="form()" />
    <div class="ending">
      <app-captcha #captcha [size]="captchaSize()" />
      <div class="buttons">
        <ion-button fill="outline" color="app-green-base" (click)="form().clear(); captcha.reset()">
          {{ 'CLEAR' | translate }}
        </ion-button>
        <ion-button color="app-green-base" [disabled]="!form().isValid || !captcha.answer()" (click)="onSubmit()">
          {{ 'SUBMIT' | translate }}
        </ion-button>
      </div>
    </div>
  `,
  styles: `
    .ending,
    .buttons {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
    }
    .ending {
      gap: var(--app-space-5);
      margin-top: var(--app-space-5);
    }
    .buttons {
      flex: 1 1 16rem;
      gap: var(--app-space-3);
    }
    ion-button {
      flex: 1 1 7rem;
      min-height: 48px;
      margin: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CaptchaComponent, IonButton, TextFormComponent, TranslatePipe],
})
export class MailFormComponent<Name extends string> {
  private readonly location = inject(DOCUMENT).location;

  readonly form = input.required<TextForm<Name>>();
  /**
   * Name ties this function to the form: it receives one string for each field name of that form.
   */
  readonly toMailLink = input.required<(values: Record<Name, string>) => string>();
  readonly captchaSize = input<CaptchaSize>('normal');

  /** A new window would stay behind empty. */
  protected onSubmit(): void {
    // The first call reads the input, the second makes the link. Its result becomes the address
    // unchanged, so the function has to return a complete link.
    this.location.href = this.toMailLink()(this.form().values);
  }
}
