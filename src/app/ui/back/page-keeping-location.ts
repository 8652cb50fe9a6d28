import { PathLocationStrategy } from '@angular/common';
import { inject, Injectable, Injector } from '@angular/core';
import { leaveOverlays } from '../../core/overlays/leave-overlays';
import { CustomBackActionService } from './custom-back-action.service';

/** The place of the present entry in the browser's history. Older browsers don't tell. */
function historyPosition(): number | undefined {
  return (window as { navigation?: { currentEntry?: { index: number } } }).navigation?.currentEntry?.index;
}

/**
 * The browser's Back is for what covers the page, if anything does, and the page stays. The browser has gone to the
 * other entry by the time it tells, so it is sent back before the router hears of it.
 */
@Injectable()
export class PageKeepingLocation extends PathLocationStrategy {
  /** The router leans on this class, and the service on the router. */
  private readonly injector = inject(Injector);
  private position = historyPosition();

  override pushState(...entry: Parameters<PathLocationStrategy['pushState']>): void {
    super.pushState(...entry);
    this.position = historyPosition();
  }

  override onPopState(tellRouter: Parameters<PathLocationStrategy['onPopState']>[0]): void {
    super.onPopState((event) => {
      const position = historyPosition();
      const steps = position === undefined ? 0 : this.position! - position;
      if (steps && this.injector.get(CustomBackActionService).goBackInOverlay()) return this.historyGo(steps);
      this.position = position;
      tellRouter(event);
      if (position === undefined) void leaveOverlays(async () => true);
    });
  }
}
