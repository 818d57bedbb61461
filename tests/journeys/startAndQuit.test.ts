import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, cpSync, existsSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { describe, expect, onTestFinished, test } from 'vitest';
import { MAX_PORT_ATTEMPTS } from '../../utils/staticResourceServer/pagePorts';
import { claimRun, holdPort, type TestRun, writeFiles } from '../support/isolatedRun';
import {
  allowAttaching,
  attach,
  findConsolePage,
  findPage,
  getWindowMode,
  listProcesses,
  listWindows,
  startConsole,
} from '../support/runningConsole';
import { readShellLog } from '../support/shellInProcess';
import { handsOn } from '../support/show/hands';

const isInstalled = (program: string) => spawnSync('which', [program]).status === 0;
const readNames = (page: Page) => page.$$eval('[data-sn] .name', (names) => names.map((name) => name.textContent));
/** Gives the process id of the browser's main process. */
const findBrowser = (run: TestRun) =>
  listProcesses(run).find(({ command }) => command.includes('--no-startup-window'))?.pid as number;
/** Counts the starts by the end of the splash, for whatever reason: on a busy machine that is not always the same. */
const countStarts = (run: TestRun) => readShellLog(run).split('[splash] dismiss:').length - 1;

/** Starts a display with a window manager, on which the windows are real ones. */
async function startDesktop(): Promise<NodeJS.ProcessEnv> {
  const server = spawn('Xvfb', ['-displayfd', '1', '-screen', '0', '1920x1080x24'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  onTestFinished(() => void server.kill());
  const DISPLAY = `:${String((await once(server.stdout, 'data'))[0]).trim()}`;
  const manager = spawn('openbox', ['--startup', 'echo ready'], {
    env: { ...process.env, DISPLAY },
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  onTestFinished(() => void manager.kill());
  await once(manager.stdout, 'data');
  return { DISPLAY, WAYLAND_DISPLAY: undefined, VESKO_HEADLESS: '0' };
}

describe.runIf(process.platform === 'linux')('npm start', () => {
  test.for(['headless', 'on a desktop'])(
    'shows the devices, comes forward for a second launch and leaves nothing behind: %s',
    async (where, { skip }) => {
      const isOnDesktop = where === 'on a desktop';
      skip(isOnDesktop && !(isInstalled('Xvfb') && isInstalled('openbox')), 'needs Xvfb and openbox');
      const env = isOnDesktop ? await startDesktop() : {};
      const run = await claimRun();
      allowAttaching(run);
      const own = { 'temp/vesko-ec/chromium-disk-cache/page': 'x', 'temp/vesko-ec/upgrade/stale.bin': 'x' };
      writeFiles(run.folder, { ...own, 'temp/neighbour.txt': 'x' });

      const first = startConsole(run, { env });
      const browser = await attach(run);
      const page = await findConsolePage(browser);
      await expect.poll(() => readNames(page)).toEqual(['Stage left', 'Stage right', 'Side wall', 'Front of house']);
      await expect
        .poll(() => listWindows(browser))
        .toEqual([`http://127.0.0.1:${run.ports.page}/web/veskos/index.html#/device`]);
      await expect.poll(() => getWindowMode(page)).toBe('maximized');
      if (isOnDesktop)
        expect(await page.evaluate(() => outerHeight - innerHeight), 'room for tabs and address bar').toBeLessThan(40);
      expect(existsSync(join(run.folder, 'temp/vesko-ec/upgrade'))).toBe(false);
      expect(existsSync(join(run.folder, 'temp/neighbour.txt'))).toBe(true);
      await expect.poll(() => readShellLog(run)).toMatch(/cache warm finished: ([1-9]\d*)\/\1, failed: 0/);

      await page.evaluate(() => window.desktopBridge?.winMin());
      await expect.poll(() => getWindowMode(page)).toBe('minimized');
      const second = startConsole(run, { env });
      expect(await second.exited).toBe(0);
      expect(second.output()).toContain('already running');
      expect(second.output()).not.toMatch(/Building|Installing/);
      await expect.poll(() => readShellLog(run)).toContain('完整激活完成, visible=true');
      expect(await getWindowMode(page)).not.toBe('minimized');
      expect(listWindows(browser)).toHaveLength(1);

      expect(listProcesses(run).length).toBeGreaterThan(3);
      // The desktop's own button asks as the page's does.
      await page.close({ runBeforeUnload: true });
      const { click, untilGone } = handsOn(page);
      await click('.fenn-confirm-modal button:not(.ant-btn-dangerous)');
      await untilGone('.fenn-confirm-modal');
      await page.close();
      expect(await first.exited).toBe(0);
      await expect.poll(() => listProcesses(run)).toEqual([]);
      expect(readShellLog(run)).not.toContain('[ERROR]');
    },
  );

  test.for(['Ctrl+C', 'killed launcher', 'killed shell', 'killed browser'] as const)(
    'leaves no process behind after %s',
    async (ending) => {
      const run = await claimRun();
      const running = startConsole(run);
      await expect.poll(() => countStarts(run)).toBe(1);

      const marks = {
        'killed launcher': /^\S*node\0scripts\/start/,
        'killed shell': /app\.mjs/,
        'killed browser': /--no-startup-window/,
      };
      if (ending === 'Ctrl+C') running.signal('SIGINT');
      else
        process.kill(listProcesses(run).find(({ command }) => marks[ending].test(command))?.pid as number, 'SIGKILL');

      await running.exited;
      await expect.poll(() => listProcesses(run)).toEqual([]);
      if (ending !== 'killed shell') expect(readShellLog(run)).toContain('[软件关闭]app.exit');
    },
  );

  test('a console that keeps crashing is relaunched three times; then it says so and ends', async () => {
    const run = await claimRun();
    allowAttaching(run);
    const running = startConsole(run);

    for (let crash = 1; crash <= 4; crash++) {
      await expect.poll(() => countStarts(run)).toBe(crash);
      const page = await findConsolePage(await attach(run));
      if (crash === 1) {
        process.kill(findBrowser(run), 'SIGSEGV');
        continue;
      }
      page.on('error', () => {});
      (await page.createCDPSession()).send('Page.crash').catch(() => {});
    }
    expect(await running.exited).toBe(1);
    expect(running.output()).toContain('The console keeps crashing');
    const crashFiles = readdirSync(join(run.folder, 'data/Vesko/log/vesko-ec/crash'), { recursive: true });
    expect(crashFiles).toContainEqual(expect.stringMatching(/\.dmp$/));
    // The simulated devices were not restarted with any relaunch.
    expect(running.output().match(/devices are simulated/g)).toHaveLength(1);
    await expect.poll(() => listProcesses(run)).toEqual([]);
  });

  test('with all page ports taken it says so and ends', async () => {
    const run = await claimRun();
    for (let offset = 0; offset < MAX_PORT_ATTEMPTS; offset++) await holdPort(run.ports.page + offset);
    const running = startConsole(run);
    expect(await running.exited).toBe(1);
    expect(running.output()).toContain('Please close the programs that have their ports, and start again.');
    expect(running.output()).not.toMatch(/\p{Script=Han}/u);
  });

  test('without a browser it says what to install', async () => {
    const running = startConsole(await claimRun(), { env: { VESKO_BROWSER: '/nowhere/chromium' } });
    expect(await running.exited).toBe(1);
    expect(running.output()).toContain('There is no program /nowhere/chromium. Please install Chromium');
  });

  test.for([
    ['damaged', (file: string) => writeFileSync(file, '{"configData":"AAAA"}'), '解密操作失败'],
    ['missing', rmSync, '配置文件不存在'],
  ] as const)('a %s configuration ends the shell with the reason', async ([, spoil, reason]) => {
    const run = await claimRun();
    cpSync('dist/resources', join(run.folder, 'resources'), { recursive: true });
    spoil(join(run.folder, 'resources/config.json'));
    const running = startConsole(run, { command: `node ${run.folder}/resources/app/app/app.mjs` });
    expect(await running.exited).toBe(1);
    expect(running.output()).toMatch(new RegExp(`configuration is missing or damaged.*${reason}`));
  });

  test.runIf(process.getuid?.() === 0)('a user of the machine can start what another one has built', async () => {
    const run = await claimRun();
    cpSync('dist/resources', join(run.folder, 'resources'), { recursive: true });
    chmodSync(run.folder, 0o777);
    const asNobody = 'setpriv --reuid=65534 --regid=65534 --clear-groups';
    const { output } = startConsole(run, {
      command: `exec ${asNobody} node ${run.folder}/resources/app/app/app.mjs`,
      env: { DISPLAY: undefined, WAYLAND_DISPLAY: undefined, VESKO_HEADLESS: undefined },
    });
    await expect.poll(output).toContain('Open http');
  });

  test('a hardware console plays its boot animation until the service answers', async () => {
    const run = await claimRun();
    allowAttaching(run);
    cpSync('dist/resources', join(run.folder, 'resources'), { recursive: true });
    rmSync(join(run.folder, 'resources/config.json'));
    const app = { appName: 'tintaflux', runtime: 'orlanpro', productName: 'Vesko' };
    writeFiles(run.folder, { 'resources/app/config.json': JSON.stringify({ app, tintaflux: { beat: true } }) });
    startConsole(run, { command: `node ${run.folder}/resources/app/app/app.mjs` });

    const page = await findPage(await attach(run), '/shell-static/index.html', 'canvas[width="1280"]');
    expect(await page.$eval('video', (video) => video.src)).toMatch(/\/orlanpro_animation\.mp4$/);
    const isDrawn = () =>
      page.$eval('canvas', (canvas) =>
        canvas
          .getContext('2d')
          ?.getImageData(0, 330, 1280, 1)
          .data.some((value, at) => at % 4 === 0 && value > 200),
      );
    await expect.poll(isDrawn).toBe(true);
    await expect.poll(() => getWindowMode(page)).toBe('fullscreen');
  });
});
