import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A picture that covers a banner of a marketing page, with whatever is placed inside over it. */
@Component({
  selector: 'app-marketing-masthead',
  template: `<div class="app-web-wide"><ng-content /></div>`,
  styleUrl: './marketing-masthead.component.scss',
  host: {
    '[class.has-overlay]': 'hasOverlay()',
    '[style.background-image]': `imgSrc() && 'url("' + imgSrc() + '")'`,
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MarketingMastheadComponent {
  readonly imgSrc = input<string>();
  /** Darkens the picture, so that words on it can be read. */
  readonly hasOverlay = input(false, { transform: booleanAttribute });
}
