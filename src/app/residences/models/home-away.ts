import type { Residence } from '../../cloud/models/residence';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';

/** Marks the activity that runs when the residence turns to Home, or to Away, with the id of the residence. */
export type HomeAwayLink = 'onHomeId' | 'onAwayId';

/** An activity's id, null for "run nothing", undefined while nothing is chosen. */
export type ActivityChoice = number | null | undefined;

/** A residence follows its links only while these are on. */
const switches = { onHomeId: 'isOnHomeActivityEnabled', onAwayId: 'isOnAwayActivityEnabled' } as const;

export function linkedActivity(
  residence: Residence | undefined,
  activities: readonly ResidentialActivity[],
  link: HomeAwayLink,
): ResidentialActivity | undefined {
  return residence?.[switches[link]] ? activities.find((activity) => activity[link]) : undefined;
}

export function presentChoice(
  residence: Residence | undefined,
  activities: readonly ResidentialActivity[],
  link: HomeAwayLink,
): ActivityChoice {
  const undecided = activities.some((activity) => activity[link]) ? undefined : null;
  return linkedActivity(residence, activities, link)?.id ?? undecided;
}

/** What an activity's link has to be for the choice to hold. */
export function linkFor(activity: ResidentialActivity, link: HomeAwayLink, choice: ActivityChoice): number | null {
  if (choice === undefined) return activity[link] ?? null;
  return activity.id === choice ? activity.residenceId! : null;
}
