/** The channel of a subscription. */
export enum NotificationProtocol {
  email = 'email',
  sms = 'sms',
  push = 'push',
}

/**
 * Breaker events that can set off a notification; each value repeats its member's name, so both
 * are the same text.
 */
export enum NotificationTriggerEvent {
  breakerOverVoltage = 'breakerOverVoltage',
  breakerUnderVoltage = 'breakerUnderVoltage',
  breakerOverCurrent = 'breakerOverCurrent',
  breakerTrip = 'breakerTrip',
  breakerFail = 'breakerFail',
  breakerNotCommunicating = 'breakerNotCommunicating',
}
