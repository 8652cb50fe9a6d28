import { Semver } from '../src/app/core/util/semver.ts';
import { hashOf, makeImage, signatureOf } from './hardware/firmware.ts';
import { firstGenerationVersion } from './hardware/homekit-seeds.ts';
import { Reply } from './http.ts';
import { notFound } from './refusal.ts';
import { Fields, Row, Store } from './store.ts';

/**
 * The newest firmware by channel and model. The REST interface does not serve these records. A test may give one
 * another `size`, or `missingBytes` for a download that ends too early.
 */
const releases = [
  { model: 'QHB', version: '1.9.2.44' },
  { model: 'QBR01', version: '1.2.7' },
  { appId: 'VANTRA_SMART', model: 'QSW01', version: '1.6.2' },
  ...['QDM01', 'QDM05', 'QFN01', 'QPS01'].map((model) => ({ appId: 'VANTRA_SMART', model, version: '1.5.46' })),
  { appId: 'VANTRA_SMART_2', model: 'QDM02', version: '2.1.40' },
  { appId: 'VANTRA_SMART_2', model: 'QFN02', version: '2.1.40' },
  { appId: 'VANTRA_SMART_2', model: 'QVD01', version: '2.0.9', size: 100_100 },
  { appId: 'HOMEKIT', version: firstGenerationVersion },
];

/** Below "/api". */
export const firmwareFilesPath = 'HcsApps/files';

const imageOf = ({ version, size = 40_100 }: Row) => makeImage(version, size);

export function stockFirmware(store: Store): void {
  for (const release of releases) store.add('FirmwareRelease', release);
}

/** What the catalogue has for a model, if it is newer than the installed version. */
export function newerFirmware(store: Store, model: string, installed: string): Row | undefined {
  return store.where('FirmwareRelease', { model }).find(({ version }) => Semver.lt(installed, version));
}

export function metadataOf(release: Row, origin: string): Fields {
  const image = imageOf(release);
  const files = `${origin}/api/${firmwareFilesPath}/${release.id}`;
  return {
    version: release.version,
    fileUrl: `${files}/image`,
    size: image.length,
    signature: `${files}/signature`,
    hash: hashOf(image),
  };
}

export function firmwareFile(store: Store, [id, name]: string[]): Reply {
  const release = store.get('FirmwareRelease', Number(id));
  if (!release || (name !== 'image' && name !== 'signature')) throw notFound('firmware file', `${id}/${name}`);
  const image = imageOf(release);
  const bytes = name === 'image' ? image.subarray(0, image.length - (release.missingBytes ?? 0)) : signatureOf(image);
  return new Reply(200, { 'content-type': 'application/octet-stream', 'cache-control': 'no-store' }, bytes);
}
