/** The maker's apps that a person can be registered or invited through. */
export enum ProjectAppId {
  /** This app. */
  VANTRA_SMART = 'myHarlund',
  ZELMORIN = 'zelmorin',
  NEXARA = 'nexara',
  HCS = 'hcs',
}
