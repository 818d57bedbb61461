import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { connector, output } from '../support/show/screenVerbs';
import { A, B } from '../support/showBench';

test('an operator lays out the outputs of a screen over two devices', async () => {
  const { page, service, click, text, untilGone, pointAt, drag, press, holdConnector, dropConnector } =
    await openPage('/screen');
  const { mouse, keyboard } = page;

  const readOutputs = (sn: string) => service.state.devices[sn]?.screenList[0]?.mosaic.outputs ?? [];
  const stored = (sn: string) =>
    expect.poll(() => readOutputs(sn).map(({ interfaceId, pos }) => `${interfaceId} at ${pos.x},${pos.y}`));

  // A connector that cannot be dropped is red, with the reason. A free one joins the output above it.
  await holdConnector(A, 101, await pointAt(output(B, 101)));
  await text('.connector-drag-box[data-allowed=false]').toContain('already on this screen');
  await keyboard.press('Escape');
  await mouse.up();
  await dropConnector(A, 103, await pointAt(output(A, 101), 0.6, 1.3));
  await stored(A).toEqual(['101 at 0,0', '103 at 0,1080']);
  await text(connector(A, 103)).toContain('Main');

  // Ctrl+F fits the view again. A drag snaps, the arrow keys move by one pixel, and a handle crops.
  await mouse.wheel({ deltaY: -2000 });
  await expect.poll(async () => (await pointAt(output(A, 101)))[1]).toBeLessThan(0);
  await press('f', 'Control');
  await expect.poll(async () => (await pointAt(output(A, 101)))[1]).toBeGreaterThan(0);
  await drag(await pointAt(output(A, 103)), await pointAt(output(B, 101), 0.51, 1.51));
  await keyboard.press('ArrowDown');
  await stored(A).toEqual(['101 at 0,0', '103 at 1920,1081']);
  await drag(await pointAt('[data-handle=e]'), await pointAt(output(A, 103), 0.5));
  await expect.poll(() => readOutputs(A)[1]?.crop.width).toBe(960);

  // With the space bar a drag moves only the view, and the selection stays.
  const [x, y] = await pointAt(output(A, 103));
  await keyboard.down(' ');
  await drag([x, y], [x + 30, y]);
  await keyboard.up(' ');
  await expect.poll(() => pointAt(output(A, 103))).toEqual([x + 30, y]);
  await page.waitForSelector(`${output(A, 103)}[data-selected=true]`);
  await stored(A).toEqual(['101 at 0,0', '103 at 1920,1081']);

  // A refused move is undone, and the operator is told.
  await untilGone('[aria-busy=true]');
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
  await drag(await pointAt(output(B, 101)), await pointAt(output(A, 101), 0.5, 1.5));
  await text('.toast').toContain('8210');
  await text(output(B, 101)).toContain('X 1920, Y 0');

  // The rubber band takes the two outputs on the right, and the toolbar acts on those.
  await drag(await pointAt(output(A, 103), 1.5, 0.9), await pointAt(output(B, 101), 0.2));
  await click('[aria-label="Align Top"]');
  await stored(A).toEqual(['101 at 0,0', '103 at 1920,0']);
  await click('[aria-label="Quick layout"]');
  await click('.quick-grid ::-p-text(2×2)');
  await text('.screen-wrap-actived header').toContain('× 2160');
  await untilGone('.quick-grid');
  await untilGone('[aria-busy=true]');
  // After a click on a tool, the arrows still move the outputs.
  const readCorner = () => readOutputs(A)[1]?.pos;
  const { x: left, y: upper } = readCorner() ?? expect.unreachable();
  await keyboard.press('ArrowRight');
  await expect.poll(readCorner).toMatchObject({ x: left + 1, y: upper });
  await keyboard.press('ArrowLeft');
  await expect.poll(readCorner).toMatchObject({ x: left, y: upper });

  // A connector of another screen replaces an output after the question.
  await holdConnector(B, 102, await pointAt(output(A, 101)));
  await mouse.up();
  await text('.modal-content-desc').toContain('Right wing');
  await click('#deleteModal-ok');
  await text('.modal-content-desc').toContain('the audience loses this part of Main');
  await click('#deleteModal-ok');
  await stored(B).toContain('102 at 0,0');
  await click('.delete-output');
  await text('.modal-content-desc').toContain('the audience loses this part of Main');
  await click('#deleteModal-ok');
  await stored(B).toHaveLength(1);
  await page.waitForSelector(`${connector(B, 102)}[data-use=free]`);

  service.cause(B, 'card', { slotId: 6, online: 0 });
  await page.waitForSelector(`${output(B, 101)}[data-missing=true]`);

  // One device that is away bars nothing on the other one. Without both of them, nothing can be laid out.
  service.cause(B, 'condition', { online: 0 });
  const top = readOutputs(A)[0]?.pos.y ?? expect.unreachable();
  await mouse.click(...(await pointAt(output(A, 103))));
  await page.waitForSelector(`${output(A, 103)}[data-selected=true]`);
  await keyboard.press('ArrowDown');
  await expect.poll(() => readOutputs(A)[0]?.pos.y).toBe(top + 1);
  service.cause(A, 'condition', { online: 0 });
  await text('.edit-obstacle').toContain('offline');
});

test('an empty screen is drawn as one, and becomes a true screen with the first connector', async () => {
  const { service, text, chooseFromMenu, dropConnector } = await openPage('/screen');
  await chooseFromMenu('.screen-list [aria-label="Add screen"]', 'Add empty screen');
  await text('.screen-wrap-actived .empty-tips').toContain('Drag an output connector here');
  await dropConnector(B, 103);
  await text('.screen-wrap-actived header').toContain('1920 × 1080');
  expect(service.state.devices[B]?.screenList.at(-1)).toMatchObject({ name: 'Screen 1', snList: [B] });
});
