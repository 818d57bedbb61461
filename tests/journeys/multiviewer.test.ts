import { expect, test } from 'vitest';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import { openPage } from '../support/operator';
import { rect } from '../support/rect';
import { toolButton } from '../support/show/layerVerbs';
import { A } from '../support/showBench';

const MULTIVIEWER = `${A}-4`;
const SIZE = { width: 1920, height: 1080 };
const { PGM } = LayerSourceType;

test('an operator lays out the multiviewer, and sees the programme move in a window of it', async () => {
  const operator = await openPage('/device', { widthPx: 1600, heightPx: 1000 });
  const { page, service, simulator, text, click, goTo } = operator;
  const { locateWindow, holdSource, dropSource, typeLayerField } = operator;
  const device = () => service.state.devices[A];
  const listWindows = () =>
    device()
      ?.layerList.filter(({ layerIdObj }) => layerIdObj.screenGuid === MULTIVIEWER)
      .sort((a, b) => a.window.y - b.window.y || a.window.x - b.window.x);
  const windows = () => expect.poll(() => listWindows()?.map(({ window }) => window));

  await goTo('/mvr');
  const at = await locateWindow(MULTIVIEWER, 'PGM', SIZE);
  const template = (name: string) => `.mvr-templates ${toolButton(`Apply layout ${name}`)}`;
  await click(template('2×2'));
  await windows().toEqual([
    rect(0, 0, 960, 540),
    rect(960, 0, 960, 540),
    rect(0, 540, 960, 540),
    rect(960, 540, 960, 540),
  ]);
  await click(template('1×2'));
  await windows().toEqual([rect(0, 0, 960, 1080), rect(960, 0, 960, 1080)]);

  // The programme comes from the second tab, and goes into the left window.
  await click('.source-library [role=tab][title=Screen]');
  await dropSource(A, 'Left wing', at(400, 500));
  await expect.poll(() => listWindows()?.[0]?.source.general).toMatchObject({ sourceType: PGM, sourceId: 2 });
  // Along the lower edge of each simulated input a dot runs.
  const [x, y] = at(150, 940);
  const clip = { x, y, width: 240, height: 30 };
  const look = async () => Buffer.from(await page.screenshot({ clip, optimizeForSpeed: true })).toString('base64');
  const before = await look();
  await expect.poll(look).not.toBe(before);

  // A window that would lie over another one goes back, and the field says why.
  await page.mouse.click(...at(1400, 500));
  await typeLayerField('width', '480');
  await windows().toEqual([rect(0, 0, 960, 1080), rect(960, 0, 480, 1080)]);
  await typeLayerField('x', '500');
  await text('.toast').toContain('overlapped');
  await expect.poll(() => page.$eval('input#layer-x', ({ value }) => value)).toBe('960');

  await click('.source-library [role=tab][title=Input]');
  await holdSource(A, 'Camera 1', at(1500, 900));
  await page.mouse.move(...at(1430, 300), { steps: 3 });
  await page.mouse.up();
  await holdSource(A, 'Speaker close-up', at(1600, 100), false);
  await page.mouse.up();

  // The desk's knobs follow the same rules as the fields.
  simulator.desk.connect();
  await page.mouse.click(...at(1400, 500));
  await expect
    .poll(() => {
      simulator.desk.turnKnob(1, 1);
      return listWindows()?.at(-1)?.window.x;
    })
    .toBeGreaterThan(960);
});
