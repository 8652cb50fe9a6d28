/*
 * Shows a name and a value of unknown type in two columns. Both inputs are signals, and the
 * computed members derive the displayed text from them.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { jsonStringifySafe } from '../../core/util/values';

/** A name beside its value, whatever kind of value it is. */
@Component({
  selector: 'app-kvp-item',
  template: `
    <span class="key">{{ key() }}</span>
    <span class="value" [class.absent]="!hasValue()">{{ hasValue() ? valueString() : 'N/A' }}</span>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--app-space-4);
      padding: var(--app-space-3) var(--app-gutter);
      border-bottom: 1px solid var(--app-line);
      overflow-wrap: anywhere;
    }
    .key {
      text-align: end;
    }
    .value {
      user-select: text;
    }
    .key,
    .absent {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvpItemComponent {
  readonly key = input('');
  readonly value = input<unknown>();

  /**
   * Only undefined is absent; null, 0 and false are shown.
   */
  protected readonly hasValue = computed(() => this.value() !== undefined);
  protected readonly valueString = computed(() => {
    const value = this.value();
    // `typeof null` is "object", so null goes through JSON and reads "null". A text of blanks
    // trims to nothing and gets the placeholder.
    return typeof value === 'object' ? jsonStringifySafe(value) : String(value).trim() || '<Empty String>';
  });
}
