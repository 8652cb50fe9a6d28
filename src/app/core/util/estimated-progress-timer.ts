import { signal } from '@angular/core';
import { clampRatio } from './ratio';

/**
 * Drives the progress bar of a step whose length can only be estimated. The bar fills evenly over `duration` and then
 * waits at the end: only the owner knows when the real step is done, and says so with `complete()`.
 */
export class EstimatedProgressTimer {
  readonly updateDelta = 30;
  private readonly state = signal({ startTimeMs: 0, elapsedMs: 0, estimatedTimeRemainingMs: 0, elapsedRatio: 0 });
  private readonly tick = signal<ReturnType<typeof setInterval> | undefined>(undefined);

  constructor(public duration = 10000) {}

  get isActive(): boolean {
    return this.tick() !== undefined;
  }
  get startTimeMs(): number {
    return this.state().startTimeMs;
  }
  get elapsedMs(): number {
    return this.state().elapsedMs;
  }
  get estimatedTimeRemainingMs(): number {
    return this.state().estimatedTimeRemainingMs;
  }
  get elapsedRatio(): number {
    return this.state().elapsedRatio;
  }

  start(durationMs?: number): void {
    if (Number.isInteger(durationMs)) this.duration = durationMs as number;
    this.reset();
    this.state.update((state) => ({ ...state, startTimeMs: Date.now() }));
    this.resume();
  }

  /** Goes on from the first start: time spent stopped counts as elapsed. */
  resume(): void {
    this.stop();
    this.tick.set(setInterval(() => this.update(), this.updateDelta));
  }

  stop(): void {
    clearInterval(this.tick());
    this.tick.set(undefined);
  }

  reset(): void {
    this.stop();
    this.state.set({ startTimeMs: 0, elapsedMs: 0, estimatedTimeRemainingMs: 0, elapsedRatio: 0 });
  }

  completeSync(): void {
    this.stop();
    this.state.update((state) => ({
      ...state,
      elapsedMs: this.duration,
      estimatedTimeRemainingMs: 0,
      elapsedRatio: 1,
    }));
  }

  /** Fills the bar and leaves it on screen for a moment. */
  async complete(): Promise<void> {
    this.completeSync();
    await new Promise((resolve) => setTimeout(resolve, 150));
  }

  private update(): void {
    const { startTimeMs, elapsedRatio } = this.state();
    if (elapsedRatio >= 1) return;
    // The phone's clock can be set back while the bar is running.
    const elapsedMs = Math.max(0, Math.min(Date.now() - startTimeMs, this.duration));
    const estimatedTimeRemainingMs = Math.max(this.duration - elapsedMs, 0);
    this.state.set({
      startTimeMs,
      elapsedMs,
      estimatedTimeRemainingMs,
      elapsedRatio: this.duration > 0 ? clampRatio(elapsedMs / this.duration) : 1,
    });
    if (estimatedTimeRemainingMs === 0) this.stop();
  }
}
