import { expect, it } from 'vitest';
import {
  annotatePeripheralScanResult,
  BridgePeripheral,
  filterPeripheralScanResultsById,
  mergePeripheralScanResultsById,
  mergePeripheralScanResultsBySerial,
} from './peripheral-scan';

const heard = (id: string, rssi: number, bridgeId: number): BridgePeripheral => ({ id, serial: id, rssi, bridgeId });

it('lists a device once, from the bridge that hears it best, the earlier one on a tie', () => {
  const [a1, b1, a2, b2] = [heard('a', 40, 1), heard('b', 50, 1), heard('a', 60, 2), heard('b', 50, 2)];
  const merged = mergePeripheralScanResultsById([
    [a1, b1],
    [a2, b2],
  ]);
  expect(merged).toEqual([a2, b1]);
  expect([a2.conflicts, b1.conflicts]).toEqual([[a1], [b2]]);
  expect(mergePeripheralScanResultsBySerial([[heard('a', 40, 1)], [heard('a', 60, 2)]])[0].bridgeId).toBe(1);
});

it('passes over gaps in a list, and keeps the earlier entry when it tells no strength', () => {
  const [silent, loud, other] = [{ id: 'a', bridgeId: 1 }, heard('a', 90, 2), heard('b', 10, 2)];
  const lists = [
    [null, silent],
    [loud, undefined, other],
  ];
  expect(mergePeripheralScanResultsById<BridgePeripheral>(lists)).toEqual([silent, other]);
  expect(filterPeripheralScanResultsById<BridgePeripheral>(lists, 'a')).toEqual([silent, loud]);
});

it('turns dBm into a strength from 0 to 100', () => {
  const [near, unknown] = [heard('a', -35, 0), { id: 'b', rssi: undefined }];
  annotatePeripheralScanResult(near, 7);
  annotatePeripheralScanResult(unknown, 7);
  expect(near).toMatchObject({ bridgeId: 7, rssi: 100, rssiRaw: -35 });
  expect(unknown).toEqual({ id: 'b', rssi: undefined, bridgeId: 7 });
});
