/*
 * Shows a crossed-out network icon beside a translated offline text, with the icon height and the
 * text size set by the holder.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** In em, by the sizes that holders ask for. */
const fontSizes: Record<number, number> = { 10: 0.625, 12: 0.75, 14: 0.875, 16: 0.875, 18: 1.125, 20: 1.25, 22: 1.375 };

/** Says that the device of a control modal is offline. */
@Component({
  selector: 'app-disconnected-warning',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, TranslatePipe],
  template: `
    <img [src]="'icon-no-wifi/icon-no-wifi.svg' | assetPath: 'icon'" [style.height]="iconHeight()" alt="" />
    <p [style.fontSize.em]="fontSizeInEm()">{{ 'DEVICE_OFFLINE' | translate }}</p>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--app-space-2);
    }
    p {
      margin: 0;
    }
  `,
})
export class DisconnectedWarningComponent {
  readonly iconHeight = input('25px');
  readonly fontSize = input(10);

  /**
   * An em counts against the inherited font size: 10 becomes 0.625em, which is 10px where the
   * parent has 16px. A size that isn't in the table gives undefined, so no size is set and the
   * text keeps the inherited one.
   */
  protected readonly fontSizeInEm = computed(() => fontSizes[this.fontSize()]);
}
