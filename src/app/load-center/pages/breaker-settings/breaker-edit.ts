import { computed, signal } from '@angular/core';
import type { ResidentialBreaker } from '../../../cloud/models/residential-breaker';

export type BreakerChanges = Partial<
  Pick<ResidentialBreaker, 'name' | 'position' | 'branchType' | 'model' | 'hwVersion' | 'poles'>
>;

/** What the person changed of a breaker, beside its live row. All else follows the row, whoever changes it. */
export class BreakerEdit {
  private readonly entered = signal<BreakerChanges>({});
  private readonly isMoveUnfinished = signal(false);

  /** The breaker as it would be saved. */
  readonly breaker = computed(() => {
    const row = this.row();
    return row && { ...row, ...this.entered() };
  });

  /** What a save has to send. */
  readonly changes = computed((): BreakerChanges => {
    const isOpen = ([member, value]: [string, unknown]) =>
      value !== this.row()?.[member as keyof BreakerChanges] ||
      (this.isMoveUnfinished() && ['position', 'poles'].includes(member));
    return Object.fromEntries(Object.entries(this.entered()).filter(isOpen));
  });

  readonly hasChanges = computed(() => Object.keys(this.changes()).length > 0);

  constructor(private readonly row: () => ResidentialBreaker | undefined) {}

  /** A member that is set back to the row's value follows the row again. */
  set(changes: BreakerChanges): void {
    this.entered.update((entered) => ({ ...entered, ...changes }));
    this.entered.set(this.changes());
  }

  /** A move takes several requests. Until the last is done it counts as a change, even if the row has its new place. */
  beginMove(): void {
    this.isMoveUnfinished.set(true);
  }

  clear(): void {
    this.entered.set({});
    this.isMoveUnfinished.set(false);
  }
}
