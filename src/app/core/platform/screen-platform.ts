import { defer, filter, isObservable, type Observable, switchMap, take } from 'rxjs';
import type { PlatformName } from './platform-name';

/** What the app asks of the screen framework's platform object. */
export interface ScreenPlatform {
  ready(): Promise<unknown>;
  is(name: PlatformName): boolean;
  pause: Observable<unknown>;
  resume: Observable<unknown>;
}

/**
 * One event for a pause that lasted at least `delay` ms, at the resume that ends it. After a shorter pause the next
 * resume counts. Time is read from the clock, since a phone stops the timers of a paused app.
 */
export function streamResumeCycle(platform: Partial<ScreenPlatform> | null | undefined, delay = 300): Observable<void> {
  return defer(() => {
    if (!platform) throw new Error('invalid_platform_reference');
    const { pause, resume } = platform;
    if (!isObservable(pause)) throw new Error('invalid_pause_instance');
    if (!isObservable(resume)) throw new Error('invalid_resume_instance');
    return pause.pipe(
      switchMap(() => {
        const pausedAt = Date.now();
        return resume.pipe(
          filter(() => Date.now() - pausedAt >= delay),
          take(1),
        );
      }),
    ) as Observable<void>;
  });
}
