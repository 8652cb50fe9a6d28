/** Placeholders until the maker fills them in. The phone lines are written as people read them. */
export const supportContacts = {
  email: 'support@harlund.example',
  consumerPhone: '1-800-555-0142',
  proPhone: '1-800-555-0177',
} as const;

/** Keys of texts. */
export const openingHours = [
  { days: 'MONDAY_FRIDAY', hours: 'MONDAY_FRIDAY_HOURS' },
  { days: 'SATURDAY', hours: 'SATURDAY_HOURS' },
  { days: 'SUNDAY', hours: 'SUNDAY_HOURS' },
];

export const consumerPhoneLink = `tel:${supportContacts.consumerPhone.replaceAll('-', '')}`;
