import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { findBrowser, NO_BROWSER } from '../platform/chromium/findBrowser';

/** Makes sure that there is a browser to host the windows. On Debian it installs one when it has the rights. */
export function ensureBrowser(): void {
  if (findBrowser()) return;
  if (isDebian() && !process.env.VESKO_BROWSER) installChromium();
  if (!findBrowser()) throw new Error(NO_BROWSER);
}

const isDebian = () =>
  existsSync('/etc/os-release') && /^ID="?debian"?$/m.test(readFileSync('/etc/os-release', 'utf8'));

function installChromium(): void {
  const isRoot = process.getuid?.() === 0;
  if (!isRoot && spawnSync('sudo', ['-n', 'true']).status !== 0) return;

  console.log('Installing Chromium...');
  const aptGet = (...args: string[]) => {
    const command = ['DEBIAN_FRONTEND=noninteractive', 'apt-get', '-qq', '-o', 'DPkg::Lock::Timeout=120', ...args];
    spawnSync(isRoot ? 'env' : 'sudo', isRoot ? command : ['-n', 'env', ...command], {
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  };
  aptGet('update');
  // A bare Debian has no font for the Chinese texts.
  aptGet(
    'install',
    '-y',
    '--no-install-recommends',
    'chromium',
    'chromium-sandbox',
    'fonts-liberation',
    'fonts-wqy-microhei',
  );
}
