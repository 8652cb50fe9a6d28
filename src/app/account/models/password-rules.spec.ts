import { meetsPasswordChangeRule, RequirementGateValidator as Rules } from './password-rules';

function failedRules(password: string | undefined): string[] {
  const validator = new Rules(() => password);
  [Rules.lowercaseGate, Rules.uppercaseGate, Rules.numberGate, Rules.specialCharacterGate, Rules.noSpaceGate].forEach(
    (gate) => validator.addGate(gate),
  );
  validator.addGate(Rules.minimumCharacterLengthGate, 8);
  return validator.getFailedGates().map(({ name }) => name);
}

it.each([
  ['nothing typed', undefined, ['lowercase', 'uppercase', 'number', 'specialCharacters', 'minLength']],
  ['eight spaces', ' '.repeat(8), ['lowercase', 'uppercase', 'number', 'noSpace']],
  ['a euro sign is special', 'Abcdefg1€', []],
  ['an accented letter is neither a letter nor special', 'É1234567é', ['lowercase', 'uppercase', 'specialCharacters']],
  ['emoji count twice', '😀😀😀😀', ['lowercase', 'uppercase', 'number', 'specialCharacters']],
])('%s', (_, password, failed) => expect(failedRules(password)).toEqual(failed));

it('accepts any password without rules and forgets removed ones', () => {
  const validator = new Rules(() => '');
  expect(validator.meetsAllRequirements()).toBe(true);
  validator.addGate(Rules.numberGate);
  expect(validator.meetsAllRequirements()).toBe(false);
  validator.removeGate(Rules.numberGate);
  expect(validator.meetsAllRequirements()).toBe(true);
});

it.each([
  ['Lights0n!', true],
  ['LIGHTS0N!', false],
  ['Lights0n?', false],
  ['Lig0n!', false],
  [undefined, false],
])('a changed password "%s"', (password, accepted) => expect(meetsPasswordChangeRule(password)).toBe(accepted));
