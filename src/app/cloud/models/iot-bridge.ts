import { recordClass } from './record-class';

/** A Wi-Fi bridge that relays for two-wire devices. During enrollment the two-wire nodes are held as bridges too. */
export interface IotBridge {
  id: number;
  name: string;
  serial: string;
  model?: string;
  mac?: string;
  version?: string;
  downloaded?: string;
  localIP?: string;
  connected?: boolean;
  residenceId?: number | null;
  identify?: number;
  apply_ota?: string | number;
  otaStatus?: string | number | null;
  /** true while the bridge looks for nodes */
  nodeScan?: boolean;
  nodeEnrollState?: string | number;
  nodeEnrollId?: string | number | null;
  /** dBm */
  rssi?: number;
}

export const IotBridge = recordClass<IotBridge>('IotBridge');

/** A two-wire device as a bridge hears it. */
export interface BridgeNode {
  /** enrollment id */
  id: string | number;
  serial?: string;
  rssi: number;
}
