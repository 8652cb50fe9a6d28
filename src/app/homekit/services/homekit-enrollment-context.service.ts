import { inject, Injectable, signal } from '@angular/core';
import { getDeviceTypeDisplayName } from '../../devices/models/device-models';
import { AssetPathService } from '../../ui/icons/asset-path.service';
import type { NodeScanEntry } from '../models/accessory-property-bindings';
import type { HarlundHomeKitAccessory } from '../models/harlund-homekit-accessory';

export enum HomekitEnrollmentFlowType {
  STANDARD = 'STANDARD',
  /** Moves a two-wire device to another bridge. */
  RECONFIGURE_PERIPHERAL_BRIDGE = 'RECONFIGURE_PERIPHERAL_BRIDGE',
}

/** What the steps of the wizard have chosen. It is never cleared: each start overwrites what it uses. */
@Injectable({ providedIn: 'root' })
export class HomekitEnrollmentContextService {
  private readonly assets = inject(AssetPathService);
  private readonly preliminaryModel = signal('');
  private readonly targetModel = signal('');

  flowType = HomekitEnrollmentFlowType.STANDARD;
  /** The one that moves to another bridge. */
  targetAccessory?: HarlundHomeKitAccessory;
  targetBridgePeripherals: readonly NodeScanEntry[] = [];

  /** The kind of device, before its generation is known. */
  get preliminaryModelType(): string {
    return this.preliminaryModel();
  }

  set preliminaryModelType(model: string) {
    this.preliminaryModel.set(model);
  }

  get targetModelType(): string {
    return this.targetModel();
  }

  set targetModelType(model: string) {
    this.targetModel.set(model);
  }

  get targetModelTypeFriendlyName(): string {
    return getDeviceTypeDisplayName(this.targetModelType);
  }

  get targetTypeEnrollmentIllustrationAssetPath(): string {
    return this.assets.getEnrollmentIllustrationPathByModelType(this.targetModelType);
  }
}
