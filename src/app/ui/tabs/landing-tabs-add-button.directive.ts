import { Directive, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LandingPageTabsService, LandingPageTabType } from './landing-page-tabs.service';

/** Lets a tab's page answer when something is to be added there. */
@Directive({ selector: '[appLandingTabsAddButton]' })
export class LandingTabsAddButtonDirective {
  readonly appLandingTabsAddButton = input<LandingPageTabType>();
  readonly add = output<LandingPageTabType>();

  constructor() {
    inject(LandingPageTabsService)
      .onAdd.pipe(takeUntilDestroyed())
      .subscribe((type) => {
        if (type === this.appLandingTabsAddButton()) this.add.emit(type);
      });
  }
}
