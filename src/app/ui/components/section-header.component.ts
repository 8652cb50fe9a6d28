/*
 * Sets a label as a second-level heading, spaced to the page's gutter; without a bound `label` the
 * default text below shows.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'app-section-header',
  template: `<h2 class="app-section-group-header">{{ label() }}</h2>`,
  styles: `
    h2 {
      margin: 0;
      padding: var(--app-space-4) var(--app-gutter) var(--app-space-2);
      font: var(--app-type-title);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SectionHeaderComponent {
  readonly label = input('SectionHeaderComponent Label');
}
