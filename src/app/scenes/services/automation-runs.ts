import { Observable } from 'rxjs';
import { cloudCall } from '../../cloud/cloud-call';
import { regardless } from '../../core/util/async';
import { statusOf } from '../../core/util/errors';

export interface RunSteps {
  execute(id: number): Observable<unknown>;
  reload(id: number): Promise<unknown>;
  /** Says how the run has ended. */
  tell(run: Promise<unknown>, name?: string): Promise<void>;
}

/** Runs activities or scenes. One that is tapped again while it runs isn't run twice. */
export class AutomationRuns {
  private readonly running = new Map<number, Promise<void>>();

  constructor(private readonly steps: RunSteps) {}

  run(id: number, name?: string): Promise<void> {
    const run = this.running.get(id) ?? this.execute(id, name).finally(() => this.running.delete(id));
    this.running.set(id, run);
    return run;
  }

  private execute(id: number, name?: string): Promise<void> {
    const run = cloudCall(this.steps.execute(id)).catch((error) => {
      // Perhaps somebody has deleted it: the load finds out.
      if (statusOf(error) === 404) void regardless(this.steps.reload(id));
      throw error;
    });
    return this.steps.tell(run, name);
  }
}
