import { signal } from '@angular/core';
import { Subject } from 'rxjs';

export interface ConnectionStateChange {
  /** Where the observation comes from. */
  source: string;
  connected: boolean;
  /** Milliseconds since the epoch, as `observationTime` tells them. */
  timestamp: number;
}

export interface ConnectionStateConfig {
  minRequiredDisconnectEvents: number;
  minRequiredDisconnectDuration: number;
}

export const configDefaults: ConnectionStateConfig = {
  minRequiredDisconnectEvents: 5,
  minRequiredDisconnectDuration: 20000,
};

/** Never runs backwards, unlike the clock of a phone: observations older than the last one do not count. */
export const observationTime = () => Math.floor(performance.timeOrigin + performance.now());

/** One link, seen twice: as last observed, and smoothed so that a short gap does not count as a loss. */
export class ConnectionStateContext {
  readonly config: ConnectionStateConfig;

  private readonly smoothed = signal(true);
  private readonly raw = signal(true);
  private readonly distinct = new Subject<ConnectionStateChange>();
  private readonly transitions = new Subject<ConnectionStateChange>();
  private lastDistinct?: boolean;
  private downCount = 0;
  private downSince = 0;
  private lastObservationAt = 0;
  /** The first observation, and then every one that differs from the one before. */
  readonly coarseChangesDistinct = this.distinct.asObservable();
  readonly changes = this.transitions.asObservable();

  constructor(config: Partial<ConnectionStateConfig> = {}) {
    this.config = { ...configDefaults, ...config };
  }

  get connected(): boolean {
    return this.smoothed();
  }

  get connectedRaw(): boolean {
    return this.raw();
  }

  get timestampForCurrentState(): number {
    return this.lastObservationAt;
  }

  queueChange(source: string, connected: boolean, timestamp = observationTime()): void {
    if (timestamp <= this.lastObservationAt) return;
    const change = { source, connected, timestamp };
    this.lastObservationAt = timestamp;
    this.raw.set(connected);
    if (connected) {
      this.downCount = 0;
    } else {
      if (this.downCount === 0) this.downSince = timestamp;
      this.downCount++;
    }
    if (connected !== this.lastDistinct) {
      this.lastDistinct = connected;
      this.distinct.next(change);
    }
    if (connected !== this.connected && (connected || this.isLostForGood())) {
      this.smoothed.set(connected);
      this.transitions.next(change);
    }
  }

  private isLostForGood(): boolean {
    const { minRequiredDisconnectEvents, minRequiredDisconnectDuration } = this.config;
    return (
      this.downCount >= minRequiredDisconnectEvents &&
      observationTime() - this.downSince >= minRequiredDisconnectDuration
    );
  }
}
