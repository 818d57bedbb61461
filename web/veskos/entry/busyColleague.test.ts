// 300 CUTs and 100 TAKEs while a second console works ten times a second on the same screen and on others, and switches it every 2 s.
import { beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { createRandom } from '../../../simulator/createRandom';
import { isStacked } from '../../../simulator/model/layers/findLayers';
import { Seeded } from '../../../tests/support/livePresets';
import { createLots } from '../../../tests/support/randomShow';
import { A, B, LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { listSwitchedScreens } from '../../../tests/support/virtual/checks/readLook';
import { startVirtualPage } from '../../../tests/support/virtual/virtualPage';
import { pass } from '../../../tests/support/virtual/virtualTime';
import { RegionFlag } from '../foundation/enums/deviceData';
import { SwitchEffectType, TakeDirection } from '../foundation/enums/presets';
import { OnOff } from '../foundation/enums/screen';
import { toOnOff } from '../foundation/utils/toOnOff';
import { screenBarActions } from '../workspace/switching/screenBarActions';

vi.mock('../foundation/logging/logger');
beforeAll(async () => (await startVirtualPage()).stop());

test.each([
  [5, 'CUT', 300],
  [150, 'CUT', 300],
  [5, 'TAKE', 100],
  [150, 'TAKE', 100],
])('answers in %i ms: %s', async (delayMs, key, count) => {
  const page = await startVirtualPage();
  onTestFinished(page.stop);
  const { service, device, tryOther, toasts } = page;
  const lots = createLots(createRandom(delayMs + count));
  for (const endpoint of [
    'GET layers/list-detail',
    'PUT layers/window',
    'POST vexhub/screen/cut',
    'POST vexhub/screen/take',
  ] as const)
    service.faults.add({ kind: 'delay', endpoint, delayMs });
  let ticks = 0;
  let switchedAtMs = -Infinity;
  const timer = setInterval(() => {
    ticks++;
    const guid = lots.pick([MAIN, MAIN, LEFT_WING]) ?? MAIN;
    if (ticks % 20 === 0) {
      switchedAtMs = performance.now();
      tryOther('POST vexhub/screen/cut', {
        body: [{ screenGuid: MAIN, direction: TakeDirection.PVW2PGM, swapEnable: OnOff.on }],
      });
      return;
    }
    if (ticks % 7 === 0) {
      const screenId = device(A).screenList.find((one) => one.guid === guid)?.screenId ?? 0;
      tryOther('PUT screen/select', { sn: A, body: [{ screenId, select: toOnOff(lots.below(2) === 1) }] });
      return;
    }
    if (ticks % 23 === 0) {
      const switchEffect = { type: SwitchEffectType.FADE, time: 500 };
      tryOther('POST vexhub/screen/take', { body: [{ screenGuid: LEFT_WING, switchEffect, swapEnable: 1 }] });
      return;
    }
    if (ticks % 29 === 0) {
      const body = [A, B].flatMap((sn) => {
        const preset = device(sn).presetList.find(({ serial }) => serial === Seeded.film);
        return preset ? { sn, data: { presetId: preset.guid, targetRegion: RegionFlag.PVW as const } } : [];
      });
      tryOther('POST vexhub/preset/apply', { body });
      return;
    }
    const layers = device(A).layerList.filter(
      (one) => isStacked(one) && one.layerIdObj.screenGuid === guid && one.layerIdObj.sceneType === RegionFlag.PVW,
    );
    const layer = lots.pick(layers);
    if (!layer) return;
    if (lots.below(2))
      tryOther('PUT layers/opacity', { sn: A, body: [{ layerId: layer.layerId, opacity: lots.below(100) }] });
    else
      tryOther('PUT layers/window', {
        sn: A,
        body: [{ layerId: layer.layerId, window: { ...layer.window, x: lots.below(600) } }],
      });
  }, 100);
  onTestFinished(() => clearInterval(timer));

  let sentAtMs: number | undefined;
  let screens: readonly string[] = [];
  page.onSend((name, body) => {
    if (!name.endsWith(`screen/${key.toLowerCase()}`)) return;
    sentAtMs = performance.now();
    screens = listSwitchedScreens(body);
  });
  const wrong: string[] = [];
  for (let at = 0; at < count; at++) {
    await pass(300 + lots.below(900));
    sentAtMs = undefined;
    toasts.length = 0;
    const sinceOtherMs = performance.now() - switchedAtMs;
    void (key === 'CUT' ? screenBarActions.onScreenCut() : screenBarActions.onScreenTake());
    await pass(20);
    // The rule of 0.4 s counts from the report, which follows the answer.
    const isByRule = sinceOtherMs < 400 + 2 * delayMs + 20;
    if (sentAtMs === undefined && !isByRule) wrong.push(`${Math.round(sinceOtherMs)} ms after the other: ${toasts}`);
    if (sentAtMs !== undefined && screens.join() !== MAIN) wrong.push(`it meets ${screens}`);
    await pass(key === 'CUT' ? 50 : 800);
  }
  expect(wrong).toEqual([]);
});
