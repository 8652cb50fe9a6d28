import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { PageLoad } from '../pages/page-load';
import { ListSpinnerComponent } from './list-spinner.component';
import { LoadFailureComponent } from './load-failure.component';

/**
 * Takes the place of a list: a spinner while it loads, another try when that has failed, or the line of text inside.
 */
@Component({
  selector: 'app-flex-overlay',
  template: `
    @if (load()?.didFail) {
      <app-load-failure [text]="text()" (retry)="retry.emit()" />
    } @else if (isLoading() || load()?.isLoading) {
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
  host: { '[style.height]': "load()?.didFail ? 'auto' : height()" },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ListSpinnerComponent, LoadFailureComponent],
})
export class FlexOverlayComponent {
  readonly isLoading = input(false, { transform: booleanAttribute });
  readonly height = input('40vh');
  readonly load = input<PageLoad>();
  /** The key of the sentence that names what could not be loaded. */
  readonly text = input('GENERIC_ERROR');

  readonly retry = output<void>();
}
