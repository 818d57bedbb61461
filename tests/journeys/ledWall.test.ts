import { expect, test } from 'vitest';
import { openPage } from '../support/operator';
import { DIALOG, DIALOG_OK } from '../support/show/screenVerbs';

const [SENDER, PARTNER] = ['SIM25116L', 'SIM25116K'];

/** Opens the project of the LED workshop, on the page of its screens. */
async function openWorkshop() {
  const page = await openPage('/device', { widthPx: 1440, heightPx: 900 });
  const { click, text, tick, enter, goTo, chooseFromMenu } = page;
  await chooseFromMenu('#project', 'Open project');
  await tick('PRJ4');
  await click(DIALOG_OK);
  await text(`[data-sn=${SENDER}] .device-activity`).toBe('Online');
  await enter(SENDER);
  await goTo('/screen');
  return page;
}

test('a technician creates an LED screen, fills it by Swift Layout, rewires a port and sends the topology', async () => {
  const {
    page,
    service,
    click,
    clickEntry,
    tick,
    until,
    untilGone,
    text,
    goTo,
    chooseFromMenu,
    openAddDialog,
    drag,
    pointAt,
  } = await openWorkshop();

  await openAddDialog('Create screen');
  await page.keyboard.type('Atrium');
  await click('.action-dialog .ant-radio-wrapper ::-p-text(LED)');
  await tick(SENDER);
  await click(DIALOG_OK);
  await untilGone(DIALOG);
  await until('.wall-diagram canvas');
  const canvases = () => service.state.devices[SENDER]?.canvasList ?? [];
  const placed = () => canvases().flatMap(({ topologyList }) => topologyList);
  expect(placed()).toEqual([]);

  // The place of a cabinet. The wall shows three canvases side by side, and the rectangles lie on the first.
  const onWall = (across: number, down: number) => pointAt('.wall-diagram .surface', across, down);
  await chooseFromMenu('[data-command=swift]', 'By rows from top left');
  await drag(await onWall(0.06, 0.4), await onWall(0.24, 0.6));
  await text('.wall-editor .hint').not.toContain('32 ');
  await goTo('/device');
  await text('[role=dialog]').toContain('discard changes');
  await click('[role=dialog] ::-p-text(No)');
  await untilGone('[role=dialog]');
  await click('[data-command=finish-swift]');
  await expect.poll(() => placed().length).toBe(24);
  await until('[data-command=send-topology].ant-btn-primary');
  const placeOf = (index: number) => {
    const cabinet = service.state.devices[SENDER]?.cabinetList[index];
    return placed().find(({ cabinetID }) => cabinetID === cabinet?.cabinetID)?.cabinetPosition;
  };
  const [fifth, sixth] = [placeOf(4), placeOf(5)];
  expect(fifth).toEqual({ x: 4 * 192 + (placeOf(0)?.x ?? 0), y: placeOf(0)?.y });

  // The first port has six cabinets, and the last two of these change places.
  const toPoint = async ({ x = 0, y = 0 } = {}) =>
    onWall(0.0503 + ((x + 96) / 1920) * 0.2995, 0.386 + ((y + 90) / 1080) * 0.2287);
  const [fifthAt, sixthAt] = [await toPoint(fifth), await toPoint(sixth)];
  await page.mouse.click(...fifthAt, { button: 'right' });
  await clickEntry('Disconnect');
  await expect.poll(() => placed().length).toBe(22);
  // The keys still work on the wall after a choice from its menu.
  await page.waitForSelector('.wall-diagram .surface:focus');
  await click('[data-port="1"]');
  await page.mouse.click(...sixthAt);
  await expect.poll(() => placeOf(4)).toEqual(sixth);
  await page.mouse.click(...fifthAt);
  await expect.poll(() => placeOf(5)).toEqual(fifth);
  await page.keyboard.press('Escape');
  await click('[data-command=send-topology]');
  await text('.toast').toContain('Topology sent');
  await untilGone('[data-command=send-topology].ant-btn-primary');

  // After a click on a tool, the arrows still move the cabinet.
  await page.mouse.click(...fifthAt);
  await click('[aria-label="Auto Fit(Ctrl+F)"]');
  await page.keyboard.press('ArrowDown');
  await expect.poll(() => placeOf(5)).toEqual({ x: fifth?.x, y: (fifth?.y ?? 0) + 1 });
});

test('a technician goes through the walls by keys, puts them in order and deletes an empty one', async () => {
  const { page, click, until, untilGone, text, openAddDialog } = await openPage('/screen-led');
  const chosen = () => text('.listed-screen[data-selected=true] .name');
  await until('.wall-diagram canvas');
  await openAddDialog('Create screen');
  await page.keyboard.type('Foyer');
  // The only device that can have it is ticked already.
  await until('.choice [value=SIM25116A]:checked');
  await click(DIALOG_OK);
  await untilGone(DIALOG);
  await text('.wall-editor').toContain('no canvas left for this LED screen');
  await until('[data-command=swift]:disabled');

  // Between the walls, the canvas shows other screens.
  await click('.listed-screen[data-selected=true] .choose');
  await page.keyboard.press('ArrowUp');
  await chosen().toBe('Side LED');
  await text('.wall-editor').toBe('');
  await page.keyboard.down('Alt');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.up('Alt');
  await text('.listed-screen .name').toBe('Foyer');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowUp');
  await chosen().toBe('Foyer');
  await page.keyboard.press('Delete');
  await click(DIALOG_OK);
  await untilGone(DIALOG);
  await chosen().toBe('Side LED');
});

test('a Swift Layout ends when the wall is shown for another of its devices, but asks for what is drawn', async () => {
  const { page, service, click, tick, until, untilGone, text, chooseFromMenu, openAddDialog, drag, pointAt } =
    await openWorkshop();
  await openAddDialog('Create screen');
  await page.keyboard.type('Atrium');
  await click('.action-dialog .ant-radio-wrapper ::-p-text(LED)');
  for (const sn of [SENDER, PARTNER]) await tick(sn);
  await click(DIALOG_OK);
  await untilGone(DIALOG);
  await chooseFromMenu('[data-command=swift]', 'By rows from top left');
  await until('[data-command=finish-swift]');
  const onWall = (across: number, down: number) => pointAt('.wall-diagram .surface', across, down);
  await drag(await onWall(0.06, 0.4), await onWall(0.24, 0.6));
  for (const answer of ['No', 'Yes']) {
    await until('[data-command=finish-swift]');
    await click('.wall-bottom fieldset button[aria-pressed=false]');
    await text('[role=dialog]').toContain('discard changes');
    await click(`[role=dialog] ::-p-text(${answer})`);
    await untilGone('[role=dialog]');
  }
  await untilGone('[data-command=finish-swift]');
  await expect.poll(() => service.state.devices[SENDER]?.deviceMapping.canvasIDs).toEqual([]);
});
