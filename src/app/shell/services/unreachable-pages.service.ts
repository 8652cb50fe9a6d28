import { DOCUMENT, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationError, Router } from '@angular/router';
import { exhaustMap, filter } from 'rxjs';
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
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationError),
        // The router's own errors, such as an address without a page, are of another kind.
        filter(({ error }) => session.didBootstrap && error instanceof TypeError),
        exhaustMap(({ url }) => regardless(this.offerOtherTries(url))),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private async offerOtherTries(url: string): Promise<void> {
    const buttons = [confirmButton('TRY_AGAIN'), cancelButton()];
    const question = { header: 'ERROR', subHeader: 'GENERIC_ERROR', buttons };
    let didFail = true;
    while (didFail && (await this.dialogs.ask(question))) {
      didFail = await this.router.navigateByUrl(url).then(
        () => false,
        () => true,
      );
      // The code of a former release is gone for good; the address brings the present one.
      if (didFail && (await this.isServerInReach())) return this.document.location.assign(url);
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
