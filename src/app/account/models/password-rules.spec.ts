/*
 * Pins down the edge cases of the password gates, and of the separate check for what the cloud
 * accepts.
 */
import { meetsPasswordChangeRule, RequirementGateValidator as Rules, signUpRules } from './password-rules';

// Failures come in the order of signUpRules. Eight spaces pass as special and long enough, yet
// fail noSpace. Length counts UTF-16 units, so four emoji make 4 × 2 = 8 and meet the minimum.
it.each([
  ['nothing typed', undefined, ['specialCharacters', 'uppercase', 'minLength', 'number', 'lowercase']],
  ['eight spaces', ' '.repeat(8), ['uppercase', 'number', 'noSpace', 'lowercase']],
  ['a euro sign is special', 'Abcdefg1€', []],
  ['an accented letter is neither a letter nor special', 'É1234567é', ['specialCharacters', 'uppercase', 'lowercase']],
  ['emoji count twice', '😀😀😀😀', ['specialCharacters', 'uppercase', 'number', 'lowercase']],
])('%s', (_, password, failed) => {
  const failedGates = new Rules(() => password, signUpRules).getFailedGates();
  expect(failedGates.map(({ name }) => name)).toEqual(failed);
});

it('accepts any password without rules and forgets removed ones', () => {
  const validator = new Rules(() => '');
  expect(validator.meetsAllRequirements()).toBe(true);
  validator.addGate(Rules.numberGate);
  expect(validator.meetsAllRequirements()).toBe(false);
  validator.removeGate(Rules.numberGate);
  expect(validator.meetsAllRequirements()).toBe(true);
});

// Each refused value breaks one rule: no lowercase letter, a '?' outside !@#$%^&*, six characters
// instead of eight, or nothing at all.
it.each([
  ['Lights0n!', true],
  ['LIGHTS0N!', false],
  ['Lights0n?', false],
  ['Lig0n!', false],
  [undefined, false],
])('a changed password "%s"', (password, accepted) => expect(meetsPasswordChangeRule(password)).toBe(accepted));
