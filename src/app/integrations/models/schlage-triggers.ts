/** The two triggers of a Schlage lock. */
export enum SchlageHomeAwayStatus {
  /** It is unlocked on arrival. */
  HOME = 'HOME',
  /** It is locked on leaving. */
  AWAY = 'AWAY',
}

/** How the dashboard and the help pages present each trigger. Texts are keys. */
export const schlageTriggers = {
  [SchlageHomeAwayStatus.HOME]: {
    title: 'ARRIVING_HOME',
    instruction: 'SCHLAGE_DASHBOARD_ARRIVING_HOME_CONFIGURATION_INSTRUCTIONS',
    alternative: 'SCHLAGE_SET_TO_HOME_UPON_ARRIVAL',
    helpRoute: '/schlage/support/arriving-home',
    illustration: 'intro-carousel/illustration-voice-control',
    help: [
      'SCHLAGE_DASHBOARD_ARRIVING_HOME_SUPPORT_INSTRUCTIONS.PART_1',
      'SCHLAGE_DASHBOARD_ARRIVING_HOME_SUPPORT_INSTRUCTIONS.PART_2',
    ],
  },
  [SchlageHomeAwayStatus.AWAY]: {
    title: 'LEAVING_HOME',
    instruction: 'SCHLAGE_DASHBOARD_LEAVING_HOME_CONFIGURATION_INSTRUCTIONS',
    alternative: 'SCHLAGE_SET_TO_AWAY_WHEN_LEAVING',
    helpRoute: '/schlage/support/leaving-home',
    illustration: 'intro-carousel/illustration-schedules-carousel',
    help: [
      'SCHLAGE_DASHBOARD_LEAVING_HOME_SUPPORT_INSTRUCTIONS.PART_1',
      'SCHLAGE_DASHBOARD_LEAVING_HOME_SUPPORT_INSTRUCTIONS.PART_2',
    ],
  },
};
