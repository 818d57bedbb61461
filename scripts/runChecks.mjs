import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { inProject } from './setup/project.mjs';

const CHECKS = {
  types: ['node_modules/typescript-7/bin/tsc'],
  'format and lint': ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.'],
  // This check reads the sources with TypeScript 6, the one that editors find too.
  'floors and circles': ['scripts/checkFloors.mjs'],
  'owners of state': ['scripts/checkOwners.mjs'],
  'answers to changes': ['scripts/checkAnswers.mjs'],
};

/** Runs every check that needs no test, side by side, and gives the names of those that failed. */
export async function runChecks() {
  const failed = [];
  await Promise.all(
    Object.entries(CHECKS).map(async ([name, command]) => {
      const child = spawn(process.execPath, command, { cwd: inProject(), stdio: ['ignore', 'pipe', 'pipe'] });
      let output = '';
      for (const stream of [child.stdout, child.stderr])
        stream.setEncoding('utf8').on('data', (text) => (output += text));
      const [status] = await once(child, 'close');
      if (status !== 0) failed.push(name);
      // The output of a check is printed in one piece, since the checks would write into each other's lines.
      console.log(`\n== ${name}: ${status === 0 ? 'passed' : 'FAILED'}\n${output.trim()}`);
    }),
  );
  return failed;
}
