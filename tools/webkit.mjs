import { execSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { onPath } from './chromium.mjs';

const isThere = () => onPath('WebKitWebDriver') && onPath('xvfb-run');

/** Whether a WebKit, the engine of every iPhone, can be driven here. Debian's package is installed as Chromium's is. */
export function hasWebKit() {
  if (!isThere() && process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    try {
      execSync('apt-get update -qq && apt-get install -y -qq webkit2gtk-driver xvfb', { stdio: 'inherit' });
    } catch {
      // The run says what it left out.
    }
  }
  return Boolean(isThere());
}
