/*
 * Asks for the camera, scans one barcode and looks up the switch model that belongs to it.
 * Failures on the way are logged and show up in the result as missing values, so the caller reads
 * the fields instead of catching.
 */
import { inject, Injectable } from '@angular/core';
import {
  CameraAuthorizationContext,
  PermissionsPrimingService,
} from '../../core/permissions/permissions-priming.service';
import { BARCODE_SCAN, ScannedBarcode } from '../../core/platform/plugins/barcode-scanner';
import { getLoggerForName } from '../../core/util/logging';
import { IotSwitchModelType, sanitizeIotSwitchModelType } from '../../devices/models/device-models';
import { getModelCodeForBarcode } from '../models/device-sku-upc';

const logger = getLoggerForName('IotDeviceModelScannerService');

export interface ScannedModelResult {
  /**
   * Also false when asking for the permission failed.
   */
  hasPermission: boolean;
  /** Null when no scan ran, or the scanner failed. */
  barcode: ScannedBarcode | null;
  /**
   * Filled in even without a barcode, from what the sanitizer makes of null.
   */
  model: IotSwitchModelType;
}

/** Tells a device's model by the barcode on its box. */
@Injectable({ providedIn: 'root' })
export class IotDeviceModelScannerService {
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly scan = inject(BARCODE_SCAN);

  /** Never rejects. */
  async scanForModelType(): Promise<ScannedModelResult> {
    // Kept outside the try block so that progress survives a failure: if the scanner throws after
    // the camera was granted, the result has `hasPermission` true and `barcode` null.
    let hasPermission = false;
    let barcode: ScannedBarcode | null = null;
    try {
      hasPermission = await this.permissions.requireCameraServices(CameraAuthorizationContext.BARCODE_SCANNER);
      if (hasPermission) barcode = await this.scan();
    } catch (error) {
      logger.warn('scanForModelType(): ', error);
    }
    return { hasPermission, barcode, model: sanitizeIotSwitchModelType(barcode && getModelCodeForBarcode(barcode)) };
  }

  showCameraPermissionsErrorDialog(): Promise<boolean> {
    return this.permissions.showDynamicCameraStatusErrorDialog();
  }
}
