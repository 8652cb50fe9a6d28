import { DOCUMENT, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationError, Router } from '@angular/router';
import { exhaustMap, filter, fromEvent, map, merge } from 'rxjs';
import { MissingCode } from '../../core/inject-later';
import { cancelButton, confirmButton, DialogService } from '../../core/overlays/dialog.service';
import { regardless } from '../../core/util/async';
import { AppSessionService } from '../../session/app-session.service';

/** Without a connection a page's code may not come. The tap that led there would seem to have missed, so it is told. */
@Injectable({ providedIn: 'root' })
export class UnreachablePagesService {
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly document = inject(DOCUMENT);

  constructor() {
    const session = inject(AppSessionService);
    const pages = this.router.events.pipe(
      filter((event) => event instanceof NavigationError),
      // The router's own errors, such as an address without a page, are of another kind.
      filter(({ error }) => error instanceof TypeError),
      map(({ url }) => url),
    );
    const others = fromEvent<PromiseRejectionEvent>(window, 'unhandledrejection').pipe(
      filter(({ reason }) => reason instanceof MissingCode),
      map(() => this.router.url),
    );
    merge(pages, others)
      .pipe(
        filter(() => session.didBootstrap),
        exhaustMap((url) => regardless(this.offerOtherTries(url))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private async offerOtherTries(url: string): Promise<void> {
    const buttons = [confirmButton('TRY_AGAIN'), cancelButton()];
    const question = { header: 'ERROR', subHeader: 'GENERIC_ERROR', buttons };
    while (await this.dialogs.ask(question)) {
      // Going where one is doesn't count: what a tap misses there comes with the page.
      if (await regardless(this.router.navigateByUrl(url))) return;
      // The code of a former release is gone for good; the address brings the present one.
      if (await this.isServerInReach()) return this.document.location.assign(url);
    }
  }

  private isServerInReach(): Promise<boolean> {
    const page = fetch(this.document.baseURI, { cache: 'no-store' });
    return regardless(
      page.then(({ ok }) => ok),
      false,
    );
  }
}
