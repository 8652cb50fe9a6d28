playPhone((bridge) => {
  /** `barcodes` is what the camera sees, one `{text, format}` or "failure" a scan. Without one the scanner is closed. */
  bridge.defaults({ camera: 'granted', hasCamera: true, barcodes: [] });

  bridge.play('BarcodeScanner', {
    isSupported: () => ({ supported: bridge.phone.hasCamera }),
    checkPermissions: () => ({ camera: bridge.phone.camera }),
    requestPermissions: () => ({ camera: bridge.ask('camera') }),
    isGoogleBarcodeScannerModuleAvailable: () => ({ available: true }),
    scan() {
      const seen = bridge.phone.barcodes.shift();
      if (!seen) bridge.fail('scan canceled.');
      if (seen === 'failure') bridge.fail('Failed to scan code.');
      return { barcodes: [{ rawValue: seen.text, displayValue: seen.text, format: seen.format }] };
    },
  });
});
