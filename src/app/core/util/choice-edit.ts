import { signal } from '@angular/core';
import { AsyncQueue } from './async';

/**
 * A setting that is saved as soon as it is chosen. The choice shows at once and stays beside the stored value until its
 * save has ended, so after a failure the stored one shows again. Saves run in turn, and the last choice wins.
 */
export class ChoiceEdit<T> {
  private readonly chosen = signal<{ value: T } | undefined>(undefined);
  private readonly saves = new AsyncQueue();

  constructor(
    private readonly stored: () => T,
    private readonly store: (value: T) => Promise<unknown>,
  ) {}

  get value(): T {
    const chosen = this.chosen();
    return chosen ? chosen.value : this.stored();
  }

  async choose(value: T): Promise<void> {
    const choice = { value };
    this.chosen.set(choice);
    try {
      await this.saves.add(async () => this.chosen() === choice && this.store(value));
    } finally {
      if (this.chosen() === choice) this.chosen.set(undefined);
    }
  }
}
