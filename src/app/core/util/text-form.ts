import { liveRecord } from './live-record';
import { emailPattern, phonePattern } from './text';

export interface TextField<Name extends string = string> {
  name: Name;
  /** The key of the label, which is the placeholder too. */
  label: string;
  /** Plain text on one line, when nothing is said. */
  kind?: 'email' | 'tel' | 'multiline';
  /** Blanks count as a value. */
  isRequired?: boolean;
  /** Shares its row with a neighbour where there is room. */
  isHalf?: boolean;
  autocomplete?: string;
}

const shapes: Partial<Record<string, { pattern: RegExp; problem: string }>> = {
  email: { pattern: emailPattern(), problem: 'EMAIL_REQUIRED' },
  tel: { pattern: phonePattern(), problem: 'ENTER_VALID_PHONE' },
};

/** What was typed into a table of fields, exactly as it was typed. */
export class TextForm<Name extends string = string> {
  readonly values = liveRecord({} as Record<Name, string>);

  constructor(readonly fields: readonly TextField<Name>[]) {
    this.clear();
  }

  get isValid(): boolean {
    return this.fields.every((field) => (this.values[field.name] ? !this.problemOf(field) : !field.isRequired));
  }

  /** The key of the text that says why the field's value won't do. An empty field has no problem. */
  problemOf({ name, kind }: TextField<Name>): string | undefined {
    const shape = kind && shapes[kind];
    const value = this.values[name];
    return value && shape && !shape.pattern.test(value) ? shape.problem : undefined;
  }

  clear(): void {
    for (const { name } of this.fields) this.values[name] = '';
  }
}
