/*
 * Lays out one entry with time, title and subtitle on the left and a status on the right. It only
 * displays the strings it is given, without translating or formatting them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** One line of the event log. */
@Component({
  selector: 'app-load-center-feed-item',
  template: `
    <div class="subject">
      @if (triggerTime()) {
        <div class="soft">{{ triggerTime() }}</div>
      }
      <h3>{{ title() }}</h3>
      @if (subTitle()) {
        <div class="soft">{{ subTitle() }}</div>
      }
    </div>
    <div class="status">{{ statusText() }}</div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-4);
      padding-block: var(--app-space-2);
      border-bottom: 1px solid var(--app-line);
      overflow-wrap: anywhere;
    }
    h3 {
      margin: 0;
      font: var(--app-type-row);
    }
    .soft {
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
    .status {
      max-width: 55%;
      font: var(--app-type-name);
      text-align: end;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoadCenterFeedItemComponent {
  /**
   * The default applies only when nothing is bound; a bound undefined leaves the heading empty.
   */
  readonly title = input<string | undefined>('Feed Item');
  readonly subTitle = input('');
  /**
   * Limited to 55 percent of the width, so a long status wraps and leaves room for the title.
   */
  readonly statusText = input('');
  /**
   * Null or an empty string drops the line altogether.
   */
  readonly triggerTime = input<string | null>('');
}
