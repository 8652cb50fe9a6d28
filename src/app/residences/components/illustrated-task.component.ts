/*
 * Stacks up to three optional parts above whatever content the parent projects, in a centred
 * column of at most 480px. A part is rendered only while its input is a non-empty string, so one
 * that is left out leaves neither an empty element nor a gap in the column.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IllustrationComponent } from '../../ui/components/illustration.component';

/** One task in the middle of a page: a title, a picture and a text, each where given, over the controls. */
@Component({
  selector: 'app-illustrated-task',
  template: `
    @if (heading()) {
      <h1>{{ heading() }}</h1>
    }
    @if (illustration()) {
      <app-illustration [name]="illustration()" [style.height]="illustrationHeight()" />
    }
    @if (text()) {
      <p>{{ text() }}</p>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--app-space-4);
      box-sizing: border-box;
      max-width: 480px;
      margin-inline: auto;
      padding: var(--app-space-4) var(--app-gutter) var(--app-space-6);
    }
    h1 {
      margin: 0;
      font: var(--app-type-display);
      text-align: center;
    }
    p {
      margin: 0;
      color: var(--app-text-soft);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent],
})
export class IllustratedTaskComponent {
  readonly heading = input('');
  readonly text = input('');
  readonly illustration = input('');
  /**
   * A CSS length that is set on the picture's own element; the default takes 40 percent of the
   * viewport's height. It has no effect while `illustration` is empty.
   */
  readonly illustrationHeight = input('40vh');
}
