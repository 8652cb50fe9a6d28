/** What people can change about themselves. */
export const personFields = [
  { name: 'firstName', text: 'FIRST_NAME', type: 'text', maxLength: 32, autocomplete: 'given-name' },
  { name: 'lastName', text: 'LAST_NAME', type: 'text', maxLength: 32, autocomplete: 'family-name' },
  { name: 'email', text: 'EMAIL', type: 'email', maxLength: 512, autocomplete: 'email' },
  { name: 'phone', text: 'PHONE', type: 'text', maxLength: 32, autocomplete: 'tel' },
] as const;
