import { SignalStrength } from '../../core/util/numbers';

/** A two-wire device as a bridge lists it. The cloud numbers its bridges; HomeKit names them by a text. */
export interface BridgePeripheral<BridgeId = number> {
  /** Names the device when it is enrolled. */
  id: string;
  /** Present once the device is enrolled. */
  serial?: string;
  /** Signal strength from 0 to 100; dBm until `annotatePeripheralScanResult` has run. */
  rssi?: number;
  /** dBm */
  rssiRaw?: number;
  bridgeId?: BridgeId;
  /** The same device as other bridges list it. */
  conflicts?: BridgePeripheral<BridgeId>[];
}

type Entry = BridgePeripheral<unknown>;
/** One list a bridge. A bridge may leave gaps in its list. */
type Lists<T> = readonly (readonly (T | null | undefined)[])[];

export function annotatePeripheralScanResult<BridgeId>(
  entry: BridgePeripheral<BridgeId> | null | undefined,
  bridgeId: BridgeId,
): void {
  if (!entry) return;
  entry.bridgeId = bridgeId;
  if (!Number.isInteger(entry.rssi)) return;
  entry.rssiRaw = entry.rssi;
  entry.rssi = SignalStrength.translate(entry.rssi!, -100, -35);
}

/** One entry a device, from the bridge that hears it best; the earlier one unless both tell a strength and they differ. */
export function mergePeripheralScanResultsById<T extends Entry>(lists: Lists<T>): T[] {
  const strength = ({ rssi }: T) => (typeof rssi === 'number' ? rssi : NaN);
  return merge(lists, 'id', (best, entry) => (strength(entry) > strength(best) ? entry : best));
}

/** One entry a device, from the first bridge that lists it. */
export function mergePeripheralScanResultsBySerial<T extends Entry>(lists: Lists<T>): T[] {
  return merge(lists, 'serial', (first) => first);
}

/** One device as each bridge hears it. */
export function filterPeripheralScanResultsById<T extends Entry>(lists: Lists<T>, id: string): T[] {
  return entriesOf(lists).filter((entry) => entry.id === id);
}

function entriesOf<T>(lists: Lists<T>): T[] {
  return lists.flatMap((list) => list.filter((entry): entry is T => !!entry));
}

function merge<T extends Entry>(lists: Lists<T>, key: 'id' | 'serial', choose: (best: T, entry: T) => T): T[] {
  const groups = new Map<string | undefined, T[]>();
  for (const entry of entriesOf(lists)) groups.set(entry[key], [...(groups.get(entry[key]) ?? []), entry]);
  return [...groups.values()].map((group) => {
    const winner = group.reduce(choose);
    winner.conflicts = group.filter((entry) => entry !== winner);
    return winner;
  });
}
