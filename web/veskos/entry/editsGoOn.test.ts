// What is edited while screens are saved, loaded, faded or cut: it reaches its own layer, and never another one.
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { Seeded } from '../../../tests/support/livePresets';
import { A, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../tests/support/virtual/virtualTime';
import { RegionFlag } from '../foundation/enums/deviceData';
import { SwitchEffectType } from '../foundation/enums/presets';
import { OnOff } from '../foundation/enums/screen';
import { LayerSourceType } from '../foundation/enums/source';
import { refTo } from '../layers/actions/layerRefs';
import { commitLayerWindows, sendLayerWindowChange } from '../layers/actions/layerWindows';
import { opacitySection } from '../layers/attributes/effectSections';
import { dropSourceOnScreen } from '../layers/drop/dropSource';
import { useEditorStore } from '../layers/layerEditorStore';
import { loadPresetFromList } from '../scenes/load/loadPresetFromList';
import { createPresetForm } from '../scenes/save/presetForm';
import { savePreset } from '../scenes/save/savePreset';
import { moveTBar } from '../scenes/switching/moveTBar';
import { cutScreens, takeWithProjectEffect } from '../scenes/switching/switchScreens';

vi.mock('../foundation/logging/logger');

beforeAll(async () => (await startVirtualPage()).stop());

const { PVW, PGM } = RegionFlag;
const FADE = { type: SwitchEffectType.FADE, time: 3000 };

type Page = Awaited<ReturnType<typeof start>>;

async function start() {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  /** Lists the layers that a device has in a region, with their places and opacities. */
  const read = (region: RegionFlag) =>
    page
      .device(A)
      .layerList.filter(({ layerIdObj }) => layerIdObj.sceneType === region && layerIdObj.screenGuid === MAIN)
      .map(({ general, window: { x }, opacity }) => `${general.name} ${x} ${opacity}`);
  return { ...page, read };
}

const findShown = (name: string) =>
  useEditorStore.getState().layerList.find(({ general }) => general.name === name) ?? expect.unreachable();

function moveTo(x: number, name = 'Keynote') {
  const { sn, layerId, window } = findShown(name);
  return commitLayerWindows([{ sn, layerId, window: { ...window, x } }]);
}

function drop() {
  const source = { sn: A, sourceId: 1, sourceType: LayerSourceType.input, name: '', width: 1920, height: 1080 };
  return dropSourceOnScreen(source, { guid: MAIN, sceneType: PVW, point: { x: 10, y: 10 } });
}

const save = () => savePreset({ ...createPresetForm(undefined), name: 'New' }, {});

const otherTakes = ({ other }: Page) =>
  other('POST vexhub/screen/take', { body: [{ screenGuid: MAIN, switchEffect: FADE, swapEnable: OnOff.on }] });

test.each<[string, (page: Page) => unknown]>([
  [
    'SAVE is not answered',
    ({ service }) => {
      service.faults.add({ kind: 'delay', endpoint: 'POST vexhub/preset/create', delayMs: 3000 });
      void save();
    },
  ],
  ['a TAKE fades', () => takeWithProjectEffect()],
  ['the TAKE of another console fades', otherTakes],
  ['the T-bar is mid-way', () => moveTBar({ from: 0, to: 40 })],
  [
    'a preset fades in on air',
    () => {
      useEditorStore.setState({ loadToState: PGM });
      void loadPresetFromList(Seeded.film);
    },
  ],
])('while %s, the preview is edited', async (_, begin) => {
  const page = await start();
  useEditorStore.setState({ switchEffect: FADE });
  void begin(page);
  await pass(800);
  void moveTo(300);
  const { layerId } = findShown('Keynote');
  void opacitySection.setting.set([findShown('Keynote')], () => 40);
  await pass(400);
  expect(page.device(A).layerList.find((layer) => layer.layerId === layerId)).toMatchObject({
    general: { name: 'Keynote' },
    window: { x: 300 },
    opacity: 40,
  });
  expect(page.toasts).toEqual([]);
});

const listNames = (layers: readonly string[]) => layers.map((layer) => layer.split(' ')[0]).sort();

test.each<[string, () => Promise<unknown>]>([
  ['CUT', () => cutScreens()],
  ['a preset', () => loadPresetFromList(Seeded.film)],
])('a source that is dropped right after %s lies in the preview that this brings', async (_, press) => {
  const { read, toasts } = await start();
  const pressed = press();
  await pass(1);
  const dropped = drop();
  await pass(3000);
  const [preview, programme] = [read(PVW), read(PGM)];
  expect([await pressed, await dropped, toasts]).toEqual([true, true, []]);
  const fresh = await start();
  await runOut(press());
  await pass(1000);
  expect([listNames(programme), preview.length]).toEqual([listNames(fresh.read(PGM)), fresh.read(PVW).length + 1]);
});

test('a layer that is moved right after CUT has taken it away moves no other one', async () => {
  const { read, toasts } = await start();
  const cut = cutScreens();
  await pass(1);
  const moved = moveTo(300);
  await pass(3000);
  expect([await cut, await moved, toasts]).toEqual([true, false, []]);
  expect([...read(PVW), ...read(PGM)].filter((layer) => layer.includes(' 300 '))).toEqual([]);
});

test('a drag goes on while the preview is saved, and the preset holds the layer where SAVE has found it', async () => {
  const { device, service, toasts, read } = await start();
  service.faults.add({ kind: 'delay', endpoint: 'PUT layers/window', delayMs: 60 });
  const { sn, layerId, window } = findShown('Keynote');
  const refs = [refTo({ sn, layerId })];
  const move = (x: number, phase: 'move' | 'stop' = 'move') =>
    sendLayerWindowChange({ phase, refs, data: [{ sn, layerId, window: { ...window, x } }] });
  let saved: Promise<unknown> | undefined;
  for (let x = 200; x < 500; x += 2) {
    move(x);
    await pass(20);
    if (x === 300) saved = save();
  }
  move(500, 'stop');
  await pass(1000);
  expect([await saved, toasts, read(PVW).filter((layer) => layer.startsWith('Keynote'))]).toEqual([
    undefined,
    [],
    ['Keynote 500 100'],
  ]);
  const preset = device(A).presetList.find(({ name }) => name === 'New');
  const kept = preset?.layers.find(({ general }) => general.name === 'Keynote')?.window.x;
  expect(kept).toBeGreaterThanOrEqual(300);
  expect(kept).toBeLessThan(320);
});
