import {
  distinctUntilChanged,
  filter,
  first,
  interval,
  mergeMap,
  MonoTypeOperatorFunction,
  Observable,
  ObservableInput,
  pipe,
  tap,
  throwError,
} from 'rxjs';
import { isUpdateErrorStatus } from './breaker-update';

/** In the order of a whole run. */
export enum LoadCenterForcedUpdateEvent {
  GET_CURRENT_UPDATE_STATUS_START = 'GET_CURRENT_UPDATE_STATUS_START',
  GET_CURRENT_UPDATE_STATUS_END = 'GET_CURRENT_UPDATE_STATUS_END',
  TRIGGER_PANEL_UPDATE_START = 'TRIGGER_PANEL_UPDATE_START',
  TRIGGER_PANEL_UPDATE_END = 'TRIGGER_PANEL_UPDATE_END',
  PANEL_UPDATE_ACTIVE_START = 'PANEL_UPDATE_ACTIVE_START',
  PANEL_UPDATE_ACTIVE_END = 'PANEL_UPDATE_ACTIVE_END',
  BSM_RADIO_UPDATE_ACTIVE_START = 'BSM_RADIO_UPDATE_ACTIVE_START',
  BSM_RADIO_UPDATE_ACTIVE_END = 'BSM_RADIO_UPDATE_ACTIVE_END',
  COMPLETE = 'COMPLETE',
  ERROR = 'ERROR',
}

const LAST_OUTDATED_BSM_RADIO = 7553000100;

export function hasCurrentBsmRadioFirmware(version: unknown): boolean {
  return Number(/^KXB(\d+)/.exec(String(version))?.[1]) > LAST_OUTDATED_BSM_RADIO;
}

/** Asks once a period, without waiting for earlier answers. Empty answers and those that repeat the last are left out. */
export function pollQueryDistinct<T>(query: () => ObservableInput<T>, periodMs = 2000): Observable<NonNullable<T>> {
  if (typeof query !== 'function') return throwError(() => 'invalid query reference');
  return interval(periodMs).pipe(
    mergeMap(() => query()),
    distinctUntilChanged(),
    filter((answer): answer is NonNullable<T> => !!answer),
  );
}

/** Ends with the first of the wanted values; "ERROR" fails. */
export function waitForUpdateAvailability(...wanted: string[]): MonoTypeOperatorFunction<string> {
  return pipe(
    tap((value) => {
      if (isUpdateErrorStatus(value)) throw value;
    }),
    first((value) => wanted.includes(value)),
  );
}

export function waitForCurrentBsmRadioFirmware(): MonoTypeOperatorFunction<string> {
  return first<string>(hasCurrentBsmRadioFirmware);
}
