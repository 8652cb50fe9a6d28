import {
  catchError,
  concat,
  defer,
  from,
  ignoreElements,
  interval,
  map,
  Observable,
  of,
  switchMap,
  tap,
  throwError,
  timeout,
  timer,
  zip,
} from 'rxjs';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { Semver } from '../../core/util/semver';
import {
  LoadCenterForcedUpdateEvent as Event,
  pollQueryDistinct,
  waitForCurrentBsmRadioFirmware,
  waitForUpdateAvailability,
} from '../models/panel-update';

const MINUTE = 60_000;

export interface UpdatablePanel {
  load(): Promise<ResidentialBreakerPanel>;
  /** Called with each answer that comes while the run is live. */
  focus(): void;
  startUpdate(): Promise<unknown>;
}

/** Installs what is on offer for a hub, and waits until it and its radio run the new firmware. */
export function forcePanelUpdate(panel: UpdatablePanel): Observable<Event> {
  const poll = (read: (record: ResidentialBreakerPanel) => string | undefined) =>
    pollQueryDistinct(() =>
      from(panel.load()).pipe(
        tap(() => panel.focus()),
        map(read),
      ),
    );

  let offered: string | undefined;
  const offer = poll((record) => {
    offered = record.updateVersion;
    return record.updateAvailability;
  }).pipe(waitForUpdateAvailability('UP_TO_DATE', 'UPDATE_AVAILABLE', 'AUTO_UPDATE_AVAILABLE'), timeout(5 * MINUTE));

  // A hub also says "UP_TO_DATE" when it came back with its old firmware.
  const newPackage = poll(({ updateAvailability, packageVer }) =>
    updateAvailability === 'UP_TO_DATE' && Semver.lt(packageVer, offered) ? undefined : updateAvailability,
  ).pipe(waitForUpdateAvailability('UP_TO_DATE'), timeout(10 * MINUTE));

  const newRadio = poll((record) => record.versionBSMRadio).pipe(waitForCurrentBsmRadioFirmware(), timeout(5 * MINUTE));

  const update = concat(
    of(Event.TRIGGER_PANEL_UPDATE_START),
    defer(() => panel.startUpdate()).pipe(map(() => Event.TRIGGER_PANEL_UPDATE_END)),
    // The hub needs a moment to publish its new status.
    timer(5000).pipe(map(() => Event.PANEL_UPDATE_ACTIVE_START)),
    newPackage.pipe(ignoreElements()),
    of(Event.PANEL_UPDATE_ACTIVE_END, Event.BSM_RADIO_UPDATE_ACTIVE_START),
    newRadio.pipe(map(() => Event.BSM_RADIO_UPDATE_ACTIVE_END)),
  );

  return concat(
    of(Event.GET_CURRENT_UPDATE_STATUS_START),
    offer.pipe(
      switchMap((availability) =>
        concat(of(Event.GET_CURRENT_UPDATE_STATUS_END), availability === 'UP_TO_DATE' ? [] : update),
      ),
    ),
    of(Event.COMPLETE),
  ).pipe(
    catchError((error: unknown) =>
      concat(
        of(Event.ERROR),
        throwError(() => error),
      ),
    ),
  );
}

/** What the mocked set-up shows in place of an update. */
export function mockPanelUpdate(): Observable<Event> {
  const events = [...Object.values(Event).slice(0, 6), Event.COMPLETE];
  return zip(events, interval(10_000)).pipe(map(([event]) => event));
}
