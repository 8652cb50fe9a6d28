import { DOCUMENT, inject, Injectable } from '@angular/core';
import { filter, ReplaySubject } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { loadScript } from '../../core/platform/load-script';
import { toQueryString } from '../../core/util/text';

type CaptchaApi = Record<'render' | 'reset', unknown>;

const readyCallback = 'onCaptchaReady';

/** Takes the place of the widget package's own loader, which never asks again for a script that failed to load. */
@Injectable({ providedIn: 'root' })
export class CaptchaScriptService {
  private readonly document = inject(DOCUMENT);
  private readonly apis = new ReplaySubject<CaptchaApi | undefined>(1);
  private loading?: Promise<void>;

  /** The widget waits for this. */
  readonly ready = this.apis.pipe(filter((api) => !!api));

  /** Loads the script once. After a failure the next call tries again. */
  load(): Promise<void> {
    return (this.loading ??= this.fetch().catch((error) => {
      this.loading = undefined;
      throw error;
    }));
  }

  private fetch(): Promise<void> {
    const view = this.document.defaultView as unknown as Record<string, unknown>;
    view[readyCallback] = () => this.apis.next(view['grecaptcha'] as CaptchaApi);
    const query = toQueryString({ render: 'explicit', onload: readyCallback, trustedtypes: true });
    return loadScript(this.document, `${buildSettings.captchaScriptUrl}?${query}`);
  }
}
