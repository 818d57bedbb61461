// This is written so that also a very old Node.js can read it, and say what is wrong.
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const manifest = join(dirname(fileURLToPath(import.meta.url)), '../../package.json');

/** The versions that fit, as package.json has them: "^20.19 || >=24" is 20 from 20.19 on, and all from 24 on. */
const readRanges = () => {
  const { engines } = JSON.parse(readFileSync(manifest, 'utf8'));
  return engines.node.split(' || ').map((range) => {
    const [major, minor = 0] = range.replace(/^\D+/, '').split('.').map(Number);
    return { major, minor, isOpen: range.startsWith('>=') };
  });
};

/** Says what to install in place of a version of Node.js that does not fit, or gives nothing. */
export function findVersionFlaw(version) {
  const ranges = readRanges();
  const [major, minor] = version.split('.').map(Number);
  const fits = (range) => (major === range.major && minor >= range.minor) || (range.isOpen && major > range.major);
  if (ranges.some(fits)) return undefined;
  const names = ranges.map((range) =>
    range.isOpen ? `${range.major} or later` : `${range.major} from ${range.major}.${range.minor} on`,
  );
  return `This is Node.js ${version}, which does not fit. Please install version ${names.join(', or ')}.`;
}

/** Ends this process with the reason when its Node.js does not fit. */
export function requireFittingNode() {
  const flaw = findVersionFlaw(process.versions.node);
  if (!flaw) return;
  console.error(flaw);
  process.exit(1);
}
