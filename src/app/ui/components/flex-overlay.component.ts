import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** Centres a spinner or a line of text in the place of a list. */
@Component({
  selector: 'app-flex-overlay',
  template: `<ng-content />`,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      width: 100%;
    }
  `,
  host: { '[style.height]': 'height()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FlexOverlayComponent {
  readonly height = input('40vh');
}
