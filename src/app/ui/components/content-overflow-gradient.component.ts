import { ChangeDetectionStrategy, Component } from '@angular/core';

/** The last element of scrolling content: lets it fade out at the bottom of the page and leaves room to scroll clear. */
@Component({
  selector: 'app-content-overflow-gradient',
  template: `<div></div>`,
  styles: `
    :host {
      display: block;
      height: 12vh;
    }
    div {
      position: fixed;
      inset: auto 0 0;
      z-index: 999;
      height: 12vh;
      pointer-events: none;
      background: linear-gradient(transparent, var(--app-wall));
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContentOverflowGradientComponent {}
