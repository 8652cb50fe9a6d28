import { signal } from '@angular/core';

/**
 * A value in a person's hand: nobody else changes it there, and the last one is told once they have let go. Of several
 * within the settling time (ms) only the last counts.
 */
export class HeldValue<T> {
  private readonly held = signal<{ value: T } | undefined>(undefined);
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly getStored: () => T,
    private readonly tell: (value: T) => unknown,
    private readonly settlingTime = 0,
  ) {}

  get isHeld(): boolean {
    return !!this.held();
  }

  get value(): T {
    return (this.held() ?? { value: this.getStored() }).value;
  }

  hold(value: T): void {
    this.forgetTimer();
    this.held.set({ value });
  }

  /** Nothing happens without a new value: a touch may begin a scroll. */
  letGo(): void {
    this.forgetTimer();
    if (this.settlingTime) this.timer = setTimeout(() => this.finish(), this.settlingTime);
    else this.finish();
  }

  /** The control goes away: what was let go counts, what is still held doesn't. */
  close(): void {
    if (this.timer) this.finish();
    this.held.set(undefined);
  }

  private finish(): void {
    this.forgetTimer();
    const held = this.held();
    if (held) this.tell(held.value);
    this.held.set(undefined);
  }

  private forgetTimer(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
