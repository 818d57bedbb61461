// Compiles the assessment plug-in of the simulated devices. The result is committed, because Go is needed only here.
import { writeFileSync } from 'node:fs';
import { digestPluginSources, PLUGIN_DIGEST_FILE } from './setup/pluginSources.mjs';
import { giveUp, inProject, succeeds } from './setup/project.mjs';

// Without paths, symbols and marks of the build, the same program gives the same file everywhere.
const OPTIONS = ['-trimpath', '-buildvcs=false', '-ldflags=-s -w -buildid='];

const runGo = (...args) =>
  succeeds('go', args, {
    cwd: inProject('simulator/plugin'),
    env: { ...process.env, GOOS: 'js', GOARCH: 'wasm' },
  });

if (!runGo('version')) giveUp('Go 1.19 or later is needed. On Debian it is the package golang-go.');
if (!runGo('build', ...OPTIONS, '-o', 'resource.wasm', '.')) giveUp('The plug-in could not be compiled.');
writeFileSync(PLUGIN_DIGEST_FILE, `${digestPluginSources()}\n`);
