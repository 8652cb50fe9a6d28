/*
 * Shows a heading and a paragraph from two text inputs. The host is a polite live region, so when
 * the next step changes the texts in place, a screen reader reads them after it has finished
 * speaking.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** What a step of the tour says. */
@Component({
  selector: 'app-landing-tabs-tour-overlay-content',
  template: `
    <h2>{{ title() }}</h2>
    <p>{{ message() }}</p>
  `,
  styles: `
    :host {
      display: block;
      max-width: 30rem;
      margin: 0 auto;
      padding-inline: var(--app-space-5);
      text-align: center;
    }
    h2 {
      margin: 0 0 var(--app-space-2);
      font: var(--app-type-title);
    }
    p {
      margin: 0;
    }
  `,
  host: { 'aria-live': 'polite' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LandingTabsTourOverlayContentComponent {
  readonly title = input('');
  readonly message = input('');
}
