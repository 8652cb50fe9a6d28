import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';
import { HardbPlatform } from '../../core/platform/hardb-platform';
import { sleep } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';

const logger = getLoggerForName('FooterManagerService');

/** Hides the button bars of form pages while the phone's keyboard takes their room. */
@Injectable({ providedIn: 'root' })
export class FooterManagerService {
  private readonly platform = inject(HardbPlatform);
  private readonly isHidden = signal(false);
  private isKeyboardVisible = false;

  constructor() {
    // The phone's keyboard announces itself on the window. The back key closes it while its field keeps the focus.
    fromEvent(window, 'keyboardDidShow')
      .pipe(takeUntilDestroyed())
      .subscribe(() => (this.isKeyboardVisible = true));
    fromEvent(window, 'keyboardDidHide')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.isKeyboardVisible = false;
        this.resetFooterState();
      });
  }

  get isFooterActive(): boolean {
    return !this.shouldHideFooter;
  }

  get shouldHideFooter(): boolean {
    return this.isHidden();
  }

  hideFooter(): void {
    logger.debug('hideFooter()');
    this.isHidden.set(true);
  }

  resetFooterState(): void {
    logger.debug('resetFooterState()');
    this.isHidden.set(false);
  }

  /** The keyboard needs a moment to come up. */
  async hideFooterIfNecessary(): Promise<void> {
    logger.debug('hideFooterIfNecessary()');
    await sleep(1000);
    this.syncFooterState();
  }

  syncFooterState(): void {
    logger.debug('syncFooterState()');
    this.isHidden.set(this.platform.isNativeShell && this.isKeyboardVisible);
  }
}
