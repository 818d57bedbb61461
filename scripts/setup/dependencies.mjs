import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { requireFittingNode } from './nodeVersion.mjs';
import { digest, giveUp, hasStamp, inProject, writeStamp } from './project.mjs';
import { renew } from './renew.mjs';
import { showProgress } from './showProgress.mjs';

// The build tools are needed under any NODE_ENV. No package here needs an install script.
const INSTALL = 'npm ci --include=dev --ignore-scripts --no-audit --no-fund --no-progress';

/** Installs the packages unless they are there, or ends this process with the reason. */
export const ensureDependencies = () => installDependencies().catch((error) => giveUp(error.message));

export async function installDependencies() {
  requireFittingNode();
  const lockText = readFileSync(inProject('package-lock.json'), 'utf8');
  const stampFile = inProject('node_modules/.installed');
  const stamp = digest(lockText, process.platform, process.arch);
  const folders = listNeeded(JSON.parse(lockText));
  const findMissing = () => folders.filter((folder) => !existsSync(inProject(folder, 'package.json')));
  await renew(
    'node_modules',
    () => hasStamp(stampFile, stamp) && findMissing().length === 0,
    async () => {
      const countInstalled = () => folders.length - findMissing().length;
      const endProgress = showProgress('Installing packages', () => `${countInstalled()} of ${folders.length}`);
      const installation = spawn(INSTALL, { cwd: inProject(), shell: true, stdio: ['ignore', 'ignore', 'inherit'] });
      const [status] = await once(installation, 'close');
      endProgress();
      if (status !== 0) throw new Error('The packages could not be installed. Check the network and try again.');
      // npm calls it a success when it could not fetch an optional package.
      const missing = findMissing().map((folder) => folder.split('node_modules/').at(-1));
      if (missing.length > 0)
        throw new Error(`${missing.join(', ')} could not be fetched. Check the network and try again.`);
      writeStamp(stampFile, stamp);
    },
  );
}

/**
 * Lists the folders of the packages that this computer needs. Of the optional ones that are those made for its system,
 * with parts that the build runs.
 */
function listNeeded({ packages }) {
  const { glibcVersionRuntime } = process.report.getReport().header;
  const system = { os: process.platform, cpu: process.arch, libc: glibcVersionRuntime ? 'glibc' : 'musl' };
  const isMadeFor = ({ os = [], cpu = [], libc = [system.libc] }) =>
    os.includes(system.os) && cpu.includes(system.cpu) && libc.includes(system.libc);
  return Object.keys(packages).filter((folder) => {
    const entry = packages[folder];
    return folder && (!entry.optional || isMadeFor(entry));
  });
}
