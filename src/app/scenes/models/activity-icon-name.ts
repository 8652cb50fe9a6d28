/** The activity and scene icons that code names. Without an icon of its own an activity or scene shows ALL_ON. */
export enum ActivityIconName {
  ALL_OFF = 'all-off',
  ALL_ON = 'all-on',
  AWAY = 'away',
  DINNER = 'dinner',
  GOOD_MORNING = 'good-morning',
  HOME = 'home',
  MOVIE = 'movie',
  PARTY = 'party',
  READING = 'reading',
  TV = 'tv',
}
