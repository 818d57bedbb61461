import { existsSync, readFileSync } from 'node:fs';
import { digest, giveUp, hasStamp, inProject, succeeds, writeStamp } from './project.mjs';

export function ensureDependencies() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) giveUp('Please install Node.js 20.19 or later.');

  const lockText = readFileSync(inProject('package-lock.json'), 'utf8');
  const stampFile = inProject('node_modules/.installed');
  const stamp = digest(lockText, process.platform, process.arch, major);
  if (hasStamp(stampFile, stamp) && isComplete(JSON.parse(lockText))) return;

  console.log('Installing packages...');
  // The build tools are needed under any NODE_ENV, and no package here needs an install script.
  const installed = succeeds('npm ci --include=dev --ignore-scripts --no-audit --no-fund', [], { shell: true });
  if (!installed) giveUp('The packages could not be installed; check the network and try again.');
  writeStamp(stampFile, stamp);
}

const isComplete = (lock) =>
  Object.entries(lock.packages).every(
    ([folder, entry]) => entry.optional || existsSync(inProject(folder, 'package.json')),
  );
