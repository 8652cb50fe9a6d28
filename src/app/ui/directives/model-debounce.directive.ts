import { Directive, effect, input, OnDestroy, output } from '@angular/core';

export enum ModelDebounceEdge {
  leading = 'leading',
  trailing = 'trailing',
  all = 'all',
  default = 'default',
}

/**
 * Passes a value on once it has stopped changing. Whatever still waits when the host goes away is passed on then: a
 * choice made just before leaving a page counts too. Bind only what a person changes, or others' changes come back.
 */
@Directive({ selector: '[appModelDebounceTarget]' })
export class ModelDebounceDirective<T> implements OnDestroy {
  readonly appModelDebounceTarget = input.required<T>();
  readonly appModelDebounceTargetDelay = input(100);
  /** Which values of a burst are passed on: its first, its last or both. */
  readonly appModelDebounceEdgeTarget = input<string>(ModelDebounceEdge.trailing);
  /** Passes on a value of a long burst at least this often (ms). */
  readonly appModelDebounceMaxWait = input<number | null>();
  readonly appModelDebounceTargetChange = output<T>();

  private waiting: T[] = [];
  private waitingSinceMs = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    effect(() => this.write(this.appModelDebounceTarget()));
  }

  ngOnDestroy(): void {
    this.closeBurst();
  }

  private write(value: T): void {
    const isFirst = this.timer === undefined;
    clearTimeout(this.timer);
    if (isFirst) this.waitingSinceMs = Date.now();
    this.waiting = [value];
    if (isFirst && this.delivers(ModelDebounceEdge.leading)) this.deliver();
    const untilLimit = this.waitingSinceMs + this.maxWait - Date.now();
    this.timer = setTimeout(() => this.closeBurst(), Math.min(this.appModelDebounceTargetDelay(), untilLimit));
  }

  private closeBurst(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const isOverdue = Date.now() - this.waitingSinceMs >= this.maxWait;
    if (isOverdue || this.delivers(ModelDebounceEdge.trailing)) this.deliver();
  }

  private deliver(): void {
    this.waiting.splice(0).forEach((value) => this.appModelDebounceTargetChange.emit(value));
  }

  private delivers(edge: ModelDebounceEdge): boolean {
    const chosen = this.appModelDebounceEdgeTarget();
    const isPlain = chosen === ModelDebounceEdge.default && edge === ModelDebounceEdge.trailing;
    return isPlain || chosen === edge || chosen === ModelDebounceEdge.all;
  }

  private get maxWait(): number {
    const limit = this.appModelDebounceMaxWait();
    return Number.isInteger(limit) && limit! > 0 ? limit! : Infinity;
  }
}
