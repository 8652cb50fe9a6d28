/*
 * Puts a required label above whatever content the parent projects, keeping one line's height when
 * that content is empty and breaking long words rather than letting them overflow.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A value under its label. */
@Component({
  selector: 'app-fact',
  template: `<span>{{ label() }}</span>
    <div><ng-content /></div>`,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    span {
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
    div {
      min-height: 1lh;
      font: var(--app-type-row);
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FactComponent {
  readonly label = input.required<string>();
}
