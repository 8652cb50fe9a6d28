import { ChangeDetectionStrategy, Component } from '@angular/core';

@Component({
  selector: 'app-kvp-item-divider',
  template: `<h2><ng-content /></h2>`,
  styles: `
    h2 {
      margin: 0;
      padding: var(--app-space-2) var(--app-gutter);
      font: var(--app-type-row);
      background: var(--app-well);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvpItemDividerComponent {}
