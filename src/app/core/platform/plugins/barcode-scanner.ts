import { InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export interface ScannedBarcode {
  text: string;
  /** The symbology: "UPC_A", "EAN_13", "QR_CODE" and so on. */
  format: string;
  /** The person closed the scanner. */
  cancelled: boolean;
}

/** Shows the phone's scanner for one code. Rejects when the scanner fails. */
export type BarcodeScan = () => Promise<ScannedBarcode>;

const closed: ScannedBarcode = { text: '', format: '', cancelled: true };

export const scanWithCamera: BarcodeScan = async () => {
  const { BarcodeScanner } = await import('@capacitor-mlkit/barcode-scanning');
  if (Capacitor.getPlatform() === 'android') {
    const { available } = await BarcodeScanner.isGoogleBarcodeScannerModuleAvailable();
    if (!available) {
      // Android fetches its scanner in the background; a later try finds it.
      await BarcodeScanner.installGoogleBarcodeScannerModule();
      throw new Error('scanner_not_installed');
    }
  }
  try {
    const [barcode] = (await BarcodeScanner.scan()).barcodes;
    return { text: barcode?.rawValue ?? '', format: barcode?.format ?? '', cancelled: false };
  } catch (error) {
    // The plugin tells a closed scanner from a failure by its words only.
    if (/cancel/i.test(String((error as Error)?.message))) return closed;
    throw error;
  }
};

export const BARCODE_SCAN = new InjectionToken<BarcodeScan>('BarcodeScan', {
  providedIn: 'root',
  factory: () => scanWithCamera,
});
