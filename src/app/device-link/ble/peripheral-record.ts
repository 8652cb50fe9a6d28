import { Bytes } from '../../core/util/bytes';

/** What an iPhone tells of an advertisement. */
export interface AdvertisementDictionary {
  localName?: string;
  /** By company identifier, in decimal. */
  manufacturerData?: Record<string, DataView>;
  /** By service UUID. */
  serviceData?: Record<string, DataView>;
  uuids?: string[];
}

/** A GATT characteristic. A UUID is four hexadecimal digits or a whole one. */
export interface CharacteristicRef {
  service: string;
  uuid: string;
}

/** What a scan or a connection tells of a peripheral. */
export interface PeripheralRecord {
  id: string;
  name?: string;
  /** dBm; of a scan only */
  rssi?: number;
  /** The payload itself on Android. */
  advertising?: ArrayBuffer | DataView | Bytes | AdvertisementDictionary | null;
  isConnectable?: boolean;
  /** Of a connection only. */
  services?: string[];
  characteristics?: CharacteristicRef[];
}

export class BluetoothService {
  constructor(readonly service: string) {}

  create(uuid: string): CharacteristicRef {
    return { service: this.service, uuid };
  }
}
