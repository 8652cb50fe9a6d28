import { Share, ShareOptions } from '@capacitor/share';
import { AppPlatform } from '../app-platform';

export async function hasShareSheet(): Promise<boolean> {
  return (await Share.canShare()).value;
}

/** Whether the person shared; false when they closed the sheet. Fails where there is none. */
export async function openShareSheet(options: ShareOptions): Promise<boolean> {
  // A browser's own sheet would send the words and drop the files.
  if (!AppPlatform.isNativeShell) throw new Error('Only the phone app can share files.');
  try {
    await Share.share(options);
    return true;
  } catch (error) {
    // The platforms tell a closed sheet from a failure by their words only.
    if (/cancel/i.test(String((error as Error)?.message))) return false;
    throw error;
  }
}
