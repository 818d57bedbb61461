import { once } from 'node:events';
import { accessSync, constants, existsSync, mkdirSync, readFileSync, renameSync, rmSync } from 'node:fs';
import { homedir } from 'node:os';
import { text } from 'node:stream/consumers';
import { requireFittingNode } from './nodeVersion.mjs';
import { digest, giveUp, hasStamp, inProject, writeStamp } from './project.mjs';
import { NotRenewed, renew } from './renew.mjs';
import { showProgress } from './showProgress.mjs';
import { startStep } from './startStep.mjs';

// The build tools are needed under any NODE_ENV. No package here needs an install script.
// By itself npm waits more than a minute before it believes that there is no network.
const INSTALL =
  'npm ci --include=dev --ignore-scripts --no-audit --no-fund --no-progress --no-update-notifier --fetch-retry-mintimeout=1000 --fetch-retry-maxtimeout=5000';

const NETWORK_FAULT = /^npm \S+ code (ECONN|ENOTFOUND|ETIMEDOUT|EAI_|ENET|EHOST|ERR_SOCKET)/im;

/** The packages of the last build wait here while npm fetches new ones, since it first deletes what is there. */
const OLD_PACKAGES = inProject('dist/node_modules');
const PACKAGES = inProject('node_modules');
const OWN_CACHE = inProject('dist/npm-cache');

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
      putOldAside();
      const installation = startStep(INSTALL, [], {
        shell: true,
        env: withCache(),
        stdio: ['ignore', 'ignore', 'pipe'],
      });
      const [errors, [status]] = await Promise.all([text(installation.stderr), once(installation, 'close')]);
      endProgress();
      // npm calls it a success when it could not fetch an optional package.
      const missing = findMissing().map((folder) => folder.split('node_modules/').at(-1));
      if (status !== 0 || missing.length > 0) {
        bringOldBack();
        throw status === 0 ? describeFailure(missing.join(', ')) : describeFailure('The packages', errors);
      }
      for (const folder of [OLD_PACKAGES, OWN_CACHE]) rmSync(folder, { recursive: true, force: true });
      writeStamp(stampFile, stamp);
    },
  );
}

/** Gives npm another place for what it fetches where its own cannot be written, as for a service that has no home folder. */
function withCache() {
  const usual = process.env.npm_config_cache ?? homedir();
  try {
    mkdirSync(usual, { recursive: true });
    accessSync(usual, constants.W_OK);
    return process.env;
  } catch {
    return { ...process.env, npm_config_cache: OWN_CACHE };
  }
}

function putOldAside() {
  // A start that was interrupted has left them there.
  if (existsSync(OLD_PACKAGES)) return;
  try {
    renameSync(PACKAGES, OLD_PACKAGES);
  } catch {
    // There are none, or no build that needs them, or they lie on a disk of their own.
  }
}

function bringOldBack() {
  if (!existsSync(OLD_PACKAGES)) return;
  rmSync(PACKAGES, { recursive: true, force: true });
  renameSync(OLD_PACKAGES, PACKAGES);
}

/** One sentence says what is lacking. What npm says follows only where the network is not to blame. */
function describeFailure(what, errors) {
  const details = !errors || NETWORK_FAULT.test(errors) ? '' : `\n${errors.trim()}`;
  return new NotRenewed(
    `${what} could not be fetched. ${details ? `npm says:${details}` : 'Check the network and try again.'}`,
    `The console starts in its old version, since the packages of the new one could not be fetched.${details}`,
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
