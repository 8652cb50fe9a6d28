/** What the legal pages say about the maker. What stands in brackets is the maker's to supply before a release. */
export const legalDetails = {
  company: 'Harlund',
  privacyRevision: '[month and year]',
  legalDepartmentAddress: '[postal address]',
  tollFreeNumber: '[toll-free number]',
  sourceCopyAddress: ['GPL Compliance Division', '[street]', '[suite]', '[city, state and postal code]'],
  sourceQuestionsAddress: [
    'GPL Compliance Office',
    'Attn: Harlund Legal Department',
    '[street]',
    '[city, state and postal code]',
  ],
};
