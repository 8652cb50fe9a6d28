import { ChangeDetectionStrategy, Component } from '@angular/core';

/** Holds an `app-empty-list-card-content` where a list has nothing to show. */
@Component({
  selector: 'app-empty-list-card',
  template: `<ng-content />`,
  styles: `
    :host {
      display: block;
      padding: var(--app-space-5) var(--app-gutter);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EmptyListCardComponent {}
