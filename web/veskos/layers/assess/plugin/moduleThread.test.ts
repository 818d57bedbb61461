import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { expect, test } from 'vitest';
import { readGoPlugin, startModuleThread } from '../../../../../tests/support/moduleThread';

const { resolve } = createRequire(import.meta.url);

const METHODS = [
  'initAssessParam',
  'assessLayersResource',
  'updateResourceCache',
  'getSlotResource',
  'getCacheParam',
].sort();
const EMPTY = JSON.stringify({ layers: [], screens: [], interfaces: [], cropSources: [], canvas: [] });

async function start(fault?: string) {
  const thread = startModuleThread(readGoPlugin(fault));
  await expect.poll(() => thread.messages[0]).toHaveProperty('methods');
  const ask = async (...calls: Parameters<typeof thread.call>) => {
    const id = thread.call(...calls);
    await expect.poll(() => thread.messages.find((message) => message.id === id)).toBeDefined();
    const { answer, failure } = thread.messages.find((message) => message.id === id) ?? {};
    return failure ?? (typeof answer === 'string' ? JSON.parse(answer) : answer);
  };
  return { ...thread, ask };
}

test('a module that Go has compiled starts, and answers the last of several calls', async () => {
  const { messages, ask } = await start();
  expect(messages[0]?.methods?.sort()).toEqual(METHODS);
  expect(await ask(['initAssessParam', EMPTY])).toEqual({ code: 0 });
  const layers = JSON.stringify([{ layerId: 7 }]);
  expect(await ask(['updateResourceCache', layers, 1], ['getCacheParam'])).toEqual({ layerCache: [{ layerId: 7 }] });
  expect(await ask(['missing'])).toBeUndefined();
});

test('data that a module cannot read is refused until it comes in another form', async () => {
  const { ask } = await start();
  const question = ['assessLayersResource', '[]', false] as const;
  await ask(['initAssessParam', EMPTY]);
  const refusal = { code: 1, message: expect.stringContaining('cannot unmarshal string') };
  expect(await ask(['updateResourceCache', '[{"layerId":"7"}]', 1])).toEqual(refusal);
  expect(await ask(['updateResourceCache', '[]', 2], [...question])).toEqual(refusal);
  expect(await ask(['updateResourceCache', '[]', 1], [...question])).toEqual({ code: 0, data: [] });
});

test('the page hears of a module that ends, and of one that has no functions', async () => {
  const { messages, ask } = await start('throwing');
  await ask(['initAssessParam', EMPTY]);
  expect(await ask(['assessLayersResource', '[]', false])).toBeUndefined();
  await expect.poll(() => messages).toContainEqual({ hasEnded: true });

  const silent = await start('silent');
  expect(silent.messages).toEqual([{ methods: [] }]);
});

test('a program that the newest Go has compiled runs under the same support', async () => {
  const program = readFileSync(resolve('esbuild-wasm/esbuild.wasm'));
  const thread = startModuleThread(program, "Go = class extends Go { argv = ['esbuild', '--version']; };");
  await expect.poll(() => thread.messages).toContainEqual({ hasEnded: true });
  const { version } = JSON.parse(readFileSync(resolve('esbuild-wasm/package.json'), 'utf8'));
  await expect.poll(thread.readOutput).toBe(`${version}\n`);
});
