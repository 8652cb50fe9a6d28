/*
 * Keeps the ticked values in a signal and gives each check box an object whose `selected` reads
 * and writes that list.
 */
import { signal } from '@angular/core';
import { Ticks } from './radio-group-selection';

/** Any number of ticks in a list of check boxes. */
export class MultipleSelection<T> implements Ticks<T> {
  private readonly values = signal<readonly T[]>([]);

  get hasSelection(): boolean {
    return this.values().length > 0;
  }

  isSelected(value: T): boolean {
    return this.values().includes(value);
  }

  resetSelection(): void {
    this.values.set([]);
  }

  forValue(value: T): { selected: boolean } {
    const { values } = this;
    return {
      get selected() {
        return values().includes(value);
      },
      set selected(isSelected) {
        // Taking the value out first prevents duplicates: ticking 1 again in [1, 2] gives [2, 1].
        const others = values().filter((other) => other !== value);
        values.set(isSelected ? [...others, value] : others);
      },
    };
  }
}
