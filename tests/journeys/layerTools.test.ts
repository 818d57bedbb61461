import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { openCanvasPage } from '../support/canvasPage';
import { rect } from '../support/rect';
import { listedLayer, toolButton } from '../support/show/layerVerbs';
import { A } from '../support/showBench';

test('an operator places a layer by numbers, menus and keys', async () => {
  const { page, service, simulator, untilSwitchable, click, untilGone, press, selectLayer, typeLayerField } =
    await openCanvasPage();
  const findHeld = (name: string) => service.state.devices[A]?.layerList.find(({ general }) => general.name === name);
  const presenter = () => expect.poll(() => findHeld('Presenter')?.window);
  const field = (name: string) => expect.poll(() => page.$eval(`input#layer-${name}`, ({ value }) => value));

  // After a click in the list or on a tool, the arrows still move the layer.
  await selectLayer(A, 2);
  await page.keyboard.press('ArrowRight');
  await presenter().toEqual(rect(1241, 680, 480, 270));
  await click(toolButton('Lock aspect ratio'));
  await page.waitForSelector(`${toolButton('Lock aspect ratio')}[aria-pressed=true]`);
  await page.keyboard.press('ArrowLeft');
  await presenter().toEqual(rect(1240, 680, 480, 270));

  // A locked shape follows the typed width, and a refused number leaves the field again.
  await typeLayerField('width', '640');
  await presenter().toEqual(rect(1240, 680, 640, 360));
  await field('height').toBe('360');
  service.faults.add({ kind: 'refusal', code: ReplyCode.badParameter, endpoint: 'PUT layers/window', times: 1 });
  await typeLayerField('x', '5');
  await page.waitForSelector('.toast[data-kind=error]');
  await field('x').toBe('1240');

  // In a field, the page's keys only edit the text. What is typed and not entered must never reach the next layer.
  await page.focus('#layer-y');
  await page.keyboard.press('Delete');
  await page.keyboard.type('7');
  await page.$eval(listedLayer(A, 1), (row) => (row as HTMLElement).click());
  await field('y').toBe('90');
  await selectLayer(A, 2);
  await page.focus('#layer-y');
  await page.keyboard.press('ArrowUp');
  await presenter().toEqual(rect(1240, 681, 640, 360));
  expect(findHeld('Keynote')?.window).toEqual(rect(160, 90, 1600, 900));

  await click(toolButton('Align'));
  await page.waitForSelector('[role=menuitem]:focus');
  await page.keyboard.press('Enter');
  await presenter().toEqual(rect(1240, 0, 640, 360));
  await untilGone('[role=menu]');
  await page.keyboard.press('ArrowDown');
  await presenter().toEqual(rect(1240, 1, 640, 360));
  await press('z', 'Control');
  await presenter().toEqual(rect(1240, 0, 640, 360));
  await press('z', 'Control');
  await presenter().toEqual(rect(1240, 681, 640, 360));
  await press('y', 'Control');
  await presenter().toEqual(rect(1240, 0, 640, 360));

  await click('#layer-aspect');
  await click('.ant-select-item-option[title="1:1"]');
  await presenter().toEqual(rect(1240, 0, 640, 640));
  await untilGone('#layer-aspect:focus');
  await press('z', 'Control');
  await presenter().toEqual(rect(1240, 0, 640, 360));

  // Undo means a text only while that is being typed, and else the layer.
  await page.focus('#layer-x');
  await page.keyboard.type('900');
  await page.keyboard.press('Tab');
  await presenter().toEqual(rect(900, 0, 640, 360));
  await press('z', 'Control');
  await presenter().toEqual(rect(1240, 0, 640, 360));
  await field('x').toBe('1240');
  await page.keyboard.type('7');
  await press('z', 'Control');
  await field('y').toBe('0');
  await presenter().toEqual(rect(1240, 0, 640, 360));

  await click(toolButton('Lock layer'));
  await page.waitForSelector(`${toolButton('Delete')}[disabled][title*=locked]`);
  await click(toolButton('Lock layer'));
  await page.waitForSelector('#layer-x:enabled');

  // While the question is open, the Delete key does nothing.
  await click(toolButton('Clear'));
  await page.waitForSelector('.action-dialog', { visible: true });
  await page.keyboard.press('Delete');
  await click('.action-dialog .ant-modal-footer button:first-child');
  await untilGone('.action-dialog');
  expect(findHeld('Presenter')).toBeDefined();

  // A question that was asked about one look is not answered for the next.
  await click(toolButton('Clear'));
  await page.waitForSelector('.action-dialog', { visible: true });
  for (const sceneType of [RegionFlag.PGM, RegionFlag.PVW]) {
    simulator.desk.press('functions', 'CUT');
    await expect.poll(() => findHeld('Presenter')?.layerIdObj.sceneType).toBe(sceneType);
    await untilGone('.action-dialog');
    await untilSwitchable();
  }
  await click(listedLayer(A, 2));
  await page.keyboard.press('Delete');
  await presenter().toBeUndefined();
  expect(findHeld('Keynote')).toBeDefined();
  await click(toolButton('Clear'));
  await click('.action-dialog .ant-btn-dangerous');
  await expect.poll(() => findHeld('Keynote')).toBeUndefined();
  expect(findHeld('Audience')).toBeDefined();
});
