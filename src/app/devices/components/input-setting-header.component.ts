/*
 * Lays out up to two blocks of text in a row, with the projected control after them. Each block
 * appears only if its main text is set, so a sub text alone shows nothing.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** The texts of a setting; what changes it (a check box, a toggle) is placed inside and stands after them. */
@Component({
  selector: 'app-input-setting-header',
  template: `
    <div class="setting-header-item">
      @if (startText()) {
        <div class="text" [class]="'primary-label-' + startLabelSize()">
          <h3>{{ startText() }}</h3>
          @if (startSubText()) {
            <p>{{ startSubText() }}</p>
          }
        </div>
      }
      @if (endText()) {
        <div class="text end">
          <h3>{{ endText() }}</h3>
          @if (endSubText()) {
            <p>{{ endSubText() }}</p>
          }
        </div>
      }
      <ng-content />
    </div>
  `,
  styles: `
    .setting-header-item {
      display: flex;
      align-items: center;
      gap: var(--app-space-3);
      min-height: 56px;
      padding: var(--app-space-2) var(--app-gutter);
      box-sizing: border-box;
    }
    .text {
      flex: 1 1 50%;
      min-width: 0;
    }
    .primary-label-extended {
      flex-basis: 65%;
    }
    .primary-label-full {
      flex-basis: 100%;
    }
    .end {
      text-align: end;
    }
    h3,
    p {
      margin: 0;
    }
    h3 {
      font: var(--app-type-row);
    }
    p {
      font: var(--app-type-note);
      color: var(--ion-text-color-step-200);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InputSettingHeaderComponent {
  readonly startText = input('');
  readonly startSubText = input('');
  /**
   * Becomes part of a class name: 'extended' gives the first block a basis of 65 percent and
   * 'full' one of 100 percent. Any other value, the empty default included, matches no rule here
   * and keeps the 50 percent of a normal block.
   */
  readonly startLabelSize = input('');
  /**
   * Without it the first block grows into the free space and pushes the projected control to the
   * end of the row.
   */
  readonly endText = input('');
  readonly endSubText = input('');
}
