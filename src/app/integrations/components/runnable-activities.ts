import { computed, inject, Signal } from '@angular/core';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';
import { AppSessionService } from '../../session/app-session.service';
import { watchRows } from '../../session/real-time/watch-rows';

/**
 * The activities that a lock can run, of those that a page has loaded: without those that were deleted meanwhile, and
 * without those that belong to a button of a controller. Call it where `inject` may be called.
 */
export function runnableActivities(
  getLoaded: () => readonly ResidentialActivity[] | undefined,
): Signal<ResidentialActivity[]> {
  const { residentialActivities } = inject(AppSessionService);
  const activities = computed(() =>
    residentialActivities
      .getMany(getLoaded()?.map(({ id }) => id) ?? [])
      .filter(({ isButtonActivity }) => !isButtonActivity),
  );
  watchRows('ResidentialActivity', activities);
  return activities;
}
