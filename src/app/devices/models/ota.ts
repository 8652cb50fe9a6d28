/** Written to a device's `apply_ota`. */
export enum OtaApplyCommand {
  /** Look for new firmware now. */
  CHECK_FOR_UPDATE = 1,
  /** Install the firmware that the device has downloaded. */
  INSTALL_UPDATE = 2,
}

/** Versions that decide how a device is updated and joined to Wi-Fi. */
export enum DeviceFirmwareThreshold {
  /** Up to this one a first-generation device takes its firmware from the phone, above it from the cloud. */
  localOverTheAirFirmwareThreshold = '1.5.46',
  legacyDeviceFirmwareCap = '1.4.12',
  autoShutOffThreshold = '1.2.1',
  /** Below this one a device joins Wi-Fi without a registration key. */
  secureConnectThreshold = '1.1.0',
}

/** A device's `otaStatus` is above 0 while it updates. */
export function isOtaStatusActive(otaStatus: unknown): boolean {
  return Number.isInteger(otaStatus) && (otaStatus as number) > 0;
}
