import { SignalStrength } from '../../core/util/numbers';

/** A two-wire device as a bridge lists it. */
export interface BridgePeripheral {
  /** Names the device when it is enrolled. */
  id: string;
  /** Present once the device is enrolled. */
  serial?: string;
  /** Signal strength from 0 to 100; dBm until `annotatePeripheralScanResult` has run. */
  rssi?: number;
  /** dBm */
  rssiRaw?: number;
  bridgeId?: number;
  /** The same device as other bridges list it. */
  conflicts?: BridgePeripheral[];
}

export function annotatePeripheralScanResult(entry: BridgePeripheral | null | undefined, bridgeId: number): void {
  if (!entry) return;
  entry.bridgeId = bridgeId;
  if (!Number.isInteger(entry.rssi)) return;
  entry.rssiRaw = entry.rssi;
  entry.rssi = SignalStrength.translate(entry.rssi!, -100, -35);
}

/** One entry a device, from the bridge that hears it best; the earlier one on a tie. */
export function mergePeripheralScanResultsById(lists: BridgePeripheral[][]): BridgePeripheral[] {
  const strength = (entry: BridgePeripheral) => entry.rssi ?? -Infinity;
  return merge(lists, 'id', (best, entry) => (strength(entry) > strength(best) ? entry : best));
}

/** One entry a device, from the first bridge that lists it. */
export function mergePeripheralScanResultsBySerial(lists: BridgePeripheral[][]): BridgePeripheral[] {
  return merge(lists, 'serial', (first) => first);
}

type Choice = (best: BridgePeripheral, entry: BridgePeripheral) => BridgePeripheral;

function merge(lists: BridgePeripheral[][], key: 'id' | 'serial', choose: Choice): BridgePeripheral[] {
  const groups = new Map<string | undefined, BridgePeripheral[]>();
  for (const entry of lists.flat()) groups.set(entry[key], [...(groups.get(entry[key]) ?? []), entry]);
  return [...groups.values()].map((group) => {
    const winner = group.reduce(choose);
    winner.conflicts = group.filter((entry) => entry !== winner);
    return winner;
  });
}
