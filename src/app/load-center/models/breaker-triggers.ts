import type { CustomNotificationRule } from '../../cloud/models/residential-breaker-panel';
import { isPopulatedString } from '../../core/util/values';

/** A breaker that draws current for too long, or none for too long. */
export enum CustomNotificationTriggerType {
  ON = 'HIGH_DRAW_FOR_DURATION_WHILE_ON',
  OFF = 'HIGH_DRAW_FOR_DURATION_WHILE_OFF',
}

/** A trigger that was never switched on has neither `enabled` nor `position`. */
export type BreakerCustomNotification = Omit<CustomNotificationRule, 'enabled' | 'position'> &
  Partial<CustomNotificationRule>;

const sharedDefaults = {
  thresholdValue: 0.5,
  thresholdProperty: 'rmsCurrent',
  thresholdDuration: 60,
  thresholdDurationTranslation: '1 hour',
  notificationsSent: 0,
  alarmStatus: 'NORMAL',
  autoReset: 3,
};

const defaultsByType = {
  [CustomNotificationTriggerType.ON]: { ...sharedDefaults, name: 'onFor', comparisonType: '>' },
  [CustomNotificationTriggerType.OFF]: { ...sharedDefaults, name: 'offFor', comparisonType: '<' },
};

type StoredList = readonly (BreakerCustomNotification | null)[] | null | undefined;

const keyOf = ({ breakerId, triggerType }: Pick<BreakerCustomNotification, 'breakerId' | 'triggerType'>) =>
  `${breakerId} ${triggerType}`;

/** Of two records of one breaker and type the later counts; one that names none is dropped. */
function byBreakerAndType(list: StoredList): Map<string, BreakerCustomNotification> {
  const records = (list ?? []).filter((record) => !!record);
  return new Map(
    records
      .filter(({ breakerId, triggerType }) => isPopulatedString(breakerId) && isPopulatedString(triggerType))
      .map((record) => [keyOf(record), record]),
  );
}

/** What the panel's list holds of it, filled up with the values of a new one. */
export function getBreakerTrigger(
  list: StoredList,
  breakerId: string,
  triggerType: CustomNotificationTriggerType,
): BreakerCustomNotification {
  const stored = byBreakerAndType(list).get(keyOf({ breakerId, triggerType }));
  return { breakerId, triggerType, ...defaultsByType[triggerType], ...stored };
}

/** The list that the cloud gets: the one trigger changed, and only those that are switched on. */
export function withBreakerTrigger(list: StoredList, trigger: BreakerCustomNotification): CustomNotificationRule[] {
  const records = byBreakerAndType(list).set(keyOf(trigger), trigger);
  return [...records.values()].filter((record): record is CustomNotificationRule => record.enabled === true);
}

/** The text key of why the trigger can't be switched on, if there is a reason. */
export function findTriggerFault({ name, position, thresholdDuration }: BreakerCustomNotification): string | undefined {
  if (!name) return 'INVALID_NAME';
  if (!position) return 'MUST_PROVIDE_POSITION_FOR_CUSTOM_NOTIFICATION';
  return thresholdDuration ? undefined : 'MUST_PROVIDE_THRESHOLD_VALUE_FOR_CUSTOM_NOTIFICATION';
}
