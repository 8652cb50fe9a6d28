/**
 * The UPC-A code on the box of each retail product, named "SKU_<model code>_<packaging>".
 * Packagings and codes are placeholders until the maker fills them in. They begin with 4, the number system that shops
 * keep for their own labels, so no maker's box carries one.
 */
export const DeviceSkuUpc = {
  SKU_QDM01_A: '400000001012',
  SKU_QDM01_B: '400000001029',
  SKU_QDM01_C: '400000001036',
  SKU_QDM02_A: '400000002019',
  SKU_QDM02_B: '400000002026',
  SKU_QDM02_C: '400000002033',
  SKU_QDM05_A: '400000003016',
  SKU_QSW01_A: '400000004013',
  SKU_QSW01_B: '400000004020',
  SKU_QSW01_C: '400000004037',
  SKU_QSW02_A: '400000005010',
  SKU_QSW02_B: '400000005027',
  SKU_QSW02_C: '400000005034',
  SKU_QPM01_A: '400000006017',
  SKU_QPM01_B: '400000006024',
  SKU_QPM02_A: '400000007014',
  SKU_QPM02_B: '400000007021',
  SKU_QPM02_C: '400000007038',
  SKU_QPD01_A: '400000008011',
  SKU_QPD02_A: '400000009018',
  SKU_QPD02_B: '400000009025',
  SKU_QPD02_C: '400000009032',
  SKU_QPS01_A: '400000010014',
  SKU_QRC01_A: '400000011011',
  SKU_QRC01_B: '400000011028',
  SKU_QFN01_A: '400000012018',
  SKU_QFN01_B: '400000012025',
  SKU_QBC01_A: '400000013015',
  SKU_QVD01_A: '400000014012',
  SKU_QVD01_B: '400000014029',
} as const;

/** Empty for any other code. The text must be the code exactly; the short UPC-E form is not expanded. */
export function getModelCodeForBarcode({ text, format }: { text: string; format: string }): string {
  if (format !== 'UPC_A' && format !== 'UPC_E') return '';
  const sku = Object.entries(DeviceSkuUpc).find(([, code]) => code === text)?.[0];
  return sku?.split('_')[1] ?? '';
}
