export interface TickRow<T> {
  /** Tells the row from the others. A name or an id keeps its tick when a scan replaces the record behind it. */
  value: T;
  label: string;
  /** In percent or dBm. Without it the row has no bars. */
  signalStrength?: number;
}

interface ListedNetwork {
  displaySsid: string;
  signalStrength?: number;
}

/** One row a network, ticked by the name that it shows: `ssid` is empty where a device tells it in hex only. */
export function networkRows(networks: readonly ListedNetwork[], { withBars = true } = {}): TickRow<string>[] {
  return networks.map(({ displaySsid, signalStrength }) => ({
    value: displaySsid,
    label: displaySsid,
    signalStrength: withBars ? (signalStrength ?? NaN) : undefined,
  }));
}
