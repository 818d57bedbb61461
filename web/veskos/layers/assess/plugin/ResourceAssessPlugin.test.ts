import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type PluginFault, readPlugin } from '../../../../../simulator/plugin/readPlugin';
import { startModuleThread } from './moduleFrame';
import { ASSESS_REQUIRED_METHODS, ResourceAssessPlugin } from './ResourceAssessPlugin';

vi.mock('./moduleFrame', async () => {
  const { startModuleThread: start } = await import('../../../../../tests/support/moduleThread');
  return { startModuleThread: vi.fn(start) };
});

beforeEach(() => vi.stubGlobal('location', new URL('http://127.0.0.1:32080/web/veskos/')));
afterEach(() => vi.unstubAllGlobals());

test('a device cannot have the page give a command where it is to fetch the plug-in', async () => {
  const fetched = vi.fn(async (_: string) => new Response(null, { status: 404 }));
  vi.stubGlobal('fetch', fetched);
  const plugin = new ResourceAssessPlugin('A');
  const command = '/vesko/v1/vexhub/correction/screen/coefficient?param={"path":"/home/show.vprj"}';
  for (const url of [command, `http://127.0.0.1:19999${command}&as=a.wasm`, 'http://10.0.0.5/files/plug-in']) {
    await expect(plugin.fetchWasmByPriority(url, 'digest')).rejects.toThrow('404');
  }
  const own = 'http://127.0.0.1:32080/resource.wasm?v=digest';
  const asked = fetched.mock.calls.map(([address]) => address);
  expect(asked).toEqual([own, own, 'http://10.0.0.5/files/plug-in?v=digest', own]);
});

test('a plug-in that answers nothing to one question stays in use', async () => {
  vi.stubGlobal('fetch', async () => new Response('module'));
  const { port1: port, port2: module } = new MessageChannel();
  onTestFinished(() => port.close());
  const answers = [ASSESS_REQUIRED_METHODS, undefined, '{"code":0}'];
  const answer = (id: number) => module.postMessage({ id, answer: answers[id] });
  module.onmessage = ({ data }) => answer(data.id);
  vi.mocked(startModuleThread).mockImplementationOnce(async () => {
    setTimeout(() => answer(0));
    return { port, end() {} };
  });
  const plugin = new ResourceAssessPlugin('A');
  await plugin.init('/plug-in', '');
  expect(await plugin.assessLayerResource([])).toBeNull();
  expect(plugin.pluginEnable).toBe(true);
  expect(await plugin.assessLayerResource([])).toEqual({ code: 0 });
});

test.for<PluginFault>(['throwing', 'looping'])(
  'a %s plug-in costs one question, and its file is not started again',
  async (fault) => {
    vi.stubGlobal('fetch', async () => new Response(readPlugin(fault) as BufferSource));
    const plugin = new ResourceAssessPlugin('A');
    await plugin.init('/plug-in', '');
    expect(plugin.pluginEnable).toBe(true);
    expect(await plugin.assessLayerResource([])).toBeNull();
    expect([plugin.pluginEnable, plugin.getWasmInstance()]).toEqual([false, null]);
    await expect(plugin.init('/plug-in', '')).rejects.toThrow('INIT_FAILED');
  },
);
