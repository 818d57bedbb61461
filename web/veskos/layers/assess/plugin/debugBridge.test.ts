import { expect, test, vi } from 'vitest';
import { AssessPluginRegistry } from './AssessPluginRegistry';
import { createDebugBridge, extractDebugLayerCache, parseDebugJson } from './debugBridge';

const wrap = (value: unknown, times: number): unknown => (times > 0 ? JSON.stringify(wrap(value, times - 1)) : value);

test.for([
  [wrap({ a: 1 }, 2), { a: 1 }],
  [wrap({ a: 1 }, 5), wrap({ a: 1 }, 1)],
  [wrap('no JSON', 1), 'no JSON'],
  ['no JSON', 'no JSON'],
  [7, 7],
])('%j is read as %j', ([value, expected]) => {
  expect(parseDebugJson(value)).toEqual(expected);
});

test.for([
  [[1], [1]],
  [{ layerCache: [1], layers: [2] }, [1]],
  [{ layerCache: null, layers: [2] }, [2]],
  [{ layerCache: 'x', layers: [2] }, []],
  [undefined, []],
])('the layers in %j are %j', ([value, expected]) => {
  expect(extractDebugLayerCache(value)).toEqual(expected);
});

test('a developer sees what the module of a device holds, and nothing of a device without one', async () => {
  const registry = new AssessPluginRegistry();
  const bridge = createDebugBridge(registry);
  expect([bridge.listDevices(), await bridge.snapshot('A'), await bridge.enableAssessLogger('A')]).toEqual([
    [],
    undefined,
    false,
  ]);
  expect(registry.unregisterDevice('A')).toBe(false);

  const plugin = registry.createDevice('A');
  expect(registry.createDevice('A')).toBe(plugin);
  expect(await bridge.snapshot('A')).toMatchObject({ hasLayerAsser: true, hasWasm: false, registeredMethods: [] });

  const call = vi.fn(async ([name]: string[]) =>
    name === 'getCacheParam' ? JSON.stringify({ layers: [{ layerId: 4 }] }) : undefined,
  );
  Object.assign(plugin, { getWasmInstance: () => ({ methods: ['getCacheParam', 'enableAssessLogger'], call }) });
  expect(await bridge.snapshot('A')).toMatchObject({
    hasWasm: true,
    hasGetCacheParam: true,
    hasGetSlotResource: false,
    layerCache: [{ layerId: 4 }],
    rawSlotResource: { raw: undefined, parsed: undefined },
  });
  expect(await bridge.enableAssessLogger('A', false)).toBe(true);
  expect(call).toHaveBeenLastCalledWith(['enableAssessLogger', false]);
});
