import type { BleClientInterface } from '@capacitor-community/bluetooth-le';

let started: Promise<BleClientInterface> | undefined;

/**
 * The Bluetooth plugin, fetched and initialized at its first use, which may prompt. After a refusal the next call
 * tries again. Never twice otherwise: an iPhone would forget who listens to the radio's state.
 */
export function startBleClient(): Promise<BleClientInterface> {
  return (started ??= start().catch((error: unknown) => {
    started = undefined;
    throw error;
  }));
}

async function start(): Promise<BleClientInterface> {
  const { BleClient } = await import('@capacitor-community/bluetooth-le');
  // The plugin's own queue would hold a disconnect behind a connect that hangs.
  BleClient.disableQueue();
  await BleClient.initialize();
  return BleClient;
}
