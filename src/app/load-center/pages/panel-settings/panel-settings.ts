import { Signal } from '@angular/core';
import type { ResidentialBreakerPanel } from '../../../cloud/models/residential-breaker-panel';

/** What the tabs of a panel's settings need of their page. */
export abstract class PanelSettings {
  abstract readonly panelId: Signal<string>;
  abstract readonly panel: Signal<ResidentialBreakerPanel | undefined>;

  /** For saves that their fields show by themselves. */
  abstract orReport(save: Promise<unknown>): Promise<void>;
  abstract reportFailure(error: unknown): Promise<void>;
}
