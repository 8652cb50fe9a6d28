import { expect, it } from 'vitest';
import { ContactForm, contactMailLink, emptyContactForm, isContactFormValid } from './contact-form';

const ann = { ...emptyContactForm, firstName: 'Ann', lastName: 'Lee', region: 'NY', country: 'US', comment: 'Hi' };

it.each<[string, Partial<ContactForm>, boolean]>([
  ['e-mail and phone may stay empty', {}, true],
  ['both may be given', { email: 'ann@lee.test', phone: '(212) 555-0100' }, true],
  ['blanks count as a value', { comment: ' ' }, true],
  ['the comment is required', { comment: '' }, false],
  ['the state is required', { region: '' }, false],
  ['half an e-mail address is refused', { email: 'ann@' }, false],
  ['words are no phone number', { phone: 'call me' }, false],
])('%s', (_, changes, isValid) => expect(isContactFormValid({ ...ann, ...changes })).toBe(isValid));

it('writes the line of an empty e-mail address, but none for an empty phone number', () => {
  expect(contactMailLink(ann)).toBe(
    'mailto:support@harlund.example?subject=My Harlund Support&body=' +
      'Name%3A%20Ann%20Lee%0AEmail%3A%20%0AState%3A%20NY%0ACountry%3A%20US%0AComment%3A%20Hi%0A',
  );
});

it('keeps what was typed inside the body', () => {
  const { searchParams } = new URL(contactMailLink({ ...ann, phone: '+1 212 555 0100', comment: 'é&bcc=a@b.test#' }));
  expect([...searchParams.keys()]).toEqual(['subject', 'body']);
  expect(searchParams.get('body')).toMatch(/\nPhone: \+1 212 555 0100\nState.*Comment: é&bcc=a@b.test#\n$/s);
});
