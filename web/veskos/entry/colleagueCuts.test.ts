// Two people work on one screen. After a CUT, edits wait only until the page has the new layers, and none is lost.
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { A, MAIN } from '../../../tests/support/showBench';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass, runOut } from '../../../tests/support/virtual/virtualTime';
import { RegionFlag } from '../foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection } from '../foundation/enums/presets';
import { OnOff } from '../foundation/enums/screen';
import { refTo } from '../layers/actions/layerRefs';
import { commitLayerWindows, sendLayerWindowChange } from '../layers/actions/layerWindows';
import { opacitySection } from '../layers/attributes/effectSections';
import { useEditorStore } from '../layers/layerEditorStore';
import { cutScreens } from '../scenes/switching/switchScreens';

vi.mock('../foundation/logging/logger');

beforeAll(async () => (await startVirtualPage()).stop());

const findFirst = () =>
  useEditorStore
    .getState()
    .layerList.find(
      ({ sn, layerIdObj }) => sn === A && layerIdObj.screenGuid === MAIN && layerIdObj.sceneType === RegionFlag.PVW,
    ) ?? expect.unreachable();

/** Starts the page with devices that answer after so long, and notes for how long edits are held each time. */
async function start(delayMs: number) {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  for (const endpoint of [
    'GET layers/list-detail',
    'PUT layers/window',
    'PUT layers/opacity',
    'POST vexhub/screen/cut',
  ] as const)
    page.service.faults.add({ kind: 'delay', endpoint, delayMs });
  const heldMs: number[] = [];
  let sinceMs: number | undefined;
  const stopNoting = useEditorStore.subscribe(({ screenBlockList }) => {
    if (screenBlockList.some(({ exchanging }) => exchanging.length > 0)) sinceMs ??= performance.now();
    else if (sinceMs !== undefined) {
      heldMs.push(performance.now() - sinceMs);
      sinceMs = undefined;
    }
  });
  onTestFinished(stopNoting);
  return { ...page, heldMs };
}

const toCut = (swapEnable: OnOff) => ({
  body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable }],
});

const moveTo = (x: number) => {
  const { sn, layerId, window } = findFirst();
  return runOut(commitLayerWindows([{ sn, layerId, window: { ...window, x } }]));
};

test.each([5, 150])('a colleague cuts what was just edited; devices answer in %i ms', async (delayMs) => {
  const { heldMs, other, device, toasts } = await start(delayMs);
  for (let count = 1; count <= 6; count++) {
    expect(await moveTo(300 + count)).toBe(true);
    await pass(100);
    other('POST vexhub/screen/cut', toCut(OnOff.on));
    await pass(50);
    const { layerId, general } = findFirst();
    expect(await runOut(opacitySection.setting.set([findFirst()], () => 50 + count))).toBe(true);
    const held = device(A).layerList.find((layer) => layer.layerId === layerId);
    expect(held).toMatchObject({ opacity: 50 + count, general: { name: general.name } });
    await pass(1000);
  }
  expect([heldMs.length, toasts]).toEqual([6, []]);
  expect(Math.max(...heldMs)).toBeLessThan(30);
});

test.each([
  [5, 60],
  [150, 500],
])('an own CUT while a colleague edits; devices answer in %i ms', async (delayMs, limitMs) => {
  const { heldMs, tryOther, toasts } = await start(delayMs);
  await moveTo(300);
  let opacity = 30;
  const timer = setInterval(() => {
    tryOther('PUT layers/opacity', { sn: A, body: [{ layerId: findFirst().layerId, opacity: ++opacity }] });
  }, 100);
  onTestFinished(() => clearInterval(timer));
  for (let count = 0; count < 6; count++) {
    await pass(730);
    void cutScreens();
  }
  await pass(1000);
  expect([heldMs.length, toasts]).toEqual([6, []]);
  expect(Math.max(...heldMs)).toBeLessThan(limitMs);
});

test.each([
  ['CUT', 5],
  ['CUT', 150],
  ['TAKE', 5],
  ['TAKE', 150],
])('a hand goes on in a PVW that a %s without SWAP leaves; devices answer in %i ms', async (key, delayMs) => {
  const { other, device, toasts } = await start(delayMs);
  if (key === 'TAKE') {
    const switchEffect = { type: SwitchEffectType.FADE, time: 700 };
    other('POST vexhub/screen/take', { body: [{ screenGuid: MAIN, switchEffect, swapEnable: OnOff.off }] });
    // What is in hand when a fade begins stays where it is.
    await pass(200);
  }
  const { sn, layerId, window } = findFirst();
  const refs = [refTo({ sn, layerId })];
  const slider = opacitySection.setting.begin([findFirst()]);
  const drag = (x: number, phase: 'move' | 'stop' = 'move') =>
    sendLayerWindowChange({ phase, refs, data: [{ sn, layerId, window: { ...window, x } }] });
  for (let step = 1; step <= 60; step++) {
    if (step === 30 && key === 'CUT') other('POST vexhub/screen/cut', toCut(OnOff.off));
    drag(200 + step);
    expect(slider.move(() => 20 + step)).toBe(true);
    await pass(20);
  }
  drag(300, 'stop');
  expect(await runOut(slider.end())).toBe(true);
  await pass(1000);
  const held = device(A).layerList.find((layer) => layer.layerId === layerId);
  expect([held, toasts]).toMatchObject([{ window: { x: 300 }, opacity: 80 }, []]);
});
