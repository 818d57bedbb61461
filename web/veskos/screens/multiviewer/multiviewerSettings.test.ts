/*
 * Drives the settings of a multiviewer on a test bench and compares what the device holds with
 * what the screen store shows. Two tests send the background colour through its setting, which
 * draws a pick before the device has reported it. The third calls applyMvrCardChoice several times
 * in a row, and its calls build on each other: what one has left on the device is the starting
 * point of the next.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { readShare } from '../../../../tests/support/readShare';
import { A } from '../../../../tests/support/showBench';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { getMvrResolutionList } from '../../device/timing/mvrResolutions';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { readDeviceBaseInfo, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { formatSize } from '../../foundation/utils/formatTiming';
import { useScreenStore } from '../stores/screenStore';
import { findMvrCard } from './MvrCardSection';
import { mvrBackgroundSection } from './mvrBackground';
import { applyMvrCardChoice } from './mvrCardSettings';

const MULTIVIEWER = `${A}-4`;
/**
 * Slot and model must both fit a card of the bench. The wait for a new mode looks only at a card
 * that matches both, and without a match it would count as shown at once.
 */
const CARD = { slotId: 10, modelId: 31559 };

test('the colour between the windows is drawn at once, and taken back when the device refuses it', async () => {
  const { device, service, toasts } = await startLiveScreens();
  // Both helpers read anew at each call, because the store and the device change between the
  // checks.
  const list = () => findScreen(MULTIVIEWER)?.deviceList.map(({ sn, screenInfo }) => ({ ...screenInfo, sn })) ?? [];
  const held = () => device(A).screenList.find(({ guid }) => guid === MULTIVIEWER)?.backgroundColor;
  const blue = { R: 0, G: 0, B: 200 };
  expect(await mvrBackgroundSection.setting.set(list(), () => ({ backgroundColor: blue }))).toBe(true);
  expect(held()).toEqual(blue);

  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'PUT screen/background-color', times: 1 });
  const isTaken = await mvrBackgroundSection.setting.set(list(), () => ({ backgroundColor: { R: 9, G: 9, B: 9 } }));
  // The colour falls back to blue, the last one that the device took, and not to the one from the
  // start of the test.
  expect([isTaken, toasts.length, list()[0]?.backgroundColor]).toEqual([false, 1, blue]);
});

test('the device tells the first colour only when the second is picked already, and does not bring it back', async () => {
  const { device } = await startLiveScreens();
  const list = () => findScreen(MULTIVIEWER)?.deviceList.map(({ sn, screenInfo }) => ({ ...screenInfo, sn })) ?? [];
  const shown: unknown[] = [];
  onTestFinished(
    useScreenStore.subscribe(() => {
      const red = list()[0]?.backgroundColor.R;
      // The store also reports changes that leave the colour alone, so a red is noted only when it
      // differs from the last. A colour brought back would show up as 100, 200, 100, 200.
      if (red !== shown.at(-1)) shown.push(red);
    }),
  );
  const pick = (R: number) => mvrBackgroundSection.setting.set(list(), () => ({ backgroundColor: { R, G: 0, B: 0 } }));
  const told = vi.fn();
  onTestFinished(
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ tag }) => void (tag === DeviceReportTag.screenListTag && told())),
  );
  // The second pick starts without waiting for the first, so both are under way together.
  expect(await Promise.all([pick(100), pick(200)])).toEqual([true, true]);
  // The colours are compared only after two screen list reports, since a late report of the first
  // pick is what could bring 100 back.
  await expect.poll(() => told).toHaveBeenCalledTimes(2);
  expect(device(A).screenList.find(({ guid }) => guid === MULTIVIEWER)?.backgroundColor.R).toBe(200);
  expect(shown).toEqual([100, 200]);
});

test('the card gets its own settings first, and its screens their timing only after that', async () => {
  const { device, service, toasts } = await startLiveScreens();
  const connectors = readDeviceInterfaceList(A).filter(({ slotId }) => slotId === CARD.slotId);
  const card = { modelId: CARD.modelId, connectors };
  const entries = getMvrResolutionList(readDeviceXml(A), readDeviceBaseInfo(A), undefined, card);
  expect(entries.find(({ width }) => width === 7680)).toBeUndefined();
  // Refresh lists hold hundredths of a hertz, so 6000 means 60 Hz.
  expect(entries.find(({ width }) => width === 1024)?.refreshList).toEqual([6000]);
  const keyOf = (name: string) => entries.find((entry) => formatSize(entry) === name)?.key ?? expect.unreachable();

  const [first] = connectors;
  const target = { sn: A, ...CARD, entries, timing: first?.presetTiming ?? expect.unreachable() };
  const before = { resolution: keyOf('1920 × 1080'), rate: '60.00Hz', mode: 0, layerAction: 0 };
  const wish = { resolution: keyOf('1280 × 720'), rate: '50.00Hz', mode: 1, layerAction: 1 };

  // The mode goes out before this request and is taken, so the device already has mode 1 when the
  // layer action is refused. The timing comes last and is never sent, which leaves the width at
  // 1920.
  service.faults.add({ kind: 'refusal', code: 4711, endpoint: 'PUT node/mvr/card', times: 1 });
  expect(await applyMvrCardChoice(target, before, wish)).toBe(false);
  expect([toasts.length, device(A).subcardList.find(({ slotId }) => slotId === 10)?.mode]).toEqual([1, 1]);
  expect(readShare(findScreen(MULTIVIEWER))?.thumbTiming.width).toBe(1920);

  // The mode counts as stored now, so this call sends just the layer action and the timing.
  expect(await applyMvrCardChoice(target, { ...before, mode: 1 }, wish)).toBe(true);
  await expect
    .poll(() => readShare(findScreen(MULTIVIEWER))?.thumbTiming)
    .toMatchObject({ width: 1280, height: 720, frame: 50 });

  // Another card of the device has its own settings, and sends other multiviewers.
  expect([undefined, 10, 11].map((slot) => findMvrCard(A, slot)?.slotId)).toEqual([10, 10, undefined]);
  const faster = { ...wish, rate: '60.00Hz' };
  // Only the rate differs, so the call goes straight to the screens. None has an output on slot
  // 11, and the frame rate stays at 50.
  expect(await applyMvrCardChoice({ ...target, slotId: 11 }, wish, faster)).toBe(false);
  expect(readShare(findScreen(MULTIVIEWER))?.thumbTiming.frame).toBe(50);

  // A card gets its timing through its screens. Without a screen there is nothing that could take it.
  useScreenStore.setState(({ allScreen }) => ({ allScreen: allScreen.filter(({ guid }) => guid !== MULTIVIEWER) }));
  // A screen gets a timing only when it is in the store as well as in the answer of the device.
  expect(await applyMvrCardChoice(target, wish, faster)).toBe(false);
  expect(toasts.at(-1)).toContain('No screen has outputs');
});
