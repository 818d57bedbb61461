import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, onTestFinished, test, vi } from 'vitest';
import { readPlugin } from '../../../../../simulator/plugin/readPlugin';
import { startModuleThread } from '../../../../../tests/support/moduleThread';
import { type ModuleCall, openModule } from './openModule';

vi.mock('./moduleFrame', () => import('../../../../../tests/support/moduleThread'));

const { resolve } = createRequire(import.meta.url);

const METHODS = ['initAssessParam', 'assessLayersResource', 'updateResourceCache', 'getSlotResource', 'getCacheParam'];
const EMPTY = JSON.stringify({ layers: [], screens: [], interfaces: [], cropSources: [], canvas: [] });
const QUESTION: ModuleCall = ['assessLayersResource', '[]', false];

async function start() {
  const module = await openModule('A', readPlugin() as BufferSource, 'digest');
  onTestFinished(module.stop);
  const ask = async (...calls: ModuleCall[]) => JSON.parse(String(await module.call(...calls)));
  expect(await ask(['initAssessParam', EMPTY])).toEqual({ code: 0 });
  return { ...module, ask };
}

test('a module that Go has compiled starts, and answers the last of several calls', async () => {
  const { methods, ask, call } = await start();
  expect(methods).toEqual(METHODS);
  const layers = JSON.stringify([{ layerId: 7 }]);
  expect(await ask(['updateResourceCache', layers, 1], ['getCacheParam'])).toEqual({ layerCache: [{ layerId: 7 }] });
  expect(await call(['missing'])).toBeUndefined();
});

test('data that a module cannot read is refused until it comes in another form', async () => {
  const { ask } = await start();
  const refusal = { code: 1, message: expect.stringContaining('cannot unmarshal string') };
  expect(await ask(['updateResourceCache', '[{"layerId":"7"}]', 1])).toEqual(refusal);
  expect(await ask(['updateResourceCache', '[]', 2], QUESTION)).toEqual(refusal);
  expect(await ask(['updateResourceCache', '[]', 1], QUESTION)).toEqual({ code: 0, data: [] });
});

test('a program that the newest Go has compiled runs under the same support', async () => {
  const program = readFileSync(resolve('esbuild-wasm/esbuild.wasm'));
  const scriptAfter = "Go = class extends Go { argv = ['esbuild', '--version']; };";
  const onOutput = vi.fn();
  const { port, end } = await startModuleThread('A', program, { scriptAfter, onOutput });
  onTestFinished(end);
  const message = await new Promise<MessageEvent>((hear) => {
    port.onmessage = hear;
  });
  expect(message.data).toEqual({ hasEnded: true });
  const { version } = JSON.parse(readFileSync(resolve('esbuild-wasm/package.json'), 'utf8'));
  await expect.poll(() => onOutput.mock.lastCall).toEqual([`${version}\n`]);
});
