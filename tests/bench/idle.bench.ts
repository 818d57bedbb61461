import { setTimeout as sleep } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { openPage } from '../support/operator';

/** How long a console must ask for nothing new to have loaded all that it wants at once. */
const QUIET_MS = 3000;
/** What a console always asks again and again, since no report tells of it. */
const STEADY = 'GET vexhub/screen/tbar';

test.each([
  ['the first project', 0],
  ['60 devices', 56],
])('requests of a console on which nobody does anything: %s', async (name, extraDevices) => {
  const { service, page } = await openPage('/editor', { extraDevices });
  let [requests, bytes, lastAtMs] = [0, 0, performance.now()];
  const answer = service.answer.bind(service);
  service.answer = async (command) => {
    const given = await answer(command);
    requests++;
    bytes += JSON.stringify(given).length;
    if (command.name !== STEADY) lastAtMs = performance.now();
    return given;
  };
  const untilQuiet = () =>
    expect.poll(() => performance.now() - lastAtMs, { timeout: 120_000 }).toBeGreaterThan(QUIET_MS);

  await untilQuiet();
  await page.$$eval('.screen-row[data-chosen=false] > button', (rows) => {
    for (const row of rows) row.dispatchEvent(new MouseEvent('click', { bubbles: true, ctrlKey: true }));
  });
  await expect.poll(() => page.$$('.screen-row[data-chosen=false]')).toEqual([]);
  await untilQuiet();

  [requests, bytes] = [0, 0];
  await sleep(60_000);
  console.log(`${name}, all screens chosen, idle: ${requests} requests and ${(bytes / 1e6).toFixed(1)} MB a minute`);
});
