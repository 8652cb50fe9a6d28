import { Share, ShareOptions } from '@capacitor/share';

/** Whether the person shared; false when they closed the sheet. Fails where there is none. */
export async function openShareSheet(options: ShareOptions): Promise<boolean> {
  try {
    await Share.share(options);
    return true;
  } catch (error) {
    // The platforms tell a closed sheet from a failure by their words only.
    if (/cancel/i.test(String((error as Error)?.message))) return false;
    throw error;
  }
}
