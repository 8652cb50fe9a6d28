import { ByteArray, Bytes } from '../../core/util/bytes';
import { optNiceTry } from '../../core/util/errors';
import { AdvertisementDictionary, PeripheralRecord } from './peripheral-record';

/** Types of advertising data, from the Bluetooth assigned numbers. */
export enum GapAttributeCode {
  flags = 0x01,
  incompleteServiceUuids16 = 0x02,
  completeServiceUuids16 = 0x03,
  incompleteServiceUuids128 = 0x06,
  completeServiceUuids128 = 0x07,
  shortenedLocalName = 0x08,
  completeLocalName = 0x09,
  txPowerLevel = 0x0a,
  serviceData16 = 0x16,
  appearance = 0x19,
  serviceData128 = 0x21,
  meshMessage = 0x2a,
  meshBeacon = 0x2b,
  manufacturerSpecificData = 0xff,
}

export { GapAttributeCode as AdvertisingDataType };

export enum AdvertisementGapFlagType {
  LE_LIMITED_DISCOVERABLE = 0x01,
  LE_GENERAL_DISCOVERABLE = 0x02,
  BR_EDR_NOT_SUPPORTED = 0x04,
  SIMULTANEOUS_LE_BR_EDR_CONTROLLER = 0x08,
  SIMULTANEOUS_LE_BR_EDR_HOST = 0x10,
}

export function isAdvertisementGapFlagRaised(flags: number, flag: AdvertisementGapFlagType): boolean {
  return (flags & flag) !== 0;
}

export type GapAttributes = Partial<Record<keyof typeof GapAttributeCode, number[]>>;

export interface AdvertisementMetadata {
  id: string;
  name?: string;
  rssi?: number;
  localName?: string;
  isConnectable: boolean;
  source: PeripheralRecord;
  gap: GapAttributes;
}

const utf8 = new TextDecoder('utf-8', { fatal: true });
const nameCodes: number[] = [GapAttributeCode.shortenedLocalName, GapAttributeCode.completeLocalName];

const decodeName = (bytes: number[]) => optNiceTry(() => utf8.decode(Uint8Array.from(bytes)));
const bytesOf = (view: ArrayBufferView) => [...new Uint8Array(view.buffer, view.byteOffset, view.byteLength)];

/** Reads records of length, type and data, by type code. They come from strangers: the first broken one is the end. */
export function parseGapAttributesDictionary(payload: Bytes): Map<number, number[]> {
  const bytes = Array.from(payload);
  const attributes = new Map<number, number[]>();
  for (let start = 0; bytes[start] > 0; start += bytes[start] + 1) {
    const end = start + 1 + bytes[start];
    const [code, ...content] = bytes.slice(start + 1, end);
    if (end > bytes.length || (nameCodes.includes(code) && decodeName(content) === undefined)) break;
    attributes.set(code, content);
  }
  return attributes;
}

/** The structures of an Android payload by name. */
export function parseGapAttributesMetadata(payload: Bytes): GapAttributes {
  const known = [...parseGapAttributesDictionary(payload)].filter(([code]) => code in GapAttributeCode);
  return Object.fromEntries(known.map(([code, content]) => [GapAttributeCode[code], content]));
}

/** The structures that can be rebuilt from what an iPhone tells. */
export function parseGapAttributesMetadataFromDictionary(dictionary: AdvertisementDictionary): GapAttributes {
  const gap: GapAttributes = {};
  const addService = (uuid: string, kind: 'serviceData' | 'completeServiceUuids', content: number[] = []) => {
    const short = /^0000([\da-f]{4})-0000-1000-8000-00805f9b34fb$/i.exec(uuid)?.[1];
    const lowestFirst = ((short ?? uuid).match(/[\da-f]{2}/gi) ?? []).map((pair) => parseInt(pair, 16)).reverse();
    (gap[`${kind}${lowestFirst.length === 2 ? 16 : 128}`] ??= []).push(...lowestFirst, ...content);
  };
  const [manufacturer] = Object.entries(dictionary.manufacturerData ?? {});
  const [service] = Object.entries(dictionary.serviceData ?? {});
  if (dictionary.localName) gap.completeLocalName = ByteArray.fromUTF8(dictionary.localName);
  if (manufacturer) {
    const [company, content] = manufacturer;
    gap.manufacturerSpecificData = [...ByteArray.fromValue(Number(company), 2, true), ...bytesOf(content)];
  }
  if (service) addService(service[0], 'serviceData', bytesOf(service[1]));
  dictionary.uuids?.forEach((uuid) => addService(uuid, 'completeServiceUuids'));
  return gap;
}

function parseGap(advertising: PeripheralRecord['advertising']): GapAttributes {
  if (!advertising) return {};
  if (ArrayBuffer.isView(advertising)) return parseGapAttributesMetadata(bytesOf(advertising));
  if ('byteLength' in advertising) return parseGapAttributesMetadata(new Uint8Array(advertising));
  return 'length' in advertising
    ? parseGapAttributesMetadata(advertising)
    : parseGapAttributesMetadataFromDictionary(advertising);
}

export function parseAdvertisementMetadata(source: PeripheralRecord): AdvertisementMetadata {
  const { id, name, rssi, isConnectable = false } = source;
  const gap = optNiceTry(() => parseGap(source.advertising), {} as GapAttributes);
  const localName = gap.completeLocalName ?? gap.shortenedLocalName;
  return { id, name, rssi, localName: localName && decodeName(localName), isConnectable, source, gap };
}

/** The previous record itself, with the new strength, when nothing else has changed. */
export function lazyParseAdvertisementMetadata(
  source: PeripheralRecord,
  previous?: Partial<AdvertisementMetadata>,
): AdvertisementMetadata {
  const contentOf = ({ id, name, isConnectable, gap }: Partial<AdvertisementMetadata>) =>
    JSON.stringify([id, name, isConnectable, gap]);
  const parsed = parseAdvertisementMetadata(source);
  return previous && contentOf(previous) === contentOf(parsed) ? Object.assign(previous, parsed) : parsed;
}

export function parseAdvertisementManufacturerMetadata(
  source: PeripheralRecord,
): { companyId: number; content: number[] } | undefined {
  const bytes = parseAdvertisementMetadata(source).gap.manufacturerSpecificData ?? [];
  if (bytes.length < 2) return undefined;
  return { companyId: ByteArray.toValue(bytes.slice(0, 2), true), content: bytes.slice(2) };
}
