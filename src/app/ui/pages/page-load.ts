import { ElementRef, inject, signal } from '@angular/core';
import { getLoggerForName, Logger } from '../../core/util/logging';
import { AppSessionService } from '../../session/app-session.service';

/** How a page's load stands, for its spinner and its failure notice. Of overlapping loads the last one started counts. */
export class PageLoad {
  private readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');
  private runs = 0;

  constructor(
    private readonly logger: Logger,
    private readonly ready?: () => Promise<unknown>,
  ) {}

  get isLoading(): boolean {
    return this.state() === 'loading';
  }

  get isLoaded(): boolean {
    return this.state() === 'loaded';
  }

  get didFail(): boolean {
    return this.state() === 'failed';
  }

  /** Never rejects. `show` gets the result unless a newer load was started meanwhile. */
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

/** The load of a page that needs the session: it begins once the app has started. Call it where `inject` may be called. */
export function pageLoad(): PageLoad {
  const session = inject(AppSessionService);
  const { localName } = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  return new PageLoad(getLoggerForName(localName), () => session.waitForBootstrap());
}
