/*
 * Looks up an illustration's path by its name and sets the host's height by its size, while the
 * image component does the drawing.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { AssetPathService } from '../icons/asset-path.service';
import { FlexImageComponent } from './flex-image.component';

/**
 * Shares of the screen's height: on a screen 800px high, `md` makes 200px.
 */
const heights: Partial<Record<string, string>> = {
  xs: '5vh',
  sm: '10vh',
  md: '25vh',
  lg: '36vh',
  xl: '45vh',
  xxl: '60vh',
};

/** A picture of the illustration folder in one of the usual heights; "custom" leaves the height to the page. */
@Component({
  selector: 'app-illustration',
  template: `<app-flex-image [src]="sourcePath" />`,
  styles: `
    :host {
      display: block;
      width: 100%;
    }
  `,
  host: { '[style.height]': 'height' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent],
})
export class IllustrationComponent {
  private readonly assets = inject(AssetPathService);

  readonly name = input('');
  readonly size = input('custom');

  get sourcePath(): string {
    const name = this.name();
    // An empty name is passed on as it is, without a call to the path service.
    return name && this.assets.getAbsoluteIllustrationPath(AssetPathService.optAppendExtension(name, 'svg'));
  }

  /**
   * A size missing from the table, such as "custom", gives undefined, so no inline height is set.
   */
  protected get height(): string | undefined {
    return heights[this.size()];
  }
}
