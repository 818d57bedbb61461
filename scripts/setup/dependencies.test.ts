/*
 * Runs the real npm against small throwaway projects, to see what an installation leaves behind
 * when it succeeds, fails or is interrupted. Each project has its own copy of the setup scripts,
 * and these find their root from their own place, so the packages of this checkout stay untouched.
 * Where a package has to arrive, a local server plays the registry, and the test decides when and
 * whether it answers.
 */
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, readFileSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { inProject } from './project.mjs';

/** Makes a project that needs one package, and the registry that has it. That answers nothing by itself. */
async function makeProject(part: { name: string; version: string }, optional?: true) {
  // npm expects the files of a package below one top folder in the archive, here "package".
  const packed = makeFolder({ 'package/package.json': JSON.stringify(part) });
  execFileSync('tar', ['-czf', 'part.tgz', 'package'], { cwd: packed });
  const registry = createServer();
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await once(registry.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void registry.close());

  const resolved = `http://127.0.0.1:${(registry.address() as AddressInfo).port}/part.tgz`;
  const needed = { [part.name]: part.version };
  const project = { name: 'project', version: '1.0.0', [optional ? 'optionalDependencies' : 'dependencies']: needed };
  // Where `optional` is undefined, JSON.stringify drops it, and `listNeeded` takes the package for
  // a required one.
  const packages = { '': project, [`node_modules/${part.name}`]: { ...part, resolved, optional } };
  const folder = makeFolder({
    'package.json': JSON.stringify({ ...project, engines: { node: '>=20' } }),
    'package-lock.json': JSON.stringify({ name: 'project', version: '1.0.0', lockfileVersion: 3, packages }),
    'install.mjs': 'await (await import("./scripts/setup/dependencies.mjs")).installDependencies();',
  });
  // The locks are copied as well, because renew.mjs imports them by a relative path.
  for (const path of ['scripts/setup', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  return {
    folder,
    registry,
    answer: (response: ServerResponse) => response.end(readFileSync(join(packed, 'part.tgz'))),
    isInstalled: () => existsSync(join(folder, `node_modules/${part.name}/package.json`)),
  };
}

// npm reports success when an optional package could not be fetched, so only the search for
// missing folders can notice this. The part names this system and processor, or `listNeeded` would
// not ask for it.
test('a part for this system that the network has lost is named, and the next start fetches it', async () => {
  const part = { name: 'native-part', version: '1.0.0', os: [process.platform], cpu: [process.arch] };
  const { folder, registry, answer, isInstalled } = await makeProject(part, true);
  let isLost = true;
  // `isLost` is read at each request, so the same registry can fail first and deliver later.
  registry.on('request', (request, response) => (isLost ? request.socket.destroy() : answer(response)));
  vi.stubEnv('npm_config_fetch_retries', '0');
  vi.stubEnv('npm_config_cache', makeFolder());
  // The installation runs in this process, and its progress would otherwise get into the output of
  // the tests.
  vi.spyOn(process.stdout, 'write').mockReturnValue(true);
  const { installDependencies } = await import(pathToFileURL(join(folder, 'scripts/setup/dependencies.mjs')).href);

  await expect(installDependencies()).rejects.toThrow('native-part could not be fetched. Check the network');
  // The failed attempt wrote no stamp, so the second call does not take the project for up to
  // date.
  isLost = false;
  await installDependencies();
  expect(isInstalled()).toBe(true);
});

test('a user without a home folder can install the packages too', async () => {
  const { folder, registry, answer, isInstalled } = await makeProject({ name: 'part', version: '1.0.0' });
  registry.on('request', (_, response) => answer(response));
  // Nobody can make a folder below a file.
  const env = { ...process.env, npm_config_cache: join(folder, 'package.json/.npm') };
  const start = spawn(process.execPath, ['install.mjs'], { cwd: folder, env, stdio: 'ignore' });
  // The exit is awaited before the folder is looked at, since array elements are evaluated in
  // order. The pair is exit code and signal.
  expect([await once(start, 'close'), isInstalled()]).toEqual([[0, null], true]);
});

test('without a network, an update leaves the old version whole and starts it, and says so in one sentence', () => {
  const project = { name: 'project', version: '2.0.0', dependencies: { part: '2.0.0' } };
  // Nothing is expected to listen on port 9, so npm is refused at once.
  const part = { version: '2.0.0', resolved: 'http://127.0.0.1:9/part.tgz' };
  const packages = { '': project, 'node_modules/part': part };
  // These have to be the names of the targets in build.mjs. `wasBuilt` asks for a stamp of each,
  // and its content does not matter there.
  const builtParts = ['tools', 'shell', 'configuration', 'start-up pages', 'pages'];
  const folder = makeFolder({
    'package.json': JSON.stringify({ ...project, type: 'module', engines: { node: '>=20' } }),
    'package-lock.json': JSON.stringify({ name: 'project', version: '2.0.0', lockfileVersion: 3, packages }),
    'node_modules/.installed': 'the stamp of version 1',
    'node_modules/part/package.json': '{"name": "part", "version": "1.0.0", "main": "part.cjs"}',
    'node_modules/part/part.cjs': 'module.exports = "Version 1 runs.";',
    'dist/tools/launch.mjs': 'import part from "part"; export const launch = async () => console.log(part) ?? 0;',
    ...Object.fromEntries(builtParts.map((name) => [`dist/stamps/${name}`, ''])),
  });
  for (const path of ['scripts', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  const env = { ...process.env, npm_config_fetch_retries: '0', npm_config_cache: makeFolder() };
  // Progress lines are dropped, since their number and times differ from run to run.
  const run = (script: string) => {
    const { status, stdout, stderr } = spawnSync(process.execPath, [script], { cwd: folder, env, encoding: 'utf8' });
    return { status, lines: stdout.split('\n').filter((line) => !line.startsWith('Installing packages')), stderr };
  };

  const notice = 'The console starts in its old version, since the packages of the new one could not be fetched.';
  const started = { status: 0, lines: [notice, 'Version 1 runs.', ''], stderr: '' };
  // The second run shows that the first one put the old packages back, since npm deletes
  // node_modules before it fetches. The last, empty line comes from splitting after the final line
  // break.
  expect([run('scripts/start.mjs'), run('scripts/start.mjs')]).toEqual([started, started]);
  const refusal = 'The packages could not be fetched. Check the network and try again.\n';
  // The check does not accept an old version, so the same fault ends it with code 1.
  expect(run('scripts/check.mjs')).toEqual({ status: 1, lines: [''], stderr: refusal });
});

test.skipIf(process.platform === 'win32')(
  'a lost terminal does not end the installation, and one that was ended is not in the way of the next',
  async () => {
    const { folder, registry, answer, isInstalled } = await makeProject({ name: 'part', version: '1.0.0' });
    const env = { ...process.env, npm_config_cache: makeFolder() };
    /** Starts the installation, and gives it a signal while it waits for the package. */
    async function installWith(signal: NodeJS.Signals) {
      // `detached` makes the child the leader of a new process group. The negative id below then
      // signals that whole group, as a closing terminal does, and spares the test itself.
      const start = spawn(process.execPath, ['install.mjs'], { cwd: folder, env, detached: true, stdio: 'ignore' });
      const end = once(start, 'close');
      // The request shows that npm is in the middle of fetching, so the signal cannot come too
      // early.
      const [, response] = await once(registry, 'request');
      process.kill(-(start.pid as number), signal);
      return { end, response };
    }

    const ended = await installWith('SIGTERM');
    // Code 1 without a signal means that the process ended itself after SIGTERM and was not simply
    // killed.
    expect(await ended.end).toEqual([1, null]);
    // The connection closes once npm is gone too, which can be a little later than the end of its
    // parent.
    await expect.poll(() => ended.response.destroyed).toBe(true);
    // This start needs what the ended one held, so it would hang here if a lock had been left
    // behind.
    const goingOn = await installWith('SIGHUP');
    answer(goingOn.response);
    expect(await goingOn.end).toEqual([0, null]);
    expect(isInstalled()).toBe(true);
  },
);
