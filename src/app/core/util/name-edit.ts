import { signal } from '@angular/core';
import { AsyncQueue } from './async';

const MAX_LENGTH = 32;

/**
 * The name of a record that people edit in place. What they typed stays beside the stored name until it is saved, so
 * neither a late reply nor a failure takes it away. Saves run one after the other.
 */
export class NameEdit {
  private readonly typed = signal<string | undefined>(undefined);
  private readonly saves = new AsyncQueue();

  constructor(
    private readonly record: () => { name?: string | null } | null | undefined,
    private readonly store: (name: string) => Promise<unknown>,
  ) {}

  get value(): string {
    return this.typed() ?? this.stored;
  }

  set value(name: string) {
    this.typed.set(name.slice(0, MAX_LENGTH));
  }

  /** Shows the stored name again. */
  revert(): void {
    this.typed.set(undefined);
  }

  /** A record that somebody else deletes takes the field along, which ends the typing: then there is nothing to save. */
  async save(done?: () => unknown): Promise<void> {
    const isSaved = await this.saves.add(async () => {
      if (!this.record()) return false;
      const name = this.value;
      await this.store(name);
      if (this.value === name) this.typed.set(undefined);
      return true;
    });
    if (isSaved) await done?.();
  }

  /** Resolves after the running saves with whether the name in the field is the stored one. */
  isSaved(): Promise<boolean> {
    return this.saves.add(() => this.value === this.stored);
  }

  private get stored(): string {
    return this.record()?.name ?? '';
  }
}
