import { ByteArray } from '../../core/util/bytes';
import {
  lazyParseAdvertisementMetadata,
  parseAdvertisementManufacturerMetadata,
  parseAdvertisementMetadata,
} from './advertisement';
import { getAdvertisedDisplayName, matchHarlundAdvertisingType } from './harlund-advertising-type';

const flags = [2, 0x01, 6];
const beacon = [2, 0x2b, 0];

it.each([
  ['whole', [...flags, 3, 0x09, 0x48, 0x69, 2, 0x77, 0, ...beacon], ['flags', 'completeLocalName', 'meshBeacon']],
  ['with a length of zero', [...flags, 0, ...beacon], ['flags']],
  ['cut short', [...flags, 9, 0x09, 0x48], ['flags']],
  ['with broken UTF-8', [...flags, 2, 0x09, 0xff, ...beacon], ['flags']],
])('reads a payload that is %s as far as it is sound', (_, bytes, names) => {
  const advertising = new DataView(Uint8Array.from([9, ...bytes]).buffer, 1);
  expect(Object.keys(parseAdvertisementMetadata({ id: 'a', advertising }).gap)).toEqual(names);
});

it('reads the same from an iPhone as from Android', () => {
  const android = [3, 0x09, 0x48, 0x69, 4, 0xff, 0x4c, 0x01, 7, 3, 0x03, 0x00, 0xbc];
  const iPhone = {
    localName: 'Hi',
    manufacturerData: { 332: new DataView(ByteArray.toArrayBuffer([7])) },
    uuids: ['0000bc00-0000-1000-8000-00805f9b34fb'],
  };
  const { gap, localName } = parseAdvertisementMetadata({ id: 'a', advertising: android });
  expect(parseAdvertisementMetadata({ id: 'a', advertising: iPhone })).toMatchObject({ gap, localName: 'Hi' });
  expect(localName).toBe('Hi');
  expect(parseAdvertisementManufacturerMetadata({ id: 'a', advertising: iPhone })).toEqual({
    companyId: 332,
    content: [7],
  });
});

it('keeps its record while only the strength changes', () => {
  const first = lazyParseAdvertisementMetadata({ id: 'a', rssi: -50, advertising: flags }, {});
  expect(lazyParseAdvertisementMetadata({ id: 'a', rssi: -60, advertising: flags }, first)).toBe(first);
  expect(first.rssi).toBe(-60);
  expect(lazyParseAdvertisementMetadata({ id: 'a', advertising: beacon }, first)).not.toBe(first);
  expect(lazyParseAdvertisementMetadata({ id: 'a', name: 'b', advertising: flags }, first)).not.toBe(first);
});

it.each([
  [['HARDS-Bridge 0A1B'], 'BRIDGE: HARDS-Bridge 0A1B'],
  [['HARDS-Dimmer-Pro-0A1B'], 'GEN_2: HARDS-Dimmer-Pro-0A1B'],
  [['HARDS-Plug 0a1b'], 'GEN_2: HARDS-Plug 0a1b'],
  [['HARDS-Plug a1b2'], 'UNKNOWN: HARDS-Plug a1b2'],
  [['cached name', 'HDV_3F'], 'VOICE_DIMMER: Voice Dimmer 003F'],
  [['HDATA_1F042_1.0.3'], 'LOAD_CENTER: Load Center 1F042'],
  [['My HARLC-Meter-00AF'], 'LOAD_CENTER_MMA: My HARLC-Meter-00AF'],
  [[undefined, 'Speaker'], undefined],
])('the names %j give %s', (names, expected) => {
  const match = matchHarlundAdvertisingType(...names);
  expect(match && `${match.type}: ${getAdvertisedDisplayName(match.type, match.matchingName)}`).toBe(expected);
});
