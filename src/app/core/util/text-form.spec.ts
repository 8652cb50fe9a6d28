/*
 * Checks when a form counts as valid, with each row laid over a base in which only the required
 * comment is filled.
 */
import { expect, it } from 'vitest';
import { TextForm } from './text-form';

it.each([
  ['e-mail and phone may stay empty', {}, true],
  ['both may be given', { email: 'ann@lee.test', phone: '(212) 555-0100' }, true],
  ['blanks count as a value', { comment: ' ' }, true],
  ['a required field may not be empty', { comment: '' }, false],
  ['half an e-mail address is refused', { email: 'ann@' }, false],
  ['words are no phone number', { phone: 'call me' }, false],
])('%s', (_, typed, isValid) => {
  const form = new TextForm([
    { name: 'email', label: 'EMAIL', kind: 'email' },
    { name: 'phone', label: 'PHONE', kind: 'tel' },
    { name: 'comment', label: 'FORMS.FIELDS.COMMENT', kind: 'multiline', isRequired: true },
  ]);
  // Later sources win, so a row without a comment keeps 'Hi', while one with '' empties the
  // required field.
  Object.assign(form.values, { comment: 'Hi' }, typed);
  expect(form.isValid).toBe(isValid);
});
