import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ListSpinnerComponent } from './list-spinner.component';

/** Takes the place of a list: a spinner while it loads, then the line of text inside. */
@Component({
  selector: 'app-flex-overlay',
  template: `
    @if (isLoading()) {
      <app-list-spinner />
    } @else {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 100%;
    }
    app-list-spinner {
      min-height: 0;
    }
  `,
  host: { '[style.height]': 'height()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListSpinnerComponent],
})
export class FlexOverlayComponent {
  readonly isLoading = input(false, { transform: booleanAttribute });
  readonly height = input('40vh');
}
