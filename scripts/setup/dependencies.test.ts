import { execFileSync } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, readFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeFolder } from '../../tests/support/isolatedRun';
import { inProject } from './project.mjs';

test('a part for this system that the network has lost is named, and the next start fetches it', async () => {
  const part = { name: 'native-part', version: '1.0.0', os: [process.platform], cpu: [process.arch] };
  const packed = makeFolder({ 'package/package.json': JSON.stringify(part) });
  execFileSync('tar', ['-czf', 'part.tgz', 'package'], { cwd: packed });
  let isLost = true;
  const registry = createServer((request, response) => {
    if (isLost) request.socket.destroy();
    else response.end(readFileSync(join(packed, 'part.tgz')));
  });
  await once(registry.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(() => void registry.close());

  const resolved = `http://127.0.0.1:${(registry.address() as AddressInfo).port}/part.tgz`;
  const project = { name: 'project', version: '1.0.0', optionalDependencies: { 'native-part': '1.0.0' } };
  const packages = { '': project, 'node_modules/native-part': { ...part, resolved, optional: true } };
  const folder = makeFolder({
    'package.json': JSON.stringify({ ...project, engines: { node: '>=20' } }),
    'package-lock.json': JSON.stringify({ name: 'project', version: '1.0.0', lockfileVersion: 3, packages }),
  });
  for (const path of ['scripts/setup', 'platform/locks.mjs'])
    cpSync(inProject(path), join(folder, path), { recursive: true });
  vi.stubEnv('npm_config_fetch_retries', '0');
  vi.stubEnv('npm_config_cache', makeFolder());
  vi.spyOn(process.stdout, 'write').mockReturnValue(true);
  const { installDependencies } = await import(pathToFileURL(join(folder, 'scripts/setup/dependencies.mjs')).href);

  await expect(installDependencies()).rejects.toThrow('native-part could not be fetched. Check the network');
  isLost = false;
  await installDependencies();
  expect(existsSync(join(folder, 'node_modules/native-part/package.json'))).toBe(true);
});
