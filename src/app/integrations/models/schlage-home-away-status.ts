/** The two triggers of a Schlage lock. */
export enum SchlageHomeAwayStatus {
  /** It is unlocked on arrival. */
  HOME = 'HOME',
  /** It is locked on leaving. */
  AWAY = 'AWAY',
}
