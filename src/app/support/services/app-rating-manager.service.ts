import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

export enum AppRatingState {
  APP_START = 'APP_START',
  HOME_DEVICES = 'HOME_DEVICES',
  HOME_SCHEDULES = 'HOME_SCHEDULES',
  HOME_ACTIVITIES = 'HOME_ACTIVITIES',
  DEVICE_ENROLLMENT = 'DEVICE_ENROLLMENT',
  SCHEDULE_CREATION = 'SCHEDULE_CREATION',
  ACTIVITY_CREATION = 'ACTIVITY_CREATION',
  SCENE_CREATION = 'SCENE_CREATION',
  ROOM_CREATION = 'ROOM_CREATION',
}

export interface AppStateChangeEvent {
  type: AppRatingState;
  extras?: unknown;
}

/** Learns from the pages at which moments a person could be asked to rate the app. */
@Injectable({ providedIn: 'root' })
export class AppRatingManagerService {
  private readonly stateChanges = new Subject<AppStateChangeEvent>();
  readonly onAppStateChange = this.stateChanges.asObservable();

  async initialize(): Promise<void> {
    this.emitStateChange(AppRatingState.APP_START);
  }

  emitStateChange(type: AppRatingState, extras?: unknown): void {
    this.stateChanges.next({ type, extras });
  }
}
