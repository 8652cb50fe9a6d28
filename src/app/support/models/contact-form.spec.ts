/*
 * Pins the exact mail link that the form's values become, and checks that typed text can neither
 * end the body nor add a parameter.
 */
import { expect, it } from 'vitest';
import { contactMailLink } from './contact-form';

/**
 * Both optional fields are empty, which shows their different treatment side by side.
 */
const ann = { firstName: 'Ann', lastName: 'Lee', email: '', phone: '', region: 'NY', country: 'US', comment: 'Hi' };

it('writes the line of an empty e-mail address, but none for an empty phone number', () => {
  expect(contactMailLink(ann)).toBe(
    'mailto:support@harlund.example?subject=My Harlund Support&body=' +
      'Name%3A%20Ann%20Lee%0AEmail%3A%20%0AState%3A%20NY%0ACountry%3A%20US%0AComment%3A%20Hi%0A',
  );
});

it('keeps what was typed inside the body', () => {
  // Unescaped, the & would start a new parameter, the # would cut off the rest and the + would be
  // read as a space.
  const { searchParams } = new URL(contactMailLink({ ...ann, phone: '+1 212 555 0100', comment: 'é&bcc=a@b.test#' }));
  expect([...searchParams.keys()]).toEqual(['subject', 'body']);
  expect(searchParams.get('body')).toMatch(/\nPhone: \+1 212 555 0100\nState.*Comment: é&bcc=a@b.test#\n$/s);
});
