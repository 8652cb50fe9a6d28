import { DeviceSkuUpc, getModelCodeForBarcode } from './device-sku-upc';
import { getEnrollmentApiType } from './enrollment-types';

it('every box has a valid code of its own that leads to a wizard', () => {
  const codes = Object.values(DeviceSkuUpc);
  const checksum = (code: string) => [...code].reduce((sum, digit, i) => sum + Number(digit) * (i % 2 ? 1 : 3), 0);
  expect(codes.filter((code) => !/^\d{12}$/.test(code) || checksum(code) % 10)).toEqual([]);
  expect(new Set(codes).size).toBe(codes.length);
  expect(codes.filter((text) => !getEnrollmentApiType(getModelCodeForBarcode({ text, format: 'UPC_A' })))).toEqual([]);
});

it.each([
  ['a box', DeviceSkuUpc.SKU_QDM02_B, 'UPC_A', 'QDM02'],
  ['the same digits in a QR code', DeviceSkuUpc.SKU_QDM02_B, 'QR_CODE', ''],
  ["another maker's box", '036000291452', 'UPC_A', ''],
  ['a short code', DeviceSkuUpc.SKU_QDM02_B.slice(0, 8), 'UPC_E', ''],
])('%s', (_, text, format, model) => expect(getModelCodeForBarcode({ text, format })).toBe(model));
