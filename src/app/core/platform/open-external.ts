import { Browser } from '@capacitor/browser';
import { getLoggerForName } from '../util/logging';
import { AppPlatform } from './app-platform';
import { launchApp } from './plugins/app-launcher';

const logger = getLoggerForName('openExternal');

/**
 * Shows an address outside the app: in a new tab, or on a phone in the system's browser. Any other target opens it in
 * the browser inside the phone app. Addresses can come from the cloud, so only those that can't run script are opened.
 */
export async function openExternal(address: string, target = '_system'): Promise<void> {
  if (!/^(https?|mailto|tel|sms):/i.test(address)) logger.warn('not opened: ', address.split(/[?#]/)[0]);
  else if (!AppPlatform.isNativeShell) window.open(address, '_blank', 'noopener');
  else if (target === '_system') await launchApp(address);
  else await Browser.open({ url: address });
}
