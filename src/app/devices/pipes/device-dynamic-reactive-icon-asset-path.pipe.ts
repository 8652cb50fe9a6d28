import { inject, Pipe, PipeTransform } from '@angular/core';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import { DeviceIconSource, getDeviceIconNameForRecord, getDeviceIconState } from '../models/device-icons';
import { isOn } from '../models/on-off-state';

const offlinePicture = 'icon-no-wifi/icon-no-wifi.svg';

/**
 * The picture that follows a device's power. Only with a second argument does an offline device get the picture for
 * that: `true` for the usual one, or another file of the icon folder.
 */
@Pipe({ name: 'deviceDynamicReactiveIconAssetPath', pure: false })
export class DeviceDynamicReactiveIconAssetPathPipe implements PipeTransform {
  private readonly assets = inject(AssetPathService);

  transform(
    device: (DeviceIconSource & { power?: string; connected?: boolean }) | null | undefined,
    offline?: boolean | string,
  ): string {
    if (!device?.connected && offline) {
      return this.assets.getAbsoluteIconPath(offline === true ? offlinePicture : offline);
    }
    return this.assets.getDynamicIconAbsolutePath(
      getDeviceIconNameForRecord(device),
      getDeviceIconState(isOn(device?.power)),
    );
  }
}
