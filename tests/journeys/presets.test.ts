import { expect, test } from 'vitest';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { namesOf, OPENING, readLookOnAir } from '../support/looks';
import { openPage } from '../support/operator';
import { PRESET_PANEL, presetItem, presetTool } from '../support/show/presetVerbs';
import { DIALOG } from '../support/show/screenVerbs';
import { A, B, MAIN } from '../support/showBench';

test('an operator loads, saves, renames and deletes presets, by mouse, keyboard and desk', async () => {
  const { page, click, text, answer, untilGone, pressPreset, untilPresetsIdle, service, simulator } = await openPage(
    '/editor',
    { heightPx: 1000 },
  );
  const { desk } = simulator;
  const readPreview = () => namesOf(service.state.devices[A]?.layerList, RegionFlag.PVW);
  const readNames = (sn = B) => service.state.devices[sn]?.presetList.map(({ name }) => name) ?? [];

  await pressPreset(5);
  await text(`${presetItem(5)} .marks`).toBe('PVW');
  expect([readPreview(), readLookOnAir(service)]).toEqual([['Film'], OPENING]);

  // A refused save keeps its dialog and what was typed.
  await untilPresetsIdle();
  service.faults.add({ kind: 'refusal', endpoint: 'POST vexhub/preset/create', code: 8210, times: 1 });
  await click(presetTool('Save preset'));
  await answer('#preset-name', 'Interval');
  await text(`${DIALOG} .ant-alert-error`).toContain('8210');
  await click(`${DIALOG} .ant-btn-primary`);
  await untilGone(DIALOG);
  await text(`${presetItem(7)} .name`).toBe('Interval');

  // The arrow keys only move the focus. Enter loads, here straight to air.
  await click(presetTool('Load to PVW'));
  await page.waitForSelector(`${PRESET_PANEL} [data-on-air=true]`);
  await page.focus(`${presetItem(5)} .load`);
  await page.keyboard.press('ArrowDown');
  await page.waitForSelector(`${presetItem(7)} .load:focus`);
  expect(readLookOnAir(service)).toEqual(OPENING);
  await page.keyboard.press('Enter');
  await text(`${presetItem(7)} .marks`).toContain('PGM');
  expect(readLookOnAir(service)).toEqual(['Film', 'Film']);
  await untilPresetsIdle();

  // The show goes on beside a dialog, which loses neither the focus nor what was typed.
  await page.keyboard.press('F2');
  await page.waitForSelector('#preset-name:focus');
  await page.keyboard.type('Bre');
  for (const enable of [1, 0]) {
    await click('.switch-key[data-key=black]');
    const readBlack = () => service.state.devices[A]?.screenList.find(({ guid }) => guid === MAIN)?.ftb.enable;
    await expect.poll(readBlack).toBe(enable);
  }
  // Nothing else can be hit beside it.
  const box = await (await page.$(`${PRESET_PANEL} [data-serial]:not([data-on-air=true]) .load`))?.boundingBox();
  await page.mouse.click((box?.x ?? 0) + 5, (box?.y ?? 0) + 5);
  await page.focus('#preset-name');
  await page.keyboard.type('ak');
  await page.keyboard.press('Enter');
  await untilGone(DIALOG);
  expect([readNames().at(-1), readLookOnAir(service)]).toEqual(['Break', ['Film', 'Film']]);

  // On the desk, a free key saves at once and then has that preset. A key that is taken asks first.
  const findKey = (label: string) => desk.read().keys.presets.find((key) => key.label === label);
  async function saveOnKey(name: number | string): Promise<void> {
    const readSaveLight = () => desk.read().keys.functions.find(({ label }) => label === 'SAVE')?.light;
    await expect.poll(readSaveLight).toBe('off');
    desk.press('functions', 'SAVE');
    await expect.poll(readSaveLight).not.toBe('off');
    desk.press('presets', name);
  }
  desk.connect();
  await expect.poll(() => findKey('Break')?.position).toBe(7);
  await saveOnKey(11);
  await untilGone(DIALOG);
  await expect.poll(() => findKey('Preset 1')?.position).toBe(11);

  const readKeynoteGuid = () => service.state.devices[A]?.presetList[1]?.guid;
  const oldGuid = readKeynoteGuid();
  await saveOnKey('Keynote');
  await text(`${DIALOG} .ant-alert-warning`).toBe('Do you want to overwrite the preset "Keynote"?');
  expect(readKeynoteGuid()).toBe(oldGuid);
  await click(`${DIALOG} .ant-btn-primary`);
  await untilGone(DIALOG);
  expect([readKeynoteGuid() === oldGuid, readNames()[1]]).toEqual([false, 'Keynote']);

  // While presets are being selected, a press loads nothing.
  await click(presetTool('Show as list'));
  await click(presetTool('Select presets'));
  await pressPreset(3);
  await pressPreset(4);
  await click(`${PRESET_PANEL} .delete-ticked`);
  await text(`${DIALOG} strong`).toBe('Panel talk, Slides and speaker');
  await click(`${DIALOG} .ant-btn-primary`);
  await untilGone(presetItem(3));
  await page.waitForSelector(presetTool('Load to PGM'));
  const left = ['Opening', 'Keynote', 'Film', 'Name captions', 'Break', 'Preset 1'];
  expect([readNames(A), readNames(B), readLookOnAir(service)]).toEqual([left, left, ['Film', 'Film']]);
});
