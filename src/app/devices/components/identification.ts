import { signal } from '@angular/core';
import { pageAction } from '../../ui/pages/page-action';

/** Lets a device blink, and marks it as long as it does. Make one where `inject` may be called. */
export class Identification {
  private readonly action = pageAction({ endsWithPage: true });
  private readonly isMarked = signal(false);
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly blink: (seconds: number) => Promise<unknown>) {}

  get isShown(): boolean {
    return this.isMarked();
  }

  /** Another tap asks again as soon as the former request has ended. */
  run(seconds = 3): Promise<void> {
    const end = () => this.isMarked.set(false);
    return this.action.run(async () => {
      clearTimeout(this.timer);
      this.isMarked.set(true);
      try {
        await this.blink(seconds);
        this.timer = setTimeout(end, seconds * 1000);
      } catch (error) {
        end();
        throw error;
      }
    });
  }
}
