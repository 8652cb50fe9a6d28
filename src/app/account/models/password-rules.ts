export interface EditingPasswords {
  currentPassword?: string;
  newPassword1?: string;
  /** the new password once more */
  newPassword2?: string;
}

/** One named requirement of a password. `context` is its parameter, such as a length. */
export interface PasswordGate {
  name: string;
  test(value: string | undefined, context?: number): boolean;
}

/** A requirement, with its parameter if it has one. */
export type PasswordRule = readonly [gate: PasswordGate, context?: number];

const gate = (name: string, test: (text: string, context: number) => boolean): PasswordGate => ({
  name,
  test: (value, context) => test(value ?? '', context ?? 0),
});

/** The space, all ASCII punctuation, and the signs for pound, yen, bullet and euro. */
const specialCharacter = /[ -/:-@[-`{-~£¥•€]/;

/** Applies a set of named requirements to one value, which it reads anew for each test. */
export class RequirementGateValidator {
  static readonly lowercaseGate = gate('lowercase', (text) => /[a-z]/.test(text));
  static readonly uppercaseGate = gate('uppercase', (text) => /[A-Z]/.test(text));
  static readonly numberGate = gate('number', (text) => /[0-9]/.test(text));
  static readonly minimumCharacterLengthGate = gate('minLength', (text, length) => text.length >= length);
  static readonly maximumCharacterLengthGate = gate('maxLength', (text, length) => text.length <= length);
  static readonly specialCharacterGate = gate('specialCharacters', (text) => specialCharacter.test(text));
  static readonly noSpaceGate = gate('noSpace', (text) => !/\s/.test(text));

  private readonly gates = new Map<string, PasswordGate>();
  private readonly contexts = new Map<string, number | undefined>();

  constructor(
    private readonly value: () => string | undefined,
    rules: readonly PasswordRule[] = [],
  ) {
    rules.forEach((rule) => this.addGate(...rule));
  }

  addGate(gate: PasswordGate, context?: number): void {
    this.gates.set(gate.name, gate);
    this.setGateContext(gate, context);
  }

  setGateContext(gate: PasswordGate, context?: number): void {
    this.contexts.set(gate.name, context);
  }

  removeGate(gate: PasswordGate): void {
    this.removeGateByName(gate.name);
  }

  removeGateByName(name: string): void {
    this.gates.delete(name);
  }

  reset(): void {
    this.gates.clear();
    this.contexts.clear();
  }

  meetsGate(gate: PasswordGate): boolean {
    return gate.test(this.value(), this.contexts.get(gate.name));
  }

  getGates(): PasswordGate[] {
    return [...this.gates.values()];
  }

  meetsAllRequirements(): boolean {
    return this.getFailedGates().length === 0;
  }

  getFailedGates(): PasswordGate[] {
    return this.getGates().filter((gate) => !this.meetsGate(gate));
  }
}

const { specialCharacterGate, uppercaseGate, lowercaseGate, numberGate, noSpaceGate } = RequirementGateValidator;
const minimumLength: PasswordRule = [RequirementGateValidator.minimumCharacterLengthGate, 8];

// What the forms ask of a new password, in the order in which they show it.
export const resetRules: readonly PasswordRule[] = [
  [specialCharacterGate],
  [uppercaseGate],
  minimumLength,
  [numberGate],
  [noSpaceGate],
];
export const signUpRules: readonly PasswordRule[] = [...resetRules, [lowercaseGate]];
export const changeRules: readonly PasswordRule[] = [
  [specialCharacterGate],
  [uppercaseGate],
  [numberGate],
  [noSpaceGate],
  minimumLength,
];

const gateTranslationKeys: Partial<Record<string, string>> = {
  lowercase: 'ONE_LOWERCASE',
  uppercase: 'ONE_UPPERCASE',
  minLength: 'EIGHT_CHARACTERS',
  number: 'ONE_NUMBER',
  specialCharacters: 'ONE_SPECIAL_CHARACTER',
};

/** Text key of a requirement's short description. */
export const getGateTranslationKey = (gateName: string): string => gateTranslationKeys[gateName] ?? 'NO_SPACES';

/** What the cloud takes as a changed password: fewer special characters count than on the screens' own list. */
export const meetsPasswordChangeRule = (password: string | undefined): boolean =>
  !!password && password.length >= 8 && [/[a-z]/, /[A-Z]/, /[0-9]/, /[!@#$%^&*]/].every((rule) => rule.test(password));
