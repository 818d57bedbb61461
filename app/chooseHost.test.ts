import { expect, test } from 'vitest';
import { makeFolder } from '../tests/support/isolatedRun';
import { chooseHost } from './chooseHost';

const DEBUGGING = { 'Desktop/DebuggingJson.json': '{"turnOn":true}' };

test.for([
  ['display', { DISPLAY: ':0' }, DEBUGGING],
  ['display', { WAYLAND_DISPLAY: 'wayland-0' }, {}],
  ['unseen', { DISPLAY: ':0', VESKO_HEADLESS: '1' }, {}],
  ['unseen', {}, DEBUGGING],
  ['tabs', {}, {}],
] as const)('the windows are shown in the way "%s" with %o and %o', async ([host, env, files]) => {
  const run = { VESKO_RUN: `7:${makeFolder(files)}` };
  expect(await chooseHost({ ...process, platform: 'linux', env: { ...env, ...run } })).toBe(host);
});
