import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { ModelId } from '../../web/veskos/foundation/enums/device';
import { claimRun, holdPort, simulate } from '../support/isolatedRun';

const SERVERS = 'dist/tools/deviceServers';

async function prepare() {
  const run = await claimRun();
  const { service } = await simulate(run);
  const address = `http://127.0.0.1:${run.ports.virtualDevices}`;

  function start(program = 'bxserver/exec/Fyrn3/bxserver', modelId = ModelId.Fyrn3) {
    const identity = { modelId, sn: 'VD1', ip: '127.1.0.1', port: run.ports.virtualDevices, deviceName: 'Rehearsal' };
    const params = JSON.stringify({ ...identity, dataPathPrefix: join(run.folder, 'Vesko') });
    const child = spawn(join(SERVERS, program), ['--args', params], {
      stdio: 'inherit',
      env: { ...process.env, VESKO_SIMULATOR_URL: `http://127.0.0.1:${run.ports.http}` },
    });
    onTestFinished(() => void child.kill('SIGKILL'));
    return { child, ended: once(child, 'exit') };
  }
  async function ask(method: string, path: string, body?: object, token = '') {
    const headers = { Authorization: token, 'Content-Type': 'application/json' };
    const reply = await fetch(`${address}/vesko/v1/${path}`, { method, headers, body: body && JSON.stringify(body) });
    return reply.json();
  }
  const logIn = async () => {
    const password = Buffer.from('907318').toString('base64');
    return (await ask('POST', 'system/auth/login', { username: 'admin', password })).data.token;
  };
  const getDevice = () => service.state.devices.VD1;
  return { run, service, start, ask, logIn, getDevice };
}

test('a virtual device is there while its process runs, and comes back with its show', async () => {
  const { run, start, ask, logIn, getDevice } = await prepare();
  const first = start();
  await expect.poll(getDevice).toMatchObject({ baseInfo: { online: 1, deviceName: 'Rehearsal' }, screenList: [] });
  const token = await logIn();
  expect(await ask('PUT', 'node/general', { nodeId: 1, general: { name: 'Renamed' } }, token)).toMatchObject({
    code: 0,
  });

  // A second process for the same device gives up.
  await start().ended;
  expect(await ask('POST', 'virtual/close', {}, token)).toMatchObject({ code: 0 });
  expect(await first.ended).toEqual([0, null]);
  expect(getDevice()).toBeUndefined();

  const second = start();
  await expect.poll(getDevice).toMatchObject({ baseInfo: { deviceName: 'Renamed' } });
  second.child.kill('SIGTERM');
  expect(await second.ended).toEqual([0, null]);
  expect(getDevice()).toBeUndefined();

  const third = start();
  await expect.poll(getDevice).toBeDefined();
  third.child.kill('SIGKILL');
  await expect.poll(getDevice).toBeUndefined();
  for (const kind of ['data', 'log']) expect(existsSync(join(run.folder, 'Vesko', kind, 'bxserver/VD1'))).toBe(true);
});

test('the second server plays its series, and a taken port ends the process', async () => {
  const { run, start, getDevice } = await prepare();
  const { child, ended } = start('VeskoServer/exec/Fyrn2/veskoserver', ModelId.Fyrn2);
  await expect.poll(getDevice).toMatchObject({ baseInfo: { modelId: ModelId.Fyrn2 } });
  child.kill();
  await ended;
  await holdPort(run.ports.virtualDevices);
  expect(await start().ended).toEqual([1, null]);
});
