import { signal } from '@angular/core';
import { Logger } from '../../core/util/logging';

/** How a page's load of its energy figures stands. Of overlapping loads the last one started counts. */
export class EnergyLoad {
  private readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');
  private runs = 0;

  constructor(private readonly logger: Logger) {}

  get isLoading(): boolean {
    return this.state() === 'loading';
  }

  get didFail(): boolean {
    return this.state() === 'failed';
  }

  async run(load: () => Promise<unknown>): Promise<void> {
    const run = ++this.runs;
    this.state.set('loading');
    try {
      await load();
      if (run === this.runs) this.state.set('loaded');
    } catch (error) {
      this.logger.error('could not load the energy figures: ', error);
      if (run === this.runs) this.state.set('failed');
    }
  }
}
