import { Subject } from 'rxjs';
import type { TarballFile } from '../../core/util/tarball';

/** In the order of a run. */
export enum BleOtaProcessState {
  NONE = 'NONE',
  READ_DEVICE_ATTRS = 'READ_DEVICE_ATTRS',
  INITIALIZE_OTA_STATE = 'INITIALIZE_OTA_STATE',
  LOAD_FIRMWARE_IMAGE_SIGNATURE_DATA = 'LOAD_FIRMWARE_IMAGE_SIGNATURE_DATA',
  LOAD_FIRMWARE_IMAGE_DATA = 'LOAD_FIRMWARE_IMAGE_DATA',
  PUBLISH_MANIFEST = 'PUBLISH_MANIFEST',
  FILE_SERVER_START = 'FILE_SERVER_START',
  DATA_TRANSFER = 'DATA_TRANSFER',
  FILE_SERVER_END = 'FILE_SERVER_END',
  APPLY_DOWNLOADED_IMAGE = 'APPLY_DOWNLOADED_IMAGE',
  BLE_RECONNECT = 'BLE_RECONNECT',
  VERIFY_DEVICE_VERSION = 'VERIFY_DEVICE_VERSION',
  TEARDOWN = 'TEARDOWN',
  COMPLETE = 'COMPLETE',
  ERROR = 'ERROR',
}

export enum BleOtaProcessError {
  DEAD_PROCESS = 'ERR_DEAD_PROCESS',
  NO_OPEN_TRANSPORT = 'ERR_NO_OPEN_TRANSPORT',
  VERSION_MISMATCH = 'ERR_VERSION_MISMATCH',
  INVALID_STATUS = 'ERR_INVALID_STATUS',
  STREAM_BROKEN = 'ERR_STREAM_BROKEN',
  INVALID_OFFSET = 'ERR_INVALID_OFFSET',
  INVALID_LENGTH = 'ERR_INVALID_LENGTH',
  DEVICE_NOT_FOUND_IN_SCAN_RESULTS = 'ERR_DEVICE_NOT_FOUND_IN_SCAN_RESULTS',
}

export enum BleOtaResourceType {
  CLOUD = 'CLOUD',
  /** A developer's own package. */
  CUSTOM = 'CUSTOM',
}

export interface BleOtaProcessEvent {
  state: BleOtaProcessState;
  /** Bytes, as is `max`. */
  progress: number;
  max: number;
  /** The error of an ERROR event. */
  extras?: unknown;
}

const MIN_IMAGE_BYTES = 500_000;
const SIGNATURE_BYTES = 256;

/** An image carries its version in the bytes 3, 2 and 1. */
export function createCustomMetadataFromFile(name: string, image: Uint8Array) {
  return { version: `${image[3]}.${image[2]}.${image[1]}`, hash: `custom-file-${name}`, size: image.length };
}

export function findPackageFiles(files: TarballFile[], modelPrefix: string) {
  const isImageName = (name: string) =>
    name.startsWith(modelPrefix) && /^_OTA_\d[\d.]+\.bin$/.test(name.slice(modelPrefix.length));
  const image = files.find(({ baseName, size }) => size >= MIN_IMAGE_BYTES && isImageName(baseName));
  const signatureName = image && `${image.baseName}.signature`;
  return {
    image,
    signature: files.find(({ baseName, size }) => baseName === signatureName && size === SIGNATURE_BYTES),
  };
}

/** Tells how one run goes. */
export class VantraSmartBleOtaProcessContext {
  private readonly subject = new Subject<BleOtaProcessEvent>();
  private readonly ending = new AbortController();

  readonly events = this.subject.asObservable();
  /** Aborted when the run is over, for whatever reason. */
  readonly ended = this.ending.signal;

  constructor(private readonly makeEvent: (state: BleOtaProcessState, extras?: unknown) => BleOtaProcessEvent) {}

  isActive(): boolean {
    return !this.ended.aborted;
  }

  emit(state: BleOtaProcessState, extras?: unknown): void {
    if (this.isActive()) this.subject.next(this.makeEvent(state, extras));
  }

  completeSafe(): void {
    this.emit(BleOtaProcessState.COMPLETE);
    this.ending.abort(BleOtaProcessError.DEAD_PROCESS);
    this.subject.complete();
  }

  errorSafe(error: unknown): void {
    this.emit(BleOtaProcessState.ERROR, error);
    this.ending.abort(BleOtaProcessError.DEAD_PROCESS);
    this.subject.error(error);
  }

  destroy(): void {
    this.errorSafe('destroyed');
  }
}
