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

test('a developer sees what the module of a device holds, and nothing of a device without one', () => {
  const registry = new AssessPluginRegistry();
  const bridge = createDebugBridge(registry);
  expect([bridge.listDevices(), bridge.snapshot('A'), bridge.enableAssessLogger('A')]).toEqual([[], undefined, false]);
  expect(registry.unregisterDevice('A')).toBe(false);

  const plugin = registry.createDevice('A');
  expect(registry.createDevice('A')).toBe(plugin);
  expect(bridge.snapshot('A')).toMatchObject({ hasLayerAsser: true, hasWasm: false, registeredMethods: [] });

  const getCacheParam = () => JSON.stringify({ layers: [{ layerId: 4 }] });
  const enableAssessLogger = vi.fn();
  const record = { methods: new Map([['getCacheParam', getCacheParam]]), getCacheParam, enableAssessLogger };
  Object.assign(plugin, { getWasmInstance: () => record });
  expect(bridge.snapshot('A')).toMatchObject({
    ...{ hasWasm: true, registeredMethods: ['getCacheParam'], hasGetCacheParam: true, hasGetSlotResource: false },
    ...{ layerCache: [{ layerId: 4 }], rawSlotResource: { raw: undefined, parsed: undefined } },
  });
  expect(bridge.enableAssessLogger('A', false)).toBe(true);
  expect(enableAssessLogger).toHaveBeenCalledWith(false);
});
