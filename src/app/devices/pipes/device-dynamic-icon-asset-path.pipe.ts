/*
 * Resolves an icon name and a state to the path of the picture.
 */
import { inject, Pipe, PipeTransform } from '@angular/core';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { DeviceIconState } from '../models/device-icons';

@Pipe({ name: 'deviceDynamicIconAssetPath' })
export class DeviceDynamicIconAssetPathPipe implements PipeTransform {
  private readonly assets = inject(AssetPathService);

  /**
   * The outline state applies when the argument is omitted or undefined, but not for null.
   */
  transform(iconName: string, state: string = DeviceIconState.OUTLINE): string {
    return this.assets.getDynamicIconAbsolutePath(iconName, state);
  }
}
