// Compiles the assessment plug-ins of the simulated devices. The results are committed, because their compilers are
// large and needed only here. That of AssemblyScript is fetched for the occasion.
import { writeFileSync } from 'node:fs';
import { digestPluginSources, PLUGIN_DIGEST_FILE } from './setup/pluginSources.mjs';
import { giveUp, inProject, succeeds } from './setup/project.mjs';

const COMPILER = 'assemblyscript@0.28.20';
const OPTIONS = ['-O3', '--shrinkLevel', '2', '--noAssert'];

// Without paths, symbols and marks of the build, the same program gives the same file everywhere.
const GO_OPTIONS = ['-trimpath', '-buildvcs=false', '-ldflags=-s -w -buildid='];

const compile = (source, file) =>
  succeeds('npx', ['--yes', '-p', COMPILER, 'asc', `simulator/plugin/${source}`, '-o', file, ...OPTIONS], {
    shell: process.platform === 'win32',
  });

const runGo = (...args) =>
  succeeds('go', args, {
    cwd: inProject('simulator/plugin'),
    env: { ...process.env, GOOS: 'js', GOARCH: 'wasm' },
  });

if (!runGo('version')) giveUp('Go 1.19 or later is needed. On Debian it is the package golang-go.');
if (!runGo('build', ...GO_OPTIONS, '-o', 'goResource.wasm', '.')) giveUp('The plug-in could not be compiled.');
for (const [source, name] of [
  ['module.ts', 'resource'],
  ['throwing.ts', 'throwing'],
]) {
  if (!compile(source, `simulator/plugin/${name}.wasm`)) giveUp('The plug-in could not be compiled.');
}
writeFileSync(PLUGIN_DIGEST_FILE, `${digestPluginSources()}\n`);
