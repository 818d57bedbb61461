import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test } from 'vitest';
import { claimRun } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { allowAttaching, attach, findConsolePage, startConsole } from '../support/runningConsole';
import { compare, timeOf } from './measure';

const REAL = '[data-sn=SIM30006A]';

async function start() {
  const run = await claimRun();
  allowAttaching(run);
  const running = startConsole(run);
  const page = await findConsolePage(await attach(run));
  const operator = operate(page);
  const untilSays = (row: string, text: string) => operator.text(`${row} .device-activity`).toBe(text);
  await untilSays(REAL, 'Online');

  /** Adds a virtual device. Gives its row once the device can be used. */
  async function addVirtual(name: string): Promise<string> {
    await operator.click('#add-virtual-device');
    await operator.answer('#virtual-name', name);
    await operator.untilGone('[role=dialog]');
    const row = `[data-sn^=VD]:has([title="${name}"])`;
    await untilSays(row, 'Online');
    return row;
  }
  return { ...operator, run, running, untilSays, addVirtual };
}

test('start of a virtual device', async () => {
  const { run, addVirtual, untilSays, chooseFromMenu, click } = await start();
  const virtual = await addVirtual('Rehearsal');
  const useAgain = (row: string, switchOn: () => Promise<unknown>) =>
    timeOf(async () => {
      await switchOn();
      await untilSays(row, 'Online');
      await click(`${row} .enter`);
    });
  const switchReal = (online: number) =>
    fetch(`http://127.0.0.1:${run.ports.http}/simulator/devices/SIM30006A/condition`, {
      method: 'POST',
      body: JSON.stringify({ online }),
    });

  async function ours() {
    await chooseFromMenu(`${virtual} .commands`, 'Shut Down');
    await untilSays(virtual, 'Offline');
    return useAgain(virtual, () => chooseFromMenu(`${virtual} .commands`, 'Start'));
  }
  async function bare() {
    await switchReal(0);
    await untilSays(REAL, 'Offline');
    const startingNode = await timeOf(() => once(spawn(process.execPath, ['-e', '0']), 'exit'));
    return startingNode + (await useAgain(REAL, () => switchReal(1)));
  }
  await compare('Start to a usable virtual device, against bare Node.js and entering a device', 5, ours, bare);
});

test('quitting', async () => {
  const quitWith = (count: number) => async () => {
    const { page, running, addVirtual } = await start();
    for (let number = 1; number <= count; number++) await addVirtual(`Rehearsal ${number}`);
    return timeOf(async () => {
      await page.evaluate(() => void window.desktopBridge?.winClose());
      await running.exited;
    });
  };
  await compare('quitting with eight virtual devices, against one', 3, quitWith(8), quitWith(1));
});
