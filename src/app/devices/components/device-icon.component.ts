/*
 * Shows a device's icon on a round plate, with its image path worked out from the custom type, the
 * model and the state.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { DeviceIconState, getDeviceIconName } from '../models/device-icons';

/**
 * The image has an empty `alt`, so screen readers pass over it; a name has to stand next to it.
 */
@Component({
  selector: 'app-device-icon',
  template: `<img alt="" [class.outline]="state() === 'white-outline'" [src]="source()" />`,
  styles: `
    :host {
      display: grid;
      place-items: center;
      flex: none;
      width: 48px;
      height: 48px;
      border-radius: 50%;
      background: var(--app-plate);
    }
    img {
      width: 32px;
      height: 32px;
    }
    .outline {
      filter: brightness(0.25); /* white lines would not show on the white disc */
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DeviceIconComponent {
  private readonly assets = inject(AssetPathService);

  readonly state = input<string>(DeviceIconState.OUTLINE);
  readonly customType = input<string | null | undefined>('');
  readonly model = input<string | null | undefined>('');

  /**
   * The type and model yield an icon name, and the name together with the state yields the path.
   * As a computed it is worked out again when one of the three inputs changes.
   */
  protected readonly source = computed(() =>
    this.assets.getDynamicIconAbsolutePath(getDeviceIconName(this.customType(), this.model()), this.state()),
  );
}
