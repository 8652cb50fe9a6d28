import { DestroyRef, ElementRef, inject, Signal, signal } from '@angular/core';
import { getLoggerForName } from '../../core/util/logging';
import { errorSummary } from '../dialogs/error-text';
import { StartDialogsService } from '../dialogs/start-dialogs.service';

const logger = getLoggerForName('PageAction');

/** What follows an action, unless its page was left meanwhile. */
export interface Outcome<T> {
  done?(result: T): unknown;
  /** Without it the generic error alert shows. */
  failed?(error: unknown): unknown;
}

export interface PageAction {
  /** True from the tap until the outcome has been dealt with. */
  readonly isBusy: Signal<boolean>;
  /** Does nothing while an earlier run lasts, unless runs may overlap. Work of several steps can watch `left` to end early. */
  run<T>(work: (left: AbortSignal) => Promise<T>, outcome?: Outcome<T>): Promise<void>;
}

/** One action at a time, for a page, a modal or a part of one. Call it where `inject` may be called. */
export function pageAction({ mayOverlap = false } = {}): PageAction {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const dialogs = inject(StartDialogsService);
  const isBusy = signal(false);
  const running = new Set<AbortController>();
  inject(DestroyRef).onDestroy(() => running.forEach((each) => each.abort()));

  async function run<T>(work: (left: AbortSignal) => Promise<T>, { done, failed }: Outcome<T> = {}): Promise<void> {
    if (running.size && !mayOverlap) return;
    const current = new AbortController();
    const left = current.signal;
    const leave = () => current.abort();
    const page = host.closest('.ion-page') ?? host;
    page.addEventListener('ionViewWillLeave', leave);
    running.add(current);
    isBusy.set(true);
    try {
      let result: T;
      try {
        result = await work(left);
      } catch (error) {
        logger.warn(`${host.localName} failed: `, errorSummary(error));
        if (!left.aborted) await (failed ? failed(error) : dialogs.showGenericErrorAlert());
        return;
      }
      if (!left.aborted) await done?.(result);
    } finally {
      page.removeEventListener('ionViewWillLeave', leave);
      running.delete(current);
      isBusy.set(running.size > 0);
    }
  }

  return { isBusy: isBusy.asReadonly(), run };
}
