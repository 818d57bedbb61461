import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { createInterface } from 'node:readline';
import { showProgress } from './setup/showProgress.mjs';

const isDebian = () =>
  existsSync('/etc/os-release') && /^ID="?debian"?$/m.test(readFileSync('/etc/os-release', 'utf8'));

const isRoot = () => process.getuid?.() === 0;

/** Whether packages can be installed without a question to the user. */
export const canInstallDebianPackages = () =>
  isDebian() && (isRoot() || spawnSync('sudo', ['-n', 'true']).status === 0);

const INSTALL = ['install', '-y', '--no-install-recommends'];
const OPTIONS = ['-qq', '-o', 'DPkg::Lock::Timeout=120'];

const toCommand = (args: string[]): string[] => [
  ...(isRoot() ? [] : ['sudo', '-n']),
  ...['env', 'DEBIAN_FRONTEND=noninteractive', 'apt-get', ...OPTIONS, ...args],
];

/** Installs packages while the console runs, and says nothing. An end of the console does not break it off. */
export function installBesideConsole(packages: string[]): void {
  const steps = [['update'], [...INSTALL, ...packages]].map((args) => toCommand(args).join(' '));
  const child = spawn('sh', ['-c', steps.join('; ')], { detached: true, stdio: 'ignore' });
  child.on('error', () => {}).unref();
}

/** Installs packages and shows how far that is. The caller must look whether it has worked. */
export async function installDebianPackages(title: string, packages: string[]): Promise<void> {
  let news = 'looking for the packages';
  const endProgress = showProgress(`Installing ${title}`, () => news);

  async function aptGet(...args: string[]): Promise<void> {
    const [program = '', ...rest] = toCommand(args);
    const child = spawn(program, rest, { stdio: ['ignore', 'pipe', 'inherit'] });
    // The lines look like "dlstatus:3:42.1:Retrieving file 3 of 7" during the download, and then like
    // "pmstatus:chromium:60:Unpacking chromium".
    createInterface({ input: child.stdout }).on('line', (line) => {
      const [, kind, percent] = /^(dl|pm)status:[^:]*:([\d.]+):/.exec(line) ?? [];
      if (kind) news = `${Math.round(Number(percent))} % ${kind === 'dl' ? 'downloaded' : 'unpacked'}`;
    });
    await once(child, 'close').catch(() => {});
  }

  await aptGet('update');
  await aptGet(...INSTALL, '-o', 'APT::Status-Fd=1', ...packages);
  endProgress();
}
