import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Puts its content into one of several equal columns. */
@Component({
  selector: 'app-landing-tabs-tour-overlay-footer-grid',
  template: `<div [style.grid-column]="offset() + 1"><ng-content /></div>`,
  styles: `
    :host {
      display: grid;
      width: 100%;
      height: 100%;
    }
    div {
      display: grid;
      place-items: center;
    }
  `,
  host: { '[style.grid-template-columns]': '"repeat(" + columnCount() + ", 1fr)"' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LandingTabsTourOverlayFooterGridComponent {
  /** The column, from 0. */
  readonly offset = input(0);
  /**
   * An offset has to stay below this number; beyond it the browser would add a column of its own.
   */
  readonly columnCount = input(5);
}
