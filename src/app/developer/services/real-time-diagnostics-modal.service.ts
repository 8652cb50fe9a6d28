import { Injectable } from '@angular/core';

/** Shows developers the live state of a record. */
@Injectable({ providedIn: 'root' })
export class RealTimeDiagnosticsModalService {
  /** There is nothing to show them yet, so no page offers it. */
  readonly canShowDeveloperOptions: boolean = false;
}
