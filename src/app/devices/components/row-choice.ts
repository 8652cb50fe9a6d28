import { signal } from '@angular/core';
import type { IotSwitch } from '../../cloud/models/iot-switch';

/** ms */
const settlingTime = 100;

/**
 * A member of a device while a person changes it. Each value shows in the device's row at once, so that everything on
 * screen follows; the last one is saved when they have let go. What the cloud says meanwhile doesn't change their choice.
 */
export class RowChoice<K extends 'power' | 'brightness'> {
  private readonly chosen = signal<{ value: IotSwitch[K]; before: IotSwitch[K] } | undefined>(undefined);
  private timer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly member: K,
    private readonly getRow: () => IotSwitch | undefined,
    private readonly save: (value: IotSwitch[K]) => Promise<unknown>,
  ) {}

  get value(): IotSwitch[K] {
    return (this.chosen() ?? { value: this.getRow()?.[this.member] }).value;
  }

  /** Whether a value waits to be saved. */
  get isChosen(): boolean {
    return !!this.chosen();
  }

  choose(value: IotSwitch[K]): void {
    const row = this.getRow();
    if (!row) return;
    const present = row[this.member];
    this.chosen.update((chosen) => ({ value, before: chosen?.value === present ? chosen.before : present }));
    row[this.member] = value;
  }

  /** Saves soon, also when the person leaves in the meantime. */
  letGo(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.finish(), settlingTime);
  }

  private async finish(): Promise<void> {
    const { value } = this;
    const row = this.getRow();
    const before = this.chosen()?.before;
    const isShown = this.chosen() && row?.[this.member] === value;
    this.chosen.set(undefined);
    if (!row) return;
    // Saving remembers what the row held, to put it back when the cloud refuses.
    if (isShown) row[this.member] = before as IotSwitch[K];
    if (row.connected) await this.save(value);
  }
}
