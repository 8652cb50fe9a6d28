/*
 * Shows the captcha widget and keeps its latest answer in a signal that parents can read but not
 * set. Creating the component starts the loading of the script; if that fails, a retry notice
 * takes the widget's place and calls the same load() again.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import { RecaptchaComponent, RecaptchaLoaderService, RecaptchaModule } from 'ng-recaptcha-2';
import { buildEnvironment } from '../../../environments/build';
import { getLoggerForName } from '../../core/util/logging';
import { LoadFailureComponent } from '../../ui/components/load-failure.component';
import { PageLoad } from '../../ui/pages/page-load';
import { CaptchaScriptService } from '../services/captcha-script.service';

export type CaptchaSize = 'normal' | 'compact';

/** The "I'm not a robot" box. Without a site key it shows nothing and is never answered. */
@Component({
  selector: 'app-captcha',
  template: `
    @if (script.didFail) {
      <app-load-failure compact text="CAPTCHA_NOT_LOADED" (retry)="load()" />
    } @else if (siteKey) {
      <re-captcha theme="light" [siteKey]="siteKey" [size]="size()" (resolved)="token.set($event)" />
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadFailureComponent, RecaptchaModule],
  providers: [{ provide: RecaptchaLoaderService, useExisting: CaptchaScriptService }],
})
export class CaptchaComponent {
  private readonly scripts = inject(CaptchaScriptService);
  /**
   * Undefined while the retry notice is shown or no site key is set, hence the optional call in
   * reset().
   */
  private readonly widget = viewChild(RecaptchaComponent);

  protected readonly siteKey = buildEnvironment.google_recaptcha_site_key;
  protected readonly script = new PageLoad(getLoggerForName('Captcha'));
  /**
   * The widget reports null when an answer expires, and that null passes straight through to the
   * answer.
   */
  protected readonly token = signal<string | null>(null);

  readonly size = input<CaptchaSize>('normal');
  /** Null until the box is ticked, and again once the answer has expired. */
  readonly answer = this.token.asReadonly();

  constructor() {
    if (this.siteKey) void this.load();
  }

  reset(): void {
    this.widget()?.reset();
    // Cleared here too, so that the answer is null even when there is no widget to reset.
    this.token.set(null);
  }

  protected load(): Promise<void> {
    return this.script.run(() => this.scripts.load());
  }
}
