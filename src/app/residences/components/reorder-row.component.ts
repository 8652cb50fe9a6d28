/*
 * Wraps projected content in a row and, while `isReordering` is set, puts a remove button before
 * it and a drag handle after it. The row keeps no state of its own: the parent switches the mode
 * and acts on `remove`.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ReorderHandleComponent } from '../../ui/components/reorder-handle.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** A row of a list that people rearrange. While they do, it has a button to remove it and a handle to drag it by. */
@Component({
  selector: 'app-reorder-row',
  template: `
    @if (isReordering()) {
      <button type="button" [attr.aria-label]="'SPOKEN.REMOVE' | translate: { name: name() }" (click)="remove.emit()">
        <img alt="" [src]="'remove-circle.svg' | assetPath: 'icon'" />
      </button>
    }
    <div><ng-content /></div>
    @if (isReordering()) {
      <app-reorder-handle />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    :host(:not(:first-child)) {
      border-top: var(--line-above, 1px) solid var(--ion-item-border-color);
    }
    div {
      flex: 1;
      min-width: 0;
    }
    button {
      display: grid;
      flex: none;
      place-items: center;
      width: var(--app-touch);
      height: var(--app-touch);
      padding: 0;
      background: none;
      border: 0;
    }
    img {
      width: 24px;
      height: 24px;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, ReorderHandleComponent, TranslatePipe],
})
export class ReorderRowComponent {
  /**
   * Only fills in the spoken label of the remove button. What the row shows comes from the
   * projected content, so a changed name has to be passed in both places.
   */
  readonly name = input<string | undefined>('');
  readonly isReordering = input(false);
  /**
   * Carries no value, so the parent has to know from its own binding which row was meant. The row
   * stays until the parent takes it out of the list.
   */
  readonly remove = output<void>();
}
