import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AssetPathService } from '../icons/asset-path.service';

/** Fits a picture into a box. Until a source is bound it shows a warning icon. */
@Component({
  selector: 'app-flex-image',
  template: `<div [style.width]="width()" [style.background-image]="image()"></div>`,
  styles: `
    :host {
      display: flex;
      min-width: 1.6em;
      min-height: 1.6em;
    }
    div {
      height: 100%;
      background: center / contain no-repeat;
    }
  `,
  host: { '[style.height]': 'height()', '[style.justify-content]': 'align()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FlexImageComponent {
  readonly src = input<string | null | undefined>(inject(AssetPathService).getAbsoluteIconPath('icon-warning.png'));
  readonly align = input('center');
  readonly width = input('100%');
  readonly height = input('100%');
  /** Pictures bring their own colours. */
  readonly color = input('');

  /** A file name can come from the cloud: it must not end the style's text. */
  protected readonly image = computed(() => {
    const source = this.src()?.replace(/["\\\n\r\f]/g, encodeURIComponent);
    return source ? `url("${source}")` : 'none';
  });
}
