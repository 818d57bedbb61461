import { expect, test } from 'vitest';
import { EdgeFusionMode, EdgeSide } from '../../web/veskos/foundation/enums/screen';
import { readText, startHosted } from '../support/hostedConsole';
import { listedScreen, output } from '../support/show/screenVerbs';
import { verbsOn } from '../support/show/verbs';

const [M, N] = ['SIM30006M', 'SIM30006N'];
const WALL = 'SIM30006M-5';
const ADVANCED = EdgeFusionMode.advanced;
const BASIC = { enable: 1, mode: EdgeFusionMode.basic };
const { top, bottom, left, right } = EdgeSide;

/** Opens the third project, with its screen of projectors. */
async function openWall() {
  const { openConsole } = await startHosted();
  const { simulator, page } = await openConsole();
  simulator.desk.connect();
  await page.setViewport({ width: 1600, height: 1000 });
  const hands = verbsOn(page);
  const text = (selector: string) => expect.poll(() => readText(page, selector));
  await text('[data-sn=SIM30006A] .device-activity').toBe('Online');
  await hands.chooseFromMenu('#project', 'Open project');
  await hands.tick('PRJ3');
  await hands.click('[role=dialog] .ant-btn-primary');
  await hands.untilGone('[role=dialog]');

  async function showEdges(): Promise<void> {
    await hands.click(listedScreen(WALL));
    await hands.click('header .panel-radio button:nth-child(2)');
    await hands.until('.screen-overlap');
  }
  await text(`[data-sn=${M}] .device-activity`).toBe('Online');
  await hands.enter(M);
  await hands.goTo('/screen');
  await showEdges();

  const readShares = () =>
    [M, N].flatMap((sn) => simulator.service.state.devices[sn]?.screenList.filter(({ guid }) => guid === WALL) ?? []);
  const readOutputs = () => readShares().flatMap(({ mosaic }) => mosaic.outputs);
  return {
    ...hands,
    text,
    showEdges,
    readOutputs,
    desk: simulator.desk,
    held: (read: (share: ReturnType<typeof readShares>[number]) => unknown) =>
      expect.poll(() => readShares().map(read)),
    corners: () => expect.poll(() => readOutputs().map(({ pos }) => `${pos.x},${pos.y}`)),
  };
}

const inSection = (title: string, selector: string) => `.fenn-section:has([title="${title}"]) ${selector}`;

test('a technician blends four projectors, and later lines them up as panels with bezels', async () => {
  const wall = await openWall();
  const { page, click, drag, pointAt, press, text, until, untilGone, showEdges, readOutputs, held, corners, desk } =
    wall;
  async function enterNumber(title: string, field: string, value: number): Promise<void> {
    await click(inSection(title, `[data-field=${field}] input`));
    await press('a', 'Control');
    await page.keyboard.type(String(value));
    await page.keyboard.press('Enter');
  }

  // The columns and the rows overlap by the same width, and the picture fades out on both sides of each seam.
  await click(inSection('Edge blending', '[role=switch]'));
  await held(({ edgeFusion }) => edgeFusion).toEqual([BASIC, BASIC]);
  for (const side of ['right', 'bottom']) {
    await click(`.output-seam[data-side=${side}]`);
    await enterNumber('Overlap width', 'value', 200);
    await text('.overlap-band').toBe('200');
    await untilGone('[aria-busy=true]');
    await click(inSection('Feathering', '[role=switch]'));
    await enterNumber('Feathering', 'width', 200);
  }
  await corners().toEqual(['0,0', '0,880', '1720,0', '1720,880']);
  await expect
    .poll(() => readOutputs().map(({ feather }) => feather.map(({ type, width }) => [type, width])))
    .toEqual([
      [
        [right, 200],
        [bottom, 200],
      ],
      [
        [right, 200],
        [top, 200],
      ],
      [
        [left, 200],
        [bottom, 200],
      ],
      [
        [left, 200],
        [top, 200],
      ],
    ]);

  // In the advanced mode each output has areas of its own.
  await click(inSection('Edge blending', 'button ::-p-text(Advanced)'));
  await held(({ edgeFusion }) => edgeFusion.mode).toEqual([ADVANCED, ADVANCED]);
  await click(output(M, 105));
  await expect.poll(() => desk.read().knobs[0]?.boundTo).toBe('horizontal');
  await click(inSection('Blending area', '[role=switch]'));
  await enterNumber('Blending area', 'width', 960);
  await until('.fusion-area[aria-pressed=true][data-on=true]');
  const from = await pointAt('.fusion-area[aria-pressed=true]');
  await drag(from, [from[0] + 60, from[1]]);
  const readArea = () => readOutputs()[0]?.area[0];
  const readShown = (field: string) =>
    page.$eval(inSection('Blending area', `[data-field=${field}] input`), (input) =>
      Number((input as HTMLInputElement).value),
    );
  await expect.poll(() => readArea()?.x).toBeGreaterThan(100);
  // The last value of the drag is sent after the drop.
  await expect.poll(async () => (await readShown('x')) === readArea()?.x).toBe(true);

  const [x, y] = await page.$eval('.fusion-area[aria-pressed=false]', (area) => {
    const rect = area.getBoundingClientRect();
    return [rect.right - 12, rect.top + rect.height / 4] as const;
  });
  const before = readOutputs()[0]?.area;
  const finger = await page.touchscreen.touchStart(x, y);
  await finger.move(x - 40, y);
  await finger.end();

  // What was typed for one area stays with it when the next press is on another one.
  await click(inSection('Blending area', '[data-field=x] input'));
  await press('a', 'Control');
  await page.keyboard.type('120');
  expect(readOutputs()[0]?.area, 'a finger has moved no other area').toEqual(before);
  await page.mouse.click(x, y);
  await until('.fusion-area[aria-pressed=true][data-on=false]');
  await expect.poll(() => readOutputs()[0]?.area.map((area) => area.x)).toEqual([120, 0]);
  const moved = readArea();

  await page.reload();
  await showEdges();
  await click(output(M, 105));
  await expect.poll(() => readShown('x').catch(() => undefined)).toBe(moved?.x);
  expect([await readShown('width'), readArea()]).toEqual([960, moved]);

  // Behind the frames of panels the picture goes on, so the outputs are moved apart.
  await click(inSection('Edge blending', '[role=switch]'));
  await held(({ edgeFusion }) => edgeFusion.enable).toEqual([0, 0]);
  await click('header .panel-radio button:nth-child(1)');
  await click('[aria-label="Quick layout"]');
  await click('.quick-grid ::-p-text(2×2)');
  await corners().toEqual(['0,0', '0,1080', '1920,0', '1920,1080']);
  await click('.screen-attr .panel-radio button:nth-child(2)');
  await click('header .panel-radio button:nth-child(2)');
  await page.keyboard.press('Escape');
  await click(inSection('LCD bezel compensation', '[role=switch]'));
  await enterNumber('LCD bezel compensation', 'width', 120);
  await text('.bezel-gap').toBe('120');
  await corners().toEqual(['0,0', '0,1080', '2040,0', '2040,1080']);
  await click('header .panel-radio button:nth-child(1)');
  await text('.screen-attr .panel-radio-item-selected').toBe('Color');
});
