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

declare global {
  interface Window {
    /** What the camera of a phone that a browser plays sees, one entry a scan. Without one the scanner is closed. */
    simulatedBarcodes?: ({ text: string; format: string } | 'failure')[];
  }
}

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

const scanSimulated: BarcodeScan = async () => {
  const seen = window.simulatedBarcodes?.shift();
  if (seen === 'failure') throw new Error('simulated scanner failure');
  return seen ? { ...seen, cancelled: false } : closed;
};

export const BARCODE_SCAN = new InjectionToken<BarcodeScan>('BarcodeScan', {
  providedIn: 'root',
  factory: () => ('CapacitorCustomPlatform' in globalThis ? scanSimulated : scanWithCamera),
});
