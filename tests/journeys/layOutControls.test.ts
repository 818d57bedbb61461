import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { encodePng } from '../../simulator/model/pictures/imaging/codecs';
import { dusk } from '../../simulator/model/pictures/imaging/motifs';
import { paintSmall } from '../../simulator/model/pictures/imaging/raster';
import { ControlKind } from '../../web/veskos/foundation/enums/desk';
import { chooseFromMenu, startHosted } from '../support/hostedConsole';
import { makeFolder } from '../support/isolatedRun';
import { operate } from '../support/operator';
import { findPage } from '../support/runningConsole';
import { A } from '../support/showBench';

const ITEM = (group: string, title: string) => `.fenn-section:has([title="${group}"]) .desk-item[title="${title}"]`;
const KNOB = (number: number) => `.knobs .desk-control:nth-child(${number})`;
const FADER = (number: number) => `.faders .desk-control:nth-child(${number})`;
const LOAD_TO_PGM = 92;

/** Opens the configuration "Tour" in the editor. The desktop's dialogs choose the picture `choice.path`. */
async function openEditor() {
  const choice = { path: '' };
  const { openConsole } = await startHosted({
    dialogs: { showOpenDialog: async () => [choice.path], showSaveDialog: async () => '' },
  });
  const { page, simulator } = await openConsole();
  await operate(page).enter(A);
  await chooseFromMenu(page, '#settings', 'Configuration mode');
  const desk = await findPage(page.browser(), 'entry/virtual-console', '.config-card');
  await desk.setViewport({ width: 1920, height: 1080 });
  const operator = operate(desk);
  await operator.click('.config-card ::-p-text(Tour)');
  await operator.click('button::-p-text(Edit)');
  await operator.until(KNOB(1));
  const readSaved = () => simulator.service.state.desk.configs.find(({ configName }) => configName === 'Tour');
  return { ...operator, desk, choice, readSaved };
}

test('an operator lays functions on knobs and faders, gives a key a picture, and saves that', async () => {
  const { desk, choice, readSaved, click, text, drag, pointAt, until } = await openEditor();
  const carry = async (item: string, place: string) => {
    await desk.$eval(item, (element) => element.scrollIntoView({ block: 'center' }));
    await drag(await pointAt(item), await pointAt(place));
  };
  await click(ITEM('Output Parameters', 'Contrast'));
  await click(`${KNOB(2)} .choose`);
  await text('.event-card').toContain('Output Parameters/Contrast');
  await carry(ITEM('Output Parameters', 'Hue'), FADER(3));
  await until(`${FADER(3)}[data-bound=true]`);
  await carry(ITEM('Output Parameters', 'Contrast'), KNOB(3));
  await text('body').toContain('Binding conflicts');
  await until(`${KNOB(3)}[data-bound=false]`);

  await click('.t-bar .choose');
  await click('.side-panel [role=switch][aria-label="MIDI"]');

  const folder = makeFolder();
  choice.path = join(folder, 'wide.png');
  writeFileSync(choice.path, encodePng({ width: 513, height: 1, pixels: new Uint8Array(513 * 4) }));
  await click(`.desk-key[data-key="${LOAD_TO_PGM}"]`);
  const upload = async () => {
    await click('[aria-label=Image]');
    await click('[role=menuitem]::-p-text(Upload)');
  };
  await upload();
  await text('body').toContain('maximum width or height (512)');
  choice.path = join(folder, 'dusk.png');
  writeFileSync(choice.path, encodePng(paintSmall({ width: 128, height: 128 }, dusk)));
  await upload();
  const readWidth = () => desk.$eval('[aria-label=Image] img', (image) => (image as HTMLImageElement).naturalWidth);
  await expect.poll(() => readWidth().catch(() => 0)).toBe(128);

  await click('.ant-btn-primary::-p-text(Save)');
  await text('body').toContain('saved successfully');
  const { customBinds = [], musicMIDIInfos = [], areaList = [] } = readSaved() ?? {};
  const bound = customBinds.flatMap(({ midiIndex, bindEventList }) => bindEventList.map((event) => [midiIndex, event]));
  expect(bound).toEqual([
    [0, { event: 102, midiPreCondition: 123 }],
    [1, { event: 203, midiPreCondition: 133 }],
    [4, { event: 464, midiPreCondition: 312 }],
    [6, { event: 205, midiPreCondition: 133 }],
  ]);
  expect(musicMIDIInfos.filter(({ open, deviceType }) => open && deviceType === ControlKind.pushRod)).toHaveLength(1);
  const key = areaList.flatMap(({ keyList }) => keyList).find(({ keyCode }) => keyCode === LOAD_TO_PGM);
  expect(JSON.parse(key?.keyStyles ?? '{}')).toEqual({ backgroundImage: expect.stringMatching(/^files\/.*png$/) });
});
