export interface TickRow<T> {
  /** Tells the row from the others. A name or an id keeps its tick when a scan replaces the record behind it. */
  value: T;
  label: string;
  /** In percent or dBm. Without it the row has no bars. */
  signalStrength?: number;
}

interface ListedNetwork {
  ssid: string;
  displaySsid: string;
  signalStrength?: number;
}

/** One row a network, ticked by its name. */
export function networkRows(networks: readonly ListedNetwork[], { withBars = true } = {}): TickRow<string>[] {
  return networks.map(({ ssid, displaySsid, signalStrength }) => ({
    value: ssid,
    label: displaySsid,
    signalStrength: withBars ? (signalStrength ?? NaN) : undefined,
  }));
}
