import { DestroyRef, ElementRef, inject, Signal, signal } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { CloudAuth } from '../../cloud/cloud-auth';
import { runWithLoadingOverlay } from '../../core/overlays/loading-overlay';
import { getLoggerForName } from '../../core/util/logging';
import { errorSummary } from '../dialogs/error-text';
import { StartDialogsService } from '../dialogs/start-dialogs.service';

const logger = getLoggerForName('PageAction');

export interface Outcome<T> {
  /** Asked first. Without a yes nothing else happens. */
  confirm?(): Promise<boolean>;
  /** Not once the page was left. */
  done?(result: T): unknown;
  /** Not once the page was left either. Without it the generic error alert shows. */
  failed?(error: unknown): unknown;
}

export interface PageAction {
  /** True from the tap until the outcome has been dealt with. */
  readonly isBusy: Signal<boolean>;
  /** Does nothing while an earlier run lasts, unless runs may overlap. Work of several steps can watch `left` to end early. */
  run<T>(work: (left: AbortSignal) => Promise<T>, outcome?: Outcome<T>): Promise<void>;
  /** The same, with the screen covered while the work lasts. */
  runCovered: PageAction['run'];
}

/**
 * One action at a time, for a page, a modal or a part of one. Who has left hears that a change wasn't saved, unless the
 * action ends with its page, as scans, connections and loads do. Call it where `inject` may be called.
 */
export function pageAction({ mayOverlap = false, endsWithPage = false } = {}): PageAction {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const dialogs = inject(StartDialogsService);
  const loadings = inject(LoadingController);
  const auth = inject(CloudAuth);
  const isBusy = signal(false);
  const running = new Set<AbortController>();
  inject(DestroyRef).onDestroy(() => running.forEach((each) => each.abort()));

  async function run<T>(
    work: (left: AbortSignal) => Promise<T>,
    { confirm, done, failed }: Outcome<T> = {},
  ): Promise<void> {
    if (running.size && !mayOverlap) return;
    const current = new AbortController();
    const left = current.signal;
    const asker = auth.getCurrentUserId();
    const leave = () => current.abort();
    const page = host.closest('.ion-page') ?? host;
    page.addEventListener('ionViewWillLeave', leave);
    running.add(current);
    isBusy.set(true);
    try {
      let result: T;
      try {
        if (confirm && !(await confirm())) return;
        result = await work(left);
      } catch (error) {
        logger.warn(`${host.localName} failed: `, errorSummary(error));
        if (!left.aborted) await (failed ? failed(error) : dialogs.showGenericErrorAlert());
        else if (!endsWithPage && auth.getCurrentUserId() === asker) await dialogs.showChangeNotSavedAlert();
        return;
      }
      if (!left.aborted) await done?.(result);
    } finally {
      page.removeEventListener('ionViewWillLeave', leave);
      running.delete(current);
      isBusy.set(running.size > 0);
    }
  }

  const runCovered: typeof run = (work, outcome) =>
    run((left) => runWithLoadingOverlay(loadings, () => work(left)), outcome);

  return { isBusy: isBusy.asReadonly(), run, runCovered };
}
