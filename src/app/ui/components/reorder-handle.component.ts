import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { AssetPathPipe } from '../pipes/asset-path.pipe';

/** The two bars by which people drag a row of a list to another place. */
@Component({
  selector: 'app-reorder-handle',
  template: `<ion-reorder><img alt="" [src]="'generic/two-bar-reorder-icon.svg' | assetPath: 'icon'" /></ion-reorder>`,
  styles: `
    :host {
      flex: none;
    }
    ion-reorder {
      display: grid;
      place-items: center;
      width: var(--app-touch);
      height: var(--app-touch);
    }
    img {
      width: 24px;
      height: 24px;
      filter: brightness(0) invert(1); /* drawn for plates */
    }
    :host-context(.app-plate) img {
      filter: none;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, IonReorder],
})
export class ReorderHandleComponent {}
