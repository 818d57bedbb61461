// Compiles the assessment plug-in of the simulated devices. Its compiler is large and needed only here, so it is
// fetched for the occasion and the small result is committed.
import { writeFileSync } from 'node:fs';
import { digestPluginSources, PLUGIN_DIGEST_FILE } from './setup/pluginSources.mjs';
import { giveUp, succeeds } from './setup/project.mjs';

const COMPILER = 'assemblyscript@0.28.20';
const OPTIONS = ['-O3', '--shrinkLevel', '2', '--noAssert'];

const compile = (source, file) =>
  succeeds('npx', ['--yes', '-p', COMPILER, 'asc', `simulator/plugin/${source}`, '-o', file, ...OPTIONS], {
    shell: process.platform === 'win32',
  });

for (const [source, name] of [
  ['module.ts', 'resource'],
  ['throwing.ts', 'throwing'],
]) {
  if (!compile(source, `simulator/plugin/${name}.wasm`)) giveUp('The plug-in could not be compiled.');
}
writeFileSync(PLUGIN_DIGEST_FILE, `${digestPluginSources()}\n`);
