import { signal } from '@angular/core';

/** What a list of check boxes reads and writes. */
export interface Ticks<T> {
  readonly hasSelection: boolean;
  forValue(value: T): { selected: boolean };
}

/** Makes a list of check boxes behave as one choice. */
export class RadioGroupSelection<T> implements Ticks<T> {
  private readonly selection = signal<T | undefined>(undefined, { equal: Object.is });

  constructor(
    private readonly onSelectionChange: (value: T | undefined) => void = () => undefined,
    private readonly allowDeselection = true,
  ) {
    onSelectionChange(undefined);
  }

  get selected(): T | undefined {
    return this.selection();
  }

  set selected(value: T | undefined) {
    if (value === this.selection()) return;
    this.selection.set(value);
    this.onSelectionChange(value);
  }

  get hasSelection(): boolean {
    return this.selected !== undefined && this.selected !== null;
  }

  resetSelection(): void {
    this.selected = undefined;
  }

  isSelected(value: T): boolean {
    return this.selected === value;
  }

  /** What a row's check box shows and writes. */
  forValue(value: T): { selected: boolean } {
    return new RadioOption(this, value, this.allowDeselection);
  }
}

class RadioOption<T> {
  constructor(
    private readonly group: RadioGroupSelection<T>,
    private readonly value: T,
    private readonly allowDeselection: boolean,
  ) {}

  get selected(): boolean {
    return this.group.isSelected(this.value);
  }

  set selected(isSelected: boolean) {
    if (isSelected) this.group.selected = this.value;
    else if (this.allowDeselection && this.selected) this.group.resetSelection();
  }
}
