import { ChangeDetectionStrategy, Component, input, signal, viewChild } from '@angular/core';
import {
  RECAPTCHA_LOADER_OPTIONS,
  RecaptchaComponent,
  RecaptchaLoaderOptions,
  RecaptchaLoaderService,
  RecaptchaModule,
} from 'ng-recaptcha-2';
import { buildEnvironment, buildSettings } from '../../../environments/build';

export type CaptchaSize = 'normal' | 'compact';

const loaderOptions: RecaptchaLoaderOptions = {
  onBeforeLoad: () => ({ url: new URL(buildSettings.captchaScriptUrl) }),
};

/** The "I'm not a robot" box. Without a site key or its script it shows nothing and is never answered. */
@Component({
  selector: 'app-captcha',
  template: `
    @if (siteKey) {
      <re-captcha theme="light" [siteKey]="siteKey" [size]="size()" (resolved)="token.set($event)" />
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [RecaptchaModule],
  providers: [RecaptchaLoaderService, { provide: RECAPTCHA_LOADER_OPTIONS, useValue: loaderOptions }],
})
export class CaptchaComponent {
  private readonly widget = viewChild(RecaptchaComponent);

  protected readonly siteKey = buildEnvironment.google_recaptcha_site_key;
  protected readonly token = signal<string | null>(null);

  readonly size = input<CaptchaSize>('normal');
  /** Null until the box is ticked, and again once the answer has expired. */
  readonly answer = this.token.asReadonly();

  reset(): void {
    this.widget()?.reset();
    this.token.set(null);
  }
}
