/*
 * Tests how the shared `AppPlatform` turns platform names, build kind and native shell into its
 * answers, and how it follows pauses and resumes. A fake platform supplies the names and two
 * subjects that the tests fire by hand. `streamResumeCycle` is also tested alone, against a clock
 * set to exact times.
 */
import { Capacitor } from '@capacitor/core';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { buildEnvironment } from '../../../environments/build';
import { AppPlatform } from './app-platform';
import { streamResumeCycle } from './screen-platform';

const fakePlatform = (...names: string[]) => ({
  ready: async () => 'dom',
  is: (name: string) => names.includes(name),
  pause: new Subject<void>(),
  resume: new Subject<void>(),
});

/**
 * Read once before any test changes it, so that `afterEach` can put it back.
 */
const { webapp } = buildEnvironment;

afterEach(async () => {
  buildEnvironment.webapp = webapp;
  vi.restoreAllMocks();
  vi.useRealTimers();
  // `AppPlatform` is one object for all these tests. Binding it to null drops its subscriptions to
  // the last fake.
  await AppPlatform.setSource(null);
});

describe('AppPlatform', () => {
  // In order: title, web build, native shell present, platform names, and the getters that must be
  // true. The last iPad lacks 'mobile' and 'mobileweb', so `isRawMobile` is false and takes
  // `isIOS`, `isIPad` and `isTablet` with it.
  it.each([
    [
      'phone app on Android',
      false,
      true,
      ['capacitor', 'android', 'mobile', 'hybrid'],
      ['isNativeShell', 'isAndroid', 'isMobile'],
    ],
    ['phone build in a desktop browser', false, false, ['desktop'], []],
    ['web build on a desktop', true, false, ['desktop'], ['isBrowser', 'isDesktop']],
    [
      'web build on an Android phone',
      true,
      false,
      ['android', 'mobile', 'mobileweb'],
      ['isBrowser', 'isAndroid', 'isMobile', 'isMobileWeb'],
    ],
    [
      'iPad app',
      false,
      true,
      ['capacitor', 'ios', 'ipad', 'tablet', 'mobile'],
      ['isNativeShell', 'isIOS', 'isIPad', 'isTablet', 'isMobile'],
    ],
    ['iPad that does not report mobile', false, true, ['capacitor', 'ios', 'ipad', 'tablet'], ['isNativeShell']],
  ])('%s', async (_, isWebBuild, hasShell, names, expected) => {
    buildEnvironment.webapp = isWebBuild;
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(hasShell);
    await AppPlatform.setSource(fakePlatform(...names));
    const tests = [
      'isNativeShell',
      'isBrowser',
      'isAndroid',
      'isIOS',
      'isIPad',
      'isTablet',
      'isMobile',
      'isMobileWeb',
      'isDesktop',
    ] as const;
    // Filtering keeps the order of `tests`, so the expected names must be listed in that order
    // too.
    expect(tests.filter((test) => AppPlatform[test])).toEqual(expected);
  });

  it('keeps its subscribers when it is bound anew, and leaves the earlier platform', async () => {
    vi.useFakeTimers();
    const [first, second] = [fakePlatform(), fakePlatform()];
    const cycles: number[] = [];
    // Subscribed before any platform is bound, so the one cycle counted below must have passed
    // through both bindings.
    const subscription = AppPlatform.resumeCycle.subscribe(() => cycles.push(Date.now()));
    await AppPlatform.setSource(first);
    await AppPlatform.setSource(second);
    first.pause.next();
    expect(AppPlatform.isPaused).toBe(false);
    second.pause.next();
    expect(AppPlatform.isPaused).toBe(true);
    // Makes the pause 1000 ms long, well over the 300 ms a cycle needs.
    vi.advanceTimersByTime(1000);
    second.resume.next();
    expect([AppPlatform.isPaused, cycles.length]).toEqual([false, 1]);
    subscription.unsubscribe();
  });
});

describe('resume cycle', () => {
  beforeEach(() => void vi.useFakeTimers({ now: 0 }));

  // A short pause isn't used up by its resume: paused at 0 and resumed at 200 gives nothing, but
  // the resume at 5000 still counts from 0. A new pause at 400 restarts the count, leaving only
  // 100 ms at 500. After a counted cycle, a further resume gives nothing.
  it.each([
    ['pause of a second: one cycle at the resume', ['pause 0', 'resume 1000', 'resume 2000'], [1000]],
    ['pause of 200 ms: the next resume counts', ['pause 0', 'resume 200', 'resume 5000'], [5000]],
    ['a second pause replaces the first', ['pause 0', 'resume 200', 'pause 400', 'resume 500'], []],
    ['resume without a pause', ['resume 1000'], []],
  ])('%s', (_, events, expected) => {
    const platform = fakePlatform();
    const cycles: number[] = [];
    streamResumeCycle(platform).subscribe(() => cycles.push(Date.now()));
    for (const event of events) {
      const [name, time] = event.split(' ') as ['pause' | 'resume', string];
      // Sets the clock without running timers, so the length of a pause has to come from comparing
      // times.
      vi.setSystemTime(Number(time));
      platform[name].next();
    }
    expect(cycles).toEqual(expected);
  });

  it('fails at once without a platform', () => {
    const failures: unknown[] = [];
    streamResumeCycle(null).subscribe({ error: (error) => failures.push(error) });
    expect(failures).toEqual([new Error('invalid_platform_reference')]);
  });
});
