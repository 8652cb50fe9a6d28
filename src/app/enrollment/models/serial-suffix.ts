/** What a serial, a node id and the label on a device have in common: the last four characters, in upper case. */
export function getSerialSuffix(text: string | null | undefined): string {
  return (text ?? '').slice(-4).toUpperCase();
}

/** An empty suffix matches no serial. */
export function hasSerialSuffix(serial: string | null | undefined, suffix: string): boolean {
  return !!suffix && (serial ?? '').toUpperCase().endsWith(suffix.toUpperCase());
}
