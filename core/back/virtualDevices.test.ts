import type { ChildProcess } from 'node:child_process';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { createFakeTools } from '../../tests/support/fakeTools';
import { makeFolder } from '../../tests/support/isolatedRun';
import { ManualClock } from '../../tests/support/ManualClock';
import { killLaunchedVirtualDeviceProcesses } from '../../utils/virtualDeviceProcesses';
import { getStore, openStore } from '../store';
import { createVirtualDeviceRequests, type LaunchParams } from './virtualDevices';

const table = (...devices: object[]) => JSON.stringify({ devices });
const FILES = {
  'bxserver/device.json': table({ modelId: 25115, dir: 'a' }, { modelId: 1, dir: '' }),
  'bxserver/25115/25115.json': 'first',
  'VeskoServer/device.json': table({ modelId: 28944, dir: 'b' }, { modelId: 25115, dir: 'c' }),
  'VeskoServer/config/28944/28944.json': 'second',
};

let base: string;
beforeEach(() => {
  base = makeFolder(FILES);
  openStore(makeFolder());
  getStore().set({ basePath: base, dataPath: join(base, 'shared') });
});

function launch(modelId: unknown, more: Partial<LaunchParams> = {}) {
  const { tools } = createFakeTools('linux', { [`start ${join(base, 'VeskoServer/exec/b/veskoserver')}`]: '' });
  const params = { modelId, sn: 'VD1', port: 81, dataPathPrefix: 'Vesko\\x', colour: 'red', ...more } as LaunchParams;
  return { tools, answer: createVirtualDeviceRequests(tools, new ManualClock()).executeServerProgram({ params }) };
}

test('a server gets its flag and the whole parameters, and is registered', async () => {
  const { tools, answer } = launch(28944);
  expect(await answer).toEqual({ code: 0 });
  const [program, [flag, text = ''] = [], options] = vi.mocked(tools.spawn).mock.calls[0] ?? [];
  const cwd = join(base, 'VeskoServer/exec/b');
  expect([program, flag, options?.cwd]).toEqual([join(cwd, 'veskoserver'), '-s', cwd]);
  expect(JSON.parse(text)).toMatchObject({ sn: 'VD1', colour: 'red', dataPathPrefix: join(base, 'shared/Vesko/x') });
  expect(getStore().get('devices')).toMatchObject([
    { sn: 'VD1', connectUrl: 'http://127.0.0.1:81', executableName: 'veskoserver', serverDirName: 'VeskoServer' },
  ]);
});

test.for<[string, unknown]>([
  ['a model sent as text', '28944'],
  ['an unknown model', 7],
  ['a model without a folder', 1],
  ['a program that is missing', 25115],
])('%s starts nothing', async ([, modelId]) => {
  expect(await launch(modelId).answer).toEqual({ code: 112 });
});

test.for([undefined, '../../elsewhere'])('data under %s is refused', async (dataPathPrefix) => {
  const { tools, answer } = launch(28944, { dataPathPrefix });
  await expect(answer).rejects.toThrow();
  expect(tools.spawn).not.toHaveBeenCalled();
});

const ENTRIES = [
  { modelId: 25115, dir: 'a' },
  { modelId: 1, dir: '' },
  { modelId: 28944, dir: 'b' },
];
test.for<[object, unknown]>([
  [{ isJson: true }, { devices: ENTRIES }],
  [{ isJson: true, modelId: 28944 }, JSON.parse(FILES['VeskoServer/device.json'])],
  [{ modelId: 25115 }, 'first'],
  [{ filePath: 'VeskoServer/config/28944/28944.json' }, 'second'],
  [{ filePath: 'bxserver\\config\\25115\\a.json' }, 'first'],
  [{ filePath: 'bxserver/25115/25115.json' }, 'first'],
  [{ filePath: '../secret' }, null],
  [{ modelId: '../..' }, null],
  [{ modelId: 9 }, null],
])('reading %o', async ([request, data]) => {
  const { readConfigJson } = createVirtualDeviceRequests(createFakeTools('linux').tools, new ManualClock());
  expect(await readConfigJson(request)).toEqual({ code: data === null ? 102 : 0, data });
});

/** A machine with a server program, which notes the servers that are started. */
function startServers() {
  const { tools } = createFakeTools('linux', { [`start ${join(base, 'VeskoServer/exec/b/veskoserver')}`]: '' });
  const clock = new ManualClock();
  const { executeServerProgram } = createVirtualDeviceRequests(tools, clock);
  const servers: ChildProcess[] = [];
  const spawn = vi.mocked(tools.spawn).getMockImplementation() as typeof tools.spawn;
  vi.mocked(tools.spawn).mockImplementation((...args) => {
    const server = Object.assign(spawn(...args), { pid: 900_000 + servers.length });
    servers.push(server);
    return server;
  });
  const start = (sn: string) => executeServerProgram({ params: { modelId: 28944, sn, port: 81, dataPathPrefix: 'x' } });
  return { tools, clock, servers, start };
}

test('a device that was shut down starts anew only when its last server has saved the show and ended', async () => {
  const { clock, servers, start } = startServers();
  await start('VD8');
  const again = start('VD8');
  await start('VD9');
  await clock.advance(1000);
  expect(servers).toHaveLength(2);
  for (const server of servers) server.emit('exit', 0, null);
  await clock.advance(1000);
  expect([await again, servers.length]).toEqual([{ code: 0 }, 3]);
  servers[2]?.emit('exit', 0, null);
});

// This comes last, because the servers of this process are then ended for good.
test('a start that waits for the last server is given up when the console quits', async () => {
  const { tools, clock, servers, start } = startServers();
  await start('VD8');
  const again = start('VD8');
  const ended = killLaunchedVirtualDeviceProcesses(undefined, { tools, clock });
  servers[0]?.emit('exit', null, 'SIGTERM');
  await clock.advance(5000);
  await ended;
  expect([await again, servers.length]).toEqual([{ code: 112 }, 1]);
});
