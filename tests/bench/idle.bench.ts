import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { OnOff } from '../../web/veskos/foundation/enums/screen';
import { openPage } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';

/** The requests that the first load and the choice of the screens bring about have ended by then. */
const SETTLING_MS = 15_000;

test.each([
  ['the first project', 0],
  ['60 devices', 56],
])('requests of a console on which nobody does anything: %s', async (name, extraDevices) => {
  const { service, page } = await openPage('/editor', { extraDevices });
  const { other } = createOtherConsole(service);
  const devices = Object.values(service.state.devices).filter(({ screenList }) => screenList.length > 0);
  for (const { baseInfo, screenList } of devices) {
    const body = screenList.map(({ screenId }) => ({ screenId, select: OnOff.on }));
    other('PUT screen/select', { sn: baseInfo.sn, body });
  }
  await expect.poll(() => page.$$eval('[data-chosen=true]', (rows) => rows.length)).toBeGreaterThan(0);
  await sleep(SETTLING_MS);

  let [requests, bytes] = [0, 0];
  const answer = service.answer.bind(service);
  service.answer = async (command) => {
    const given = await answer(command);
    requests++;
    bytes += JSON.stringify(given).length;
    return given;
  };
  await sleep(60_000);
  console.log(`${name}, all screens chosen, idle: ${requests} requests and ${(bytes / 1e6).toFixed(1)} MB a minute`);
});
