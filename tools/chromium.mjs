import { execFileSync, execSync } from 'node:child_process';
import { existsSync } from 'node:fs';

const names = ['chromium-headless-shell', 'chromium', 'google-chrome'];

export function onPath(name) {
  try {
    return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return '';
  }
}

/** The browser that the journeys run in. Debian's package is installed when it is missing and we may do so. */
export function findChromium() {
  const found = process.env.CHROMIUM_PATH || names.map(onPath).find(Boolean);
  if (found) return found;
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    execSync('apt-get update -qq && apt-get install -y -qq chromium-headless-shell', { stdio: 'inherit' });
    return findChromium();
  }
  throw new Error('The browser journeys need Chromium: install it or set CHROMIUM_PATH to its program.');
}

/** The browser's flag for runs of the published builds, which know the addresses of real services. */
export const withoutInternet = '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost';
