import { ElementRef, inject, signal } from '@angular/core';
import { getLoggerForName, Logger } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';

/** How a page's load stands. Of overlapping loads the last one started counts, and none once the page was left. */
export class PageLoad {
  private readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');
  private runs = 0;

  constructor(
    private readonly logger: Logger,
    private readonly ready?: () => Promise<unknown>,
    page?: HTMLElement,
  ) {
    page?.addEventListener('ionViewWillLeave', () => this.runs++);
  }

  get isLoading(): boolean {
    return this.state() === 'loading';
  }

  get isLoaded(): boolean {
    return this.state() === 'loaded';
  }

  get didFail(): boolean {
    return this.state() === 'failed';
  }

  /** Never rejects. `show` gets the result if the load still counts, and alone may write what other pages edit, too. */
  async run<T>(load: () => Promise<T>, show?: (result: T) => void): Promise<void> {
    const run = ++this.runs;
    this.state.set('loading');
    try {
      await this.ready?.();
      const result = await load();
      if (run !== this.runs) return;
      show?.(result);
      this.state.set('loaded');
    } catch (error) {
      this.logger.error('could not load: ', error);
      if (run === this.runs) this.state.set('failed');
    }
  }
}

/**
 * The load of a page that needs the session: it begins once the app has started, and ends when the page is left, so every
 * entry runs it. In a part of a page it goes on. Call it where `inject` may be called.
 */
export function pageLoad(): PageLoad {
  const session = inject(AppSessionService);
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  return new PageLoad(getLoggerForName(page.localName), () => session.waitForBootstrap(), page);
}
