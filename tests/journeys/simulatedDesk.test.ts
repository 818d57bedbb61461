import { expect, onTestFinished, test, vi } from 'vitest';
import type { Simulator } from '../../simulator/startSimulator';
import { FuncCommandCode, ScreenCommandCode } from '../../web/veskos/foundation/enums/commands';
import { ControlKind } from '../../web/veskos/foundation/enums/desk';
import { DataChangeCommandTag } from '../../web/veskos/foundation/enums/messages';
import { DESK_SNAPSHOT } from '../support/deskSnapshot';
import { readText } from '../support/hostedConsole';
import { claimRun, simulate } from '../support/isolatedRun';
import { launchBrowser } from '../support/launchBrowser';

const ask = ({ httpUrl }: Simulator, method: string, path: string, body: object) =>
  fetch(`${httpUrl}/vesko/v1/vexhub/video-station/${path}`, { method, body: JSON.stringify(body) });

test('the desk page lights up, is worked by mouse and keyboard, and outlasts its simulator', async () => {
  const run = await claimRun();
  const simulator = await simulate(run);
  const broadcast = vi.spyOn(simulator.sockets, 'broadcast');
  const readReports = () => broadcast.mock.calls.map(([{ body }]) => body);
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  const errors: unknown[] = [];
  page.on('pageerror', (error) => errors.push(error));
  page.on('console', (line) => line.type() === 'error' && errors.push(line.text()));
  await page.setViewport({ width: 1280, height: 720 });
  await page.goto(simulator.deskUrl);
  const readLit = () => page.$$eval('.key:not([aria-pressed=false])', (keys) => keys.map((key) => key.ariaLabel));

  await expect.poll(() => readText(page, '#notice')).toContain('The desk is dark');
  await page.click('#connect');
  await expect.poll(readReports).toMatchObject([{ command: DataChangeCommandTag.miniConsoleReady }]);

  await ask(simulator, 'POST', 'midi/binding', { attributes: [{ unique: 'width', type: ControlKind.knob, index: 1 }] });
  await ask(simulator, 'PUT', 'data-change', DESK_SNAPSHOT);
  await expect
    .poll(readLit)
    .toEqual(['Main, PVW', 'Speaker', 'Camera', 'Opening, PVW, PGM', 'Keynote, PVW', 'SWAP', 'FREEZE, mixed']);
  expect(await readText(page, '#notice')).toBe('');

  // A snapshot that arrives during a click, or between two key strokes, must not spoil the click or take the focus.
  broadcast.mockClear();
  await page.hover('[title=TAKE]');
  await page.mouse.down();
  await ask(simulator, 'PUT', 'data-change', DESK_SNAPSHOT);
  await expect.poll(() => readText(page, '#snapshots')).toMatch(/^Snapshot 2 at \d\d:\d\d:\d\d$/);
  await page.mouse.up();
  await page.focus('#connect');
  for (const key of ['Tab', 'ArrowRight', 'ArrowRight'] as const) await page.keyboard.press(key);
  await ask(simulator, 'PUT', 'data-change', DESK_SNAPSHOT);
  await expect.poll(() => readText(page, '#snapshots')).toContain('Snapshot 3');
  // The second event is the repeat of a held key.
  await page.keyboard.down('Enter');
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await page.click('[aria-label="Knob 2 left"]');
  await page.focus('[aria-label=T-bar]');
  for (const key of ['ArrowUp', 'ArrowUp', 'End', 'ArrowDown'] as const) await page.keyboard.press(key);
  await expect
    .poll(readReports)
    .toMatchObject([
      { command: FuncCommandCode.take },
      { command: ScreenCommandCode.screenSelect, payload: { uid: 'side' } },
      { unique: 'width', value: -1 },
      ...[1, 2, 100, 1].map((percent) => ({ percent })),
    ]);
  expect(errors).toEqual([]);

  await simulator.stop();
  await expect.poll(() => readText(page, '#notice')).toContain('does not answer');
  await simulate(run);
  await expect.poll(() => readText(page, '#notice')).toContain('The desk is dark');
  expect(await readLit()).toEqual([]);
});

test('a knob that is dragged reports how far and how fast it turns', async () => {
  const simulator = await simulate(await claimRun());
  const broadcast = vi.spyOn(simulator.sockets, 'broadcast');
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  await page.setViewport({ width: 1280, height: 720 });
  await page.goto(simulator.deskUrl);
  await ask(simulator, 'POST', 'midi/binding', { attributes: [{ unique: 'width', type: ControlKind.knob, index: 1 }] });
  const dial = await page.waitForSelector('main:not([inert]) #knobs > :nth-child(2) .dial');
  const box = (await dial?.boundingBox()) ?? expect.unreachable();
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];

  // The mouse turns the knob a quarter to the right, from the top over the corner.
  await page.mouse.move(x, y - 20);
  await page.mouse.down();
  await page.mouse.move(x + 20, y - 20);
  await page.mouse.move(x + 20, y);
  await page.mouse.up();
  const readMoves = () => broadcast.mock.calls.map(([{ body }]) => body as { value: number; frameValue: number });
  const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0);
  await expect.poll(() => sum(readMoves().map(({ value }) => value))).toBeCloseTo(0.25);
  expect(sum(readMoves().map(({ frameValue }) => frameValue))).toBeCloseTo(6);
});
