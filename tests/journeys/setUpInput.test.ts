import { execFileSync, spawnSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { SubcardOnlineState } from '../../web/veskos/foundation/enums/cards';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openCanvasPage, SLIDES_COLOUR } from '../support/canvasPage';
import { startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { createOtherConsole } from '../support/otherConsole';
import type { Spot } from '../support/show/hands';
import { A, MAIN } from '../support/showBench';

const DROPDOWN = '.ant-select-dropdown:not(.ant-select-dropdown-hidden)';
const TIMING = '.fenn-section:has([data-field="choice.select"])';
const [LAPTOP, SERVER, GUEST] = [3, 7, 10];
/** A layer in the preview, over another one. */
const INSET = 98305;
/** The colour of the wall behind the guest. */
const GREEN = [26, 204, 51];

/** Opens the inputs of a device, on a desktop whose dialogs choose the file `path`. */
async function openInputs() {
  const folder = makeFolder();
  const choice = { path: '', proposed: '' };
  const { openConsole } = await startHosted({
    dialogs: {
      showOpenDialog: async () => [choice.path],
      async showSaveDialog({ defaultPath = '' }) {
        choice.proposed = defaultPath;
        return choice.path;
      },
    },
  });
  const { simulator, page } = await openConsole();
  await page.setViewport({ width: 1600, height: 1000 });
  const operator = operate(page);
  const { click, text } = operator;
  await text(`[data-sn=${A}] .device-activity`).toBe('Online');
  await operator.enter(A);
  await click('[data-tester--id=device-home-inputs]');

  async function choose(field: string, option: string): Promise<void> {
    await click(`[data-field="${field}"] .ant-select`);
    await click(`${DROPDOWN} .ant-select-item-option[title="${option}"]`);
    await operator.untilGone(DROPDOWN);
  }
  async function fill(field: string, value: number): Promise<void> {
    await page.locator(`[data-field="${field}"] input`).click({ count: 3 });
    await page.keyboard.type(String(value));
    await page.keyboard.press('Tab');
  }
  const other = createOtherConsole(simulator.service);
  return {
    ...operator,
    ...other,
    service: simulator.service,
    choice,
    folder,
    choose,
    fill,
    openTab: async (interfaceId: number, tab: string) => {
      await click(`.interface-card[data-interface="${interfaceId}"]`);
      await click(`.attribute-panel [data-tester--id="${tab}"]`);
    },
    /** Presses Apply for an input on air. It can be used once something differs from what the input has. */
    async apply(): Promise<void> {
      await click(`${TIMING} .ant-btn-primary:enabled`);
      await click('.fenn-confirm-modal .ant-btn-primary');
      await operator.until(`${TIMING} .ant-btn-primary:disabled`);
      // A press would still land on the question while that fades.
      await operator.untilGone('.fenn-confirm-modal');
    },
    async exportTo(name: string): Promise<string> {
      choice.path = join(folder, name);
      await click('[data-edid=export]');
      await text('body').toContain(`File name: ${name}`);
      return choice.path;
    },
    readInput: (id: number) => other.device(A).interfaceList.find(({ interfaceId }) => interfaceId === id),
  };
}

test('an input gets a timing of its own, and its EDID gives another input the same; a damaged file changes nothing', async () => {
  const { service, choice, folder, click, text, until, untilGone, choose, fill, openTab, apply, exportTo, readInput } =
    await openInputs();
  await openTab(LAPTOP, 'EDID');
  await choose('choice.select', 'Custom');
  await fill('choice.thumbTiming.width', 1600);
  await fill('choice.thumbTiming.height', 900);
  // The audience sees this input.
  const wanted = { width: 1600, height: 900, frame: 60 };
  await click(`${TIMING} .ant-btn-primary:enabled`);
  await click('.fenn-confirm-modal .ant-btn-default');
  await untilGone('.fenn-confirm-modal');
  expect(readInput(LAPTOP)?.presetThumbTiming).not.toMatchObject(wanted);
  await apply();
  await expect.poll(() => readInput(LAPTOP)?.presetThumbTiming).toMatchObject(wanted);
  const whole = readFileSync(await exportTo('laptop.bin'));
  expect(choice.proposed).toContain('Presenter laptop_HDMI 2.0.bin');

  service.faults.add({ kind: 'refusal', code: ReplyCode.badParameter, endpoint: 'GET interface/edid-file', times: 1 });
  choice.path = join(folder, 'refused.bin');
  await click('[data-edid=export]');
  await text('body').toContain('Export failed.');
  expect(readdirSync(folder)).toEqual(['laptop.bin']);

  await openTab(SERVER, 'EDID');
  const before = readInput(SERVER)?.presetTiming;
  const wrongSum = Uint8Array.from(whole, (byte, at) => (at === 60 ? byte ^ 1 : byte));
  for (const [name, bytes] of Object.entries({ empty: '', short: whole.subarray(0, 100), wrongSum })) {
    choice.path = join(folder, `${name}.bin`);
    writeFileSync(choice.path, bytes);
    await click('[data-edid=import]:enabled');
    await text('body').toContain('Failed to import.');
    expect(readInput(SERVER)?.presetTiming, name).toEqual(before);
  }
  choice.path = join(folder, 'laptop.bin');
  await click('[data-edid=import]:enabled');
  await text('body').toContain('Imported successfully.');
  expect(readInput(SERVER)?.actualThumbTiming).toMatchObject(wanted);
  await text(`.interface-card[data-interface="${SERVER}"]`).toContain('1600 × 900 · 60 Hz');

  service.cause(A, 'condition', { online: 0 });
  await until('[data-edid=import][title*=offline]:disabled');
  service.cause(A, 'condition', { online: 1 });
  await until('[data-edid=import]:enabled');
  const slotId = readInput(SERVER)?.slotId ?? 0;
  service.cause(A, 'card', { slotId, online: SubcardOnlineState.pullOut });
  await text('.attribute-panel').toContain('Choose a card or a connector');
});

test('the green of an input is picked and tuned by a knob, and what lies behind the layer appears', async () => {
  const page = await openCanvasPage({ widthPx: 1600, heightPx: 900 });
  const { service, simulator, other, device, click, pointAt, locateWindow, readColour, goTo, until } = page;
  const { desk } = simulator;
  service.faults.clear();
  desk.connect();
  other('PUT layers/source', {
    sn: A,
    body: [{ layerId: INSET, source: { general: { sourceId: GUEST, sourceType: LayerSourceType.input } } }],
  });
  const preview = await locateWindow(MAIN, 'PVW', { width: 3840, height: 1080 });
  const distance = async (spot: Spot, colour: readonly number[]) =>
    Math.hypot(...(await readColour(spot)).map((value, at) => value - (colour[at] ?? 0)));
  /** A place on the guest's green wall. */
  const wall = preview(1700, 700);
  await expect.poll(() => distance(wall, GREEN)).toBeLessThan(14);

  await goTo('/device');
  await click('[data-tester--id=device-home-inputs]');
  await click(`.interface-card[data-interface="${GUEST}"]`);
  await click('.attribute-panel [data-tester--id=device-attribute-cutout]');
  await click('.attribute-sections [role=switch]');
  await click('.key-picker .ant-btn:enabled');
  await until('.source-view[data-picking=true]');
  await page.page.mouse.click(...(await pointAt('.source-view', 0.95, 0.1)));
  const readKey = () => device(A).interfaceList.find(({ interfaceId }) => interfaceId === GUEST)?.cutout;
  await expect
    .poll(readKey)
    .toMatchObject({ enable: 1, cursor: { enable: 0 }, hue: { color: { R: 26, G: 204, B: 51 } } });

  await expect.poll(() => desk.read().knobs[0]?.boundTo).toBe('hueRamp');
  const before = readKey()?.hue.hueRamp ?? 0;
  for (let step = 0; step < 5; step++) desk.turnKnob(1, 1);
  await expect.poll(() => readKey()?.hue.hueRamp).toBe(before + 5);

  await goTo('/editor');
  await expect.poll(() => distance(wall, SLIDES_COLOUR)).toBeLessThan(14);
});

const isInstalled = (command: string) => spawnSync('which', [command]).status === 0;

test('a standard tool finds each exported EDID sound, with the timing that was set', async ({ skip }) => {
  skip(!isInstalled('edid-decode'), 'needs edid-decode');
  const { choose, fill, click, openTab, apply, exportTo } = await openInputs();
  await openTab(LAPTOP, 'EDID');
  async function exportAndDecode(name: string): Promise<string> {
    await apply();
    const path = await exportTo(`${name}.bin`);
    return execFileSync('edid-decode', ['--check', path], { encoding: 'utf8' }).replaceAll(/\s+/g, ' ');
  }

  await choose('choice.resolution', '1280 × 720');
  const progressive = await exportAndDecode('progressive');
  expect(progressive).toContain('EDID conformity: PASS');
  expect(progressive).toContain('1280x720 60.000000 Hz');
  expect(progressive).toContain('Hfront 110 Hsync 40 Hback 220 Hpol P Vfront 5 Vsync 5 Vback 20 Vpol P');

  await choose('choice.resolution', '1920 × 1080i');
  const interlaced = await exportAndDecode('interlaced');
  expect(interlaced).toContain('EDID conformity: PASS');
  expect(interlaced).toContain('1920x1080i 60.000000 Hz');
  expect(interlaced).toContain('Hfront 88 Hsync 44 Hback 148 Hpol P Vfront 4 Vsync 5 Vback 13 Vpol P');

  await choose('choice.select', 'Advanced');
  await click('[data-field="choice.timing.interlaced"] button');
  await fill('choice.timing.horizontal.frontPorch', 100);
  await click('[data-field="choice.timing.vertical.syncPolarity"] button');
  const custom = await exportAndDecode('custom');
  expect(custom).toContain('EDID conformity: PASS');
  expect(custom).toContain('1920x1080 60.000000 Hz');
  expect(custom).toContain('Hfront 100 Hsync 44 Hback 136 Hpol P Vfront 4 Vsync 5 Vback 36 Vpol N');
});
