import { FileOpener } from '@capacitor-community/file-opener';

/** Shows a file of the phone in an app that can read it. Fails where there is none. */
export function openFile(filePath: string, contentType: string): Promise<void> {
  return FileOpener.open({ filePath, contentType });
}
