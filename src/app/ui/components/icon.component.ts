/*
 * Works out the path of an icon's picture from its name and leaves the drawing to the image
 * component. The template reads the path through a getter over signal inputs, so a changed input
 * is drawn anew despite `OnPush`.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AssetPathService } from '../icons/asset-path.service';
import { FlexImageComponent } from './flex-image.component';

/** A picture of the icon folder; with `dynamic` the variant `mode` of a device icon. */
@Component({
  selector: 'app-icon',
  template: `<app-flex-image [src]="sourcePath" />`,
  styles: `
    :host {
      display: block;
    }
    :host([slot='start']),
    :host([slot='end']) {
      width: 24px;
      height: 24px;
    }
    /* Beside the words of a row it doesn't grow with them. */
    :host([slot]) app-flex-image {
      min-width: 0;
      min-height: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent],
})
export class IconComponent {
  private readonly assets = inject(AssetPathService);

  readonly name = input('');
  readonly mode = input('');
  readonly dynamic = input(false, { transform: booleanAttribute });

  /**
   * An empty name gives an empty path without asking the path service. `mode` counts only together
   * with `dynamic`; otherwise it is ignored.
   */
  get sourcePath(): string {
    if (!this.name()) return '';
    return this.dynamic()
      ? this.assets.getDynamicIconAbsolutePath(this.name(), this.mode())
      : this.assets.getAbsoluteIconPath(AssetPathService.optAppendExtension(this.name(), 'svg'));
  }
}
