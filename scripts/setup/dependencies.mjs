import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { digest, giveUp, hasStamp, inProject, writeStamp } from './project.mjs';
import { renew } from './renew.mjs';
import { showProgress } from './showProgress.mjs';

// The build tools are needed under any NODE_ENV. No package here needs an install script.
const INSTALL = 'npm ci --include=dev --ignore-scripts --no-audit --no-fund --no-progress';

/** Installs the packages unless they are there, or ends this process with the reason. */
export const ensureDependencies = () => installDependencies().catch((error) => giveUp(error.message));

export async function installDependencies() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) giveUp('Please install Node.js 20.19 or later.');

  const lockText = readFileSync(inProject('package-lock.json'), 'utf8');
  const stampFile = inProject('node_modules/.installed');
  const stamp = digest(lockText, process.platform, process.arch, major);
  // Optional packages may be missing: they are those of other systems.
  const folders = Object.entries(JSON.parse(lockText).packages).flatMap(([folder, { optional }]) =>
    folder && !optional ? [folder] : [],
  );
  const countInstalled = () => folders.filter((folder) => existsSync(inProject(folder, 'package.json'))).length;
  await renew(
    () => hasStamp(stampFile, stamp) && countInstalled() === folders.length,
    async () => {
      const endProgress = showProgress('Installing packages', () => `${countInstalled()} of ${folders.length}`);
      const installation = spawn(INSTALL, { cwd: inProject(), shell: true, stdio: ['ignore', 'ignore', 'inherit'] });
      const [status] = await once(installation, 'close');
      endProgress();
      if (status !== 0) throw new Error('The packages could not be installed. Check the network and try again.');
      writeStamp(stampFile, stamp);
    },
  );
}
