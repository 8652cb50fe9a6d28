export function toHex4(value: number, width = 4): string {
  return Math.trunc(value).toString(16).toUpperCase().padStart(width, '0');
}

/** Has the form of a real serial, from a range that no device has. */
export function createFakeDeviceSerial(value: number): string {
  return `9999_0000_${toHex4(value)}`;
}
