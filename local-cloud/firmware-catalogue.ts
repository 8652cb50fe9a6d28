import { Semver } from '../src/app/core/util/semver.ts';
import { Row, Store } from './store.ts';

/** The newest firmware of each model. The REST interface does not serve these records. */
const releases = [{ model: 'QHB', version: '1.9.2.44' }];

export function stockFirmware(store: Store): void {
  for (const release of releases) store.add('FirmwareRelease', release);
}

/** What the catalogue has for a model, if it is newer than the installed version. */
export function newerFirmware(store: Store, model: string, installed: string): Row | undefined {
  return store.where('FirmwareRelease', { model }).find(({ version }) => Semver.lt(installed, version));
}
