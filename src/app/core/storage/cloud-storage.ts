/** Where the cloud client keeps its values. Reading is synchronous, so a slow store answers from memory. */
export abstract class CloudStorage {
  get(_key: string): unknown {
    return undefined;
  }

  set(_key: string, _value: unknown, _expires?: Date | null): void {}

  remove(_key: string): void {}
}

/** Stored text as the value it stands for: JSON where it is JSON, else the text itself. */
export function parseStoredText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** Records, lists and null as JSON; texts, numbers and flags as they are. */
export function toStoredText(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}
