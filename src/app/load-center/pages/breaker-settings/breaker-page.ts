import { Signal } from '@angular/core';
import type { ResidentialBreaker } from '../../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../../cloud/models/residential-breaker-panel';

/** What the parts of a breaker's page need of it. */
export abstract class BreakerPage {
  abstract readonly panelId: Signal<string>;
  abstract readonly breakerId: Signal<string>;
  abstract readonly panel: Signal<ResidentialBreakerPanel | undefined>;
  /** The live row. */
  abstract readonly breaker: Signal<ResidentialBreaker | undefined>;

  /** For saves that their fields show by themselves. */
  abstract orReport(save: Promise<unknown>): Promise<void>;
  abstract reportFailure(error: unknown): Promise<void>;
  /** Unless the person has left already. */
  abstract leave(): Promise<unknown>;
}
