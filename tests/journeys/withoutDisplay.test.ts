import { once } from 'node:events';
import { connect, createServer, type Socket } from 'node:net';
import { join } from 'node:path';
import { pipeline } from 'node:stream';
import type { Dialog, Page } from 'puppeteer-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PORTS_PER_RUN } from '../../core/runProfile';
import { connectDesk } from '../support/connectDesk';
import { readText } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { createOtherConsole } from '../support/otherConsole';
import { listProcesses } from '../support/runningConsole';
import { readShellLog } from '../support/shellInProcess';
import { DIALOG } from '../support/show/screenVerbs';
import { verbsOn } from '../support/show/verbs';
import { A, B } from '../support/showBench';
import { openInBrowser, startWithoutDisplay } from '../support/startedConsole';

/** Another address of this computer. */
const TUNNEL = '127.0.0.2';
/** How the command line of the process begins that stays beside the shell. */
const LAUNCHER = 'node\0scripts/start.mjs';

/** Chooses a file in the dialog that lies over the page. */
async function answerFrame(page: Page, path: string): Promise<void> {
  const frame = await page.waitForFrame((one) => one.url().includes('/tab/frame-'));
  const field = await frame.waitForSelector('#name');
  await frame.waitForSelector('[role=option]');
  await field?.click({ count: 3 });
  await field?.type(path);
  await field?.press('Enter');
  await page.waitForSelector('iframe', { hidden: true });
}

test.runIf(process.platform === 'linux')('the printed address opens the whole console in any browser', async () => {
  const run = await claimRun();
  const { service, desk } = await simulate(run);
  const { running, start, address } = await startWithoutDisplay(run);
  const page = await openInBrowser(address);
  const questions: string[] = [];
  page.on('dialog', (question) => {
    questions.push(question.type());
    void question.dismiss();
  });
  const { click, enter, goTo, cut, chooseFromMenu, untilGone, untilSwitchable } = verbsOn(page);
  const activities = () => page.$$eval('[data-sn] .device-activity', (all) => all.map((one) => one.textContent));
  await expect.poll(activities).toEqual(Array(4).fill('Online'));
  expect(await readText(page, '#project strong')).toBe('Main stage');

  const answer = vi.spyOn(service, 'answer');
  const countCuts = () => answer.mock.calls.filter(([{ name }]) => name === 'POST vexhub/screen/cut').length;
  await enter(A);
  await expect.poll(() => readText(page, '[data-slot="0"] h3')).toContain('IN 1 · HDMI 2.0 + 12G-SDI input card');
  await goTo('/editor');
  await cut();
  await expect.poll(countCuts).toBe(1);
  await connectDesk(desk);
  desk.press('functions', 'CUT');
  await expect.poll(countCuts).toBe(2);

  const file = join(run.folder, 'show');
  await chooseFromMenu('#project', 'Export project file');
  await answerFrame(page, file);
  await expect.poll(() => readText(page, 'body')).toContain('Project file exported.');
  const { device, other } = createOtherConsole(service);
  const presets = device(A).presetList.map(({ name }) => name);
  const deleted = [A, B].map((sn) => ({ sn, data: [device(sn).presetList.at(-1)?.guid ?? ''] }));
  other('POST vexhub/preset/delete', { body: deleted });
  await chooseFromMenu('#project', 'Import project file');
  await answerFrame(page, `${file}.vprj`);
  // The devices are busy for a moment after an export.
  await expect.poll(() => [A, B].map((sn) => device(sn).baseInfo.status)).toEqual([1, 1]);
  await click(`${DIALOG} .ant-btn-dangerous`);
  await expect.poll(() => readText(page, 'body'), { timeout: 30_000 }).toContain('Project file imported.');
  await untilGone(DIALOG);
  expect(device(A).presetList.map(({ name }) => name)).toEqual(presets);

  const opened = new Promise<Page | null>((resolve) => page.once('popup', resolve));
  await click('#manual');
  const manual = (await opened) as Page;
  await expect.poll(() => readText(manual, 'h1')).toContain('User manual');

  const { snapshotCount } = desk.read();
  await page.reload();
  expect(questions).toEqual([]);
  await expect.poll(() => desk.read().snapshotCount).toBeGreaterThan(snapshotCount);
  await untilSwitchable();
  desk.press('functions', 'CUT');
  await expect.poll(countCuts).toBe(3);

  // As Ctrl+W does, which no page can keep from its browser.
  await page.keyboard.down('Control');
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => questions).toEqual(['beforeunload']);
  await page.keyboard.up('Control');

  // While that question is open, another tab takes the console over. The first one still has the desk's keys.
  page.removeAllListeners('dialog');
  const asked = new Promise<Dialog>((resolve) => page.once('dialog', resolve));
  await page.keyboard.down('Control');
  void page.close({ runBeforeUnload: true });
  const question = await asked;
  const second = await page.browser().newPage();
  await second.goto(address);
  await second.setViewport({ width: 1600, height: 900 });
  const newer = verbsOn(second);
  await newer.click('button');
  await newer.goTo('/editor');
  await newer.untilSwitchable();
  desk.press('functions', 'CUT');
  await expect.poll(countCuts).toBe(4);
  const replaced = page.waitForNavigation();
  await question.dismiss();
  await replaced;
  await expect.poll(() => readText(page, 'h1')).toBe('The console is open elsewhere');
  expect(countCuts()).toBe(4);
  await page.keyboard.up('Control');
  await second.close();
  await page.reload();
  await untilSwitchable();

  const reloaded = page.waitForNavigation({ timeout: 60_000 });
  const shell = listProcesses(run).find(({ command }) => command.includes('app.mjs'));
  process.kill(shell?.pid as number, 'SIGKILL');
  await running.exited;
  start();
  await reloaded;
  await untilSwitchable();
  expect(manual.isClosed()).toBe(true);
});

test.runIf(process.platform === 'linux')(
  'a console in tabs outlives the terminal in which it was started',
  async () => {
    const run = await claimRun();
    await simulate(run);
    const { running, start } = await startWithoutDisplay(run, {}, 'script --quiet --command "npm start" /dev/null');
    const findProcess = (part: string) => listProcesses(run).find(({ command }) => command.includes(part))?.pid;
    const launcher = findProcess(LAUNCHER) as number;
    onTestFinished(() => void (findProcess(LAUNCHER) && process.kill(launcher, 'SIGTERM')));
    running.signal('SIGKILL');
    await expect.poll(() => findProcess('npm start')).toBeUndefined();

    await expect
      .poll(start().output)
      .toMatch(/The console is already running. Open http.*\s+On another computer.* ssh -L /);
    process.kill(launcher, 'SIGTERM');
    await expect.poll(() => listProcesses(run)).toEqual([]);
    expect(readShellLog(run)).toContain('[软件关闭]app.exit');
  },
);

/** Stands between a browser and the console like the tunnel to another computer, and can cut the lines to the shell. */
async function openTunnel(port: number, [host, ownPort]: [string, number] = [TUNNEL, port]) {
  const lines = new Set<Socket>();
  let isCut = false;
  const server = createServer((socket) => {
    const upstream = connect(port, '127.0.0.1');
    socket.once('data', (head) => {
      if (!/GET \/tab\/[^/]+ /.test(String(head))) return;
      if (isCut) socket.destroy();
      else lines.add(socket);
    });
    pipeline(socket, upstream, socket, () => {});
  });
  await once(server.listen(ownPort, host), 'listening');
  onTestFinished(() => void server.close());
  return (isNowCut: boolean) => {
    isCut = isNowCut;
    for (const line of lines) line.destroy();
    lines.clear();
  };
}

test('further windows have what they missed while the tab had lost its line to the shell', async () => {
  const run = await claimRun();
  const { service } = await simulate(run);
  const { address } = await startWithoutDisplay(run);
  const cut = await openTunnel(Number(new URL(address).port));
  const page = await openInBrowser(address, `MAP 127.0.0.1 ${TUNNEL}`);
  const { click, clickEntry, until } = verbsOn(page);
  await until(`[data-sn=${B}] .enter`);
  const opened = new Promise<Page | null>((resolve) => page.once('popup', resolve));
  await click('#settings');
  // The menu may stay in this browser: it is under a debugger, which can lose the end of an animation at a new window.
  await clickEntry('Manage Companion');
  const manager = (await opened) as Page;
  const name = `[data-device=${B}]`;
  await expect.poll(() => readText(manager, name)).toContain('Stage right');

  cut(true);
  createOtherConsole(service).other('PUT node/general', { sn: B, body: { general: { name: 'Balcony' } } });
  await until('::-p-text(Balcony)');
  cut(false);
  await expect.poll(() => readText(manager, name)).toContain('Balcony');
});

test('a tunnel to the console may have another port than that', async () => {
  const run = await claimRun();
  await simulate(run);
  const { address } = await startWithoutDisplay(run);
  const { port } = new URL(address);
  const ownPort = run.ports.page + PORTS_PER_RUN - 2;
  await openTunnel(Number(port), ['127.0.0.1', ownPort]);
  const page = await openInBrowser(address.replace(port, String(ownPort)));
  await verbsOn(page).until(`[data-sn=${B}] .enter`);
});
