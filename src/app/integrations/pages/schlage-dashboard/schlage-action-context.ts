import { signal } from '@angular/core';
import { SchlageAction } from '../../../cloud/models/schlage';
import { SchlageHomeAwayStatus } from '../../models/schlage-triggers';

/** What a person chooses for one trigger of the lock, until it is submitted. */
export class SchlageActionContext {
  private readonly activity = signal<number | null | undefined>(undefined);
  private storedId?: number;

  /** The trigger only sets the residence to Home or Away. The chosen activity is kept meanwhile. */
  readonly isHomeAwayOnly = signal(true);

  constructor(readonly homeAwayStatus: SchlageHomeAwayStatus) {}

  get activityId(): number | null | undefined {
    return this.activity();
  }

  set activityId(id: number | null | undefined) {
    this.activity.set(id);
    this.isHomeAwayOnly.set(!Number.isInteger(id));
  }

  /** Shows what is stored for this trigger. A lock that has no action yet is offered Home and Away. */
  initializeFrom(actions: readonly SchlageAction[]): void {
    const stored = this.adoptStored(actions);
    this.activityId = stored?.residentialActivityId;
    if (!stored) this.isHomeAwayOnly.set(!actions.length);
  }

  /** Learns which action the next save updates: the last one of this trigger. The choices stay. */
  adoptStored(actions: readonly SchlageAction[]): SchlageAction | undefined {
    const stored = actions.filter(({ isHomeAway }) => isHomeAway === this.homeAwayStatus).at(-1);
    this.storedId = stored?.id;
    return stored;
  }

  toSnapshot(schlageIntegrationId: number, lockId: string): SchlageAction {
    const residentialActivityId = this.isHomeAwayOnly() ? null : this.activityId;
    return { id: this.storedId, lockId, schlageIntegrationId, isHomeAway: this.homeAwayStatus, residentialActivityId };
  }
}
