/*
 * Puts changes to a connector's timing through reviewTiming and checks what comes back: the
 * corrected or restored choice, the rates, notes, errors and suggestions. Nearly all tests await
 * startLivePage first and read their connectors from the device stores. openForm takes its records
 * at the moment of the call, so a test that alters a store does so before it opens the form.
 * Changes are functions from one choice to the next, which lets a review start from the result of
 * an earlier one.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage, untilLoaded } from '../../../../tests/support/livePage';
import { createOtherConsole } from '../../../../tests/support/otherConsole';
import { ModelId } from '../../foundation/enums/device';
import { ConnectorCapacity } from '../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType } from '../../foundation/enums/interface';
import { EdidTimingStandard, TimingSelect } from '../../foundation/enums/timing';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { deviceManager } from '../core/DeviceManager';
import { openProject } from '../project/projectActions';
import { startDeviceReports } from '../reports/startDeviceReports';
import { findInterface } from './connectorLabel';
import { checkInterfaceGroupTiming } from './groupTiming';
import { findOverload, reviewTiming } from './reviewTiming';
import { chooseResolution, readTimingOffer, startCustom, type TimingChoice, toTimingChoice } from './timingChoice';

// Vitest hoists this call above the imports, so the modules under test load with the mocked
// logger. getSuperScreenEdidResolutions catches its errors and returns an empty list, so a failure
// in there shows up as absent entries and not as a thrown error.
vi.mock('../../foundation/logging/logger');

const A = 'SIM30006A';
const BOX = 'SIM25116A';
const ROOM = 'SIM30006M';
const { custom, presetTiming } = TimingSelect;

/** Opens the form of a connector, and gives what it shows and what a review says of a change. */
function openForm(sn: string, ...ids: number[]) {
  // An id without a record drops out. The sn is added because reviewTiming needs to know the
  // device of each connector.
  const interfaces = ids.flatMap((id) => {
    const record = findInterface(sn, id);
    return record ? { ...record, sn } : [];
  });
  // The order of the ids matters: the first connector gives the offer and the starting choice, and
  // reviewTiming also decides by it whether Split mode applies.
  const [first] = interfaces;
  if (!first) throw new Error(`${sn} has no interface ${ids[0]}.`);
  const offer = readTimingOffer(first);
  const { presetThumbTiming: thumbTiming, presetTiming: timing, timingSelect } = first;
  const before = toTimingChoice({ thumbTiming, timing }, timingSelect.select, offer.entries);
  // The change is applied to the same choice that serves as the one before. A change that returns
  // its argument therefore counts as a form that has just opened.
  const review = (change: (choice: TimingChoice) => TimingChoice, from = before) =>
    reviewTiming({ offer, interfaces, before: from, now: change(from) });
  const findKey = (width: number, height: number) =>
    offer.entries.find((entry) => entry.width === width && entry.height === height)?.key ?? 'none';
  // This changes the resolution key as well as the size. reviewThumb recognises the pick of a
  // standard resolution by the differing key, and then never shrinks the size on its own.
  const resize = (width: number, height: number) => (choice: TimingChoice) =>
    chooseResolution({ ...choice, resolution: findKey(width, height) }, offer);
  return { offer, before, review, resize };
}

/**
 * The resolution key stays as it is here, so reviewThumb has to find the changed field by
 * comparing the two thumb timings.
 */
const withThumb = (change: Partial<TimingChoice['thumbTiming']>) => (choice: TimingChoice) => ({
  ...choice,
  thumbTiming: { ...choice.thumbTiming, ...change },
});

test('a connector that cannot carry a choice is named, and a standard resolution goes back to the one before', async () => {
  const { service } = await startLivePage();
  const { offer, before, review, resize } = openForm(A, 103);
  expect(await review(resize(3840, 2160))).toMatchObject({
    choice: { thumbTiming: { width: 3840, frame: 60 } },
    notes: [],
    rates: [23.98, 24, 25, 29.97, 30, 50, 59.94, 60],
  });

  // A custom size that is too large stays in the form, with the reason in error. A refused
  // standard resolution is replaced by the previous choice, with the reason in warning.
  const own = await review(withThumb({ width: 8192, height: 4320 }), {
    ...startCustom(before, offer),
    select: custom,
  });
  expect([own.choice.thumbTiming.width, own.error]).toEqual([8192, expect.stringContaining('OUT 1-3 HDMI 2.0')]);

  // The reports start at once, and the function they return runs when the test ends. They must run
  // before the other console acts, since the poll below waits for its change to reach the store.
  onTestFinished(startDeviceReports());
  const body = [{ interfaceId: 103, colorDepth: { preset: 12 } }];
  createOtherConsole(service).other('PUT interface/color-depth', { sn: A, body });
  await expect.poll(() => findInterface(A, 103)?.colorDepth.actual).toBe(12);
  // A new form is needed, because the first one still holds the record with the old colour depth.
  // The same resolution passed above and is refused at 12 bits.
  const refused = await openForm(A, 103).review(resize(3840, 2160));
  expect([refused.choice, refused.warning]).toEqual([before, expect.stringContaining('OUT 1-3')]);

  // A form that opens with too large a timing says so, and leaves the timing as it is.
  const held = resize(3840, 2160)(before);
  const opened = await openForm(A, 103).review((choice) => choice, held);
  expect(opened).toMatchObject({ choice: held, error: expect.stringContaining('OUT 1-3') });
  expect(opened.warning).toBeUndefined();
});

test('a connector that does not know a rate tells those that it has for the size', async () => {
  await startLivePage();
  const isMultiviewer = ({ auxiliaryInfo }: InterfaceRecord) =>
    auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.MVR;
  const record = readDeviceInterfaceList(A).find(isMultiviewer) ?? expect.unreachable();
  const { before, resize } = openForm(A, record.interfaceId);
  const { thumbTiming } = resize(1600, 1200)(before);
  const wish = { tag: 'frame', thumbTiming: { ...thumbTiming, frame: 48 }, select: custom } as const;
  const results = await checkInterfaceGroupTiming([{ ...record, sn: A }], wish);
  // With 100 as the scale, 6000 means 60 Hz. A result that is not standard never counts as over
  // the bandwidth, so this one would not be named as an overload.
  expect(results).toMatchObject([{ isStandard: false, frame: { value: [6000] } }]);
});

test('the timing of a stream is checked, whatever network port it comes through', async () => {
  await startLivePage();
  const stream = readDeviceInterfaceList(BOX).find(({ streamInfo }) => streamInfo) ?? expect.unreachable();
  const { interfaceId, presetThumbTiming: thumbTiming } = stream;
  const wish = { tag: 'width', thumbTiming, select: custom } as const;
  // Writes the change into the store and into the record that is passed. The store keeps the
  // changes of earlier calls, while the passed record starts from the original stream each time.
  const check = async (change: Partial<InterfaceRecord>) => {
    deviceManager.changeDeviceSection(BOX, DeviceStoreKey.interfaceList, (list) =>
      list?.map((one) => (one.interfaceId === interfaceId ? { ...one, ...change } : one)),
    );
    return (await checkInterfaceGroupTiming([{ ...stream, ...change, sn: BOX }], wish)).length;
  };
  expect(await check({ type: InterfaceType.Fiber_10G })).toBe(1);
  expect(await check({ type: InterfaceType.ETH })).toBe(1);
  expect(await check({ streamInfo: undefined })).toBe(0);
});

test('every length can be set where only one connector of a group carries them, also when they are sent', async () => {
  await startLivePage();
  deviceManager.changeDeviceSection(A, DeviceStoreKey.interfaceList, (list) =>
    list?.map((record) => {
      if (record.interfaceId !== 103) return record;
      // Connector 103 joins the physical group of 104 and gets 12 bits, so that only 104 can carry
      // the large timing.
      const group = findInterface(A, 104)?.auxiliaryInfo.group ?? expect.unreachable();
      const auxiliaryInfo = { ...record.auxiliaryInfo, group };
      return { ...record, auxiliaryInfo, colorDepth: { ...record.colorDepth, preset: 12 } };
    }),
  );
  const { before, review, resize } = openForm(A, 103, 104);
  const { choice, error, notes } = await review(
    (old) => ({ ...resize(3840, 2160)(old), select: presetTiming }),
    before,
  );
  expect([choice.timing.horizontal.addTime, error, notes]).toEqual([3840, undefined, [expect.any(String)]]);
  const outputs = [103, 104].map((id) => ({ ...(findInterface(A, id) ?? expect.unreachable()), sn: A }));
  // The choice is an advanced one, so findOverload asks for one able connector in each group. For
  // a thumb timing it would name every connector that is over.
  expect(await findOverload(outputs, choice)).toBeUndefined();
});

test('every length can be set, in the steps of the connector and with room for sound', async () => {
  await startLivePage();
  const { review, before } = openForm(A, 103, 105);
  const start = await review((choice) => ({ ...choice, select: presetTiming }));
  expect(start).toMatchObject({ choice: { timing: { horizontal: { addTime: 1920, totalTime: 2200 } } } });
  // The note is about the SDI connector of the group, which takes no advanced timing.
  expect(start.notes.join()).toContain('12G SDI');

  // The form may be changed on while the device is asked for the lengths.
  const hurried = await review((choice) => ({
    ...choice,
    select: presetTiming,
    timing: { ...choice.timing, interlaced: 1 },
  }));
  // The edit to interlaced differs from the choice before, so withEdits lays it over the fetched
  // timing, and all lengths remain those of the device.
  expect(hurried.choice.timing).toEqual({ ...start.choice.timing, interlaced: 1 });

  const change = (totalTime: number) => (choice: TimingChoice) => ({
    ...choice,
    timing: { ...choice.timing, horizontal: { ...choice.timing.horizontal, totalTime } },
  });
  // This choice already is an advanced one, so the reviews below fetch no lengths and check the
  // field that changed.
  const from = { ...before, ...start.choice };
  // A total of 2040 leaves 2040 - 1920 = 120 for the blanking, which is below the 133 that sound
  // needs. The total of 2200 left 280.
  expect((await review(change(1920 + 120), from)).notes.join()).toContain('HBlank is less than 133');
  const over = await openForm(A, 103).review(change(9800), from);
  expect(over.error).toContain('Max bandwidth limit exceeded');
  expect(over.suggestion?.timing.horizontal.totalTime).toBeLessThan(9000);
});

test('the machine room bounds its connectors by capacity, steps and the rates that it works out itself', async () => {
  await startLivePage();
  await openProject('PRJ3');
  await untilLoaded();
  // The list of the opened project may arrive late, and openForm throws while the connector is
  // absent.
  await expect.poll(() => readDeviceInterfaceList(ROOM).length).toBeGreaterThan(0);
  const single = openForm(ROOM, 109);
  expect(single.offer.entries.every(({ capacity }) => capacity === ConnectorCapacity.SL)).toBe(true);

  const { before, offer, review } = openForm(ROOM, 101);
  expect(offer.isDynamic).toBe(true);
  const from = { ...startCustom(before, offer), select: custom };
  // The rate gives way before the size: the width stays at 8192, and the frame moves to the
  // nearest rate that the devices report. The corrected choice is then reviewed again.
  const wide = await review(withThumb({ width: 8192, height: 2160, frame: 60 }), from);
  // The notes are about the corrected choice, which fits.
  expect([wide.error, wide.notes]).toEqual([undefined, []]);
  expect(wide.choice.thumbTiming.frame).toBeLessThan(60);
  // This height exceeds the bandwidth even at the lowest rate, so the height is reduced.
  const high = await review(withThumb({ height: 7680 }), wide.choice);
  expect(high.choice.thumbTiming).toMatchObject({ width: 8192, frame: wide.choice.thumbTiming.frame });
  expect(high.choice.thumbTiming.height).toBeLessThan(3000);
  expect([high.error, high.notes, high.rates.includes(high.choice.thumbTiming.frame)]).toEqual([undefined, [], true]);

  const standardType = EdidTimingStandard.CVT_RBV3;
  // For a thumb timing, the sound note needs this standard and a blanking above zero. The note
  // names the screen whose mosaic contains the output.
  const reduced = await review(withThumb({ standardType, hBlank: 80 }), from);
  expect(reduced.notes.join()).toMatch(/HBlank is less than .* by Control wall\./);

  const start = await review((choice) => ({ ...choice, select: presetTiming }));
  // A step error is returned before any device is asked, so it comes without notes or a
  // suggestion.
  const uneven = {
    ...start.choice,
    timing: { ...start.choice.timing, horizontal: { ...start.choice.timing.horizontal, sync: 45 } },
  };
  expect((await review(() => uneven, start.choice)).error).toContain('Horizontal: Sync width must be a multiple of');

  // At this height the bandwidth ends at an odd length, which the connector does not count.
  const { timing } = start.choice;
  // Both choices share this height, so the horizontal total is the only changed field and the
  // suggestion is about it. fitToStep rounds the limit down: with a step of 8, a limit of 2203
  // would give 2203 - 3 = 2200.
  const tall = { ...start.choice, timing: { ...timing, vertical: { ...timing.vertical, totalTime: 1130 } } };
  const { suggestion, choice: tooLong } = await review(
    () => ({ ...tall, timing: { ...tall.timing, horizontal: { ...timing.horizontal, totalTime: 20_000 } } }),
    tall,
  );
  // Reviewing the suggestion itself shows that it passes both the step check and the bandwidth
  // check.
  expect((await review(() => suggestion ?? expect.unreachable(), tooLong)).error).toBeUndefined();
});

test('without a description, a connector takes the first size and all frame rates of its series', async () => {
  await startLivePage();
  const input = readDeviceInterfaceList(A).find(({ auxiliaryInfo: { connectorInfo } }) => {
    return connectorInfo.interfaceType === InterfaceCategory.Input && connectorInfo.type === InterfaceType.HDMI_2_0;
  });
  const device = readDeviceBaseInfo(A) ?? expect.unreachable();
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.baseInfo, { ...device, modelId: ModelId.KetlaPro });
  // Both store changes must precede readTimingOffer, which then has only the model to go by.
  deviceManager.updateDeviceStoreByKey(A, DeviceStoreKey.xml, undefined);
  const offer = readTimingOffer({ ...(input ?? expect.unreachable()), sn: A });
  const { width, height, frame } = offer.ranges.presetRanges;
  expect([offer.custom?.customDefault, offer.customRates.at(-1)]).toEqual([
    { width: 800, height: 600, refresh: 30 },
    144,
  ]);
  expect([width.min, height.min, frame.max]).toEqual([800, 600, 144]);
});

// test.for hands each row over as one array, which is why the callback destructures its first
// parameter.
test.for([
  [
    'the proposal of the connector',
    { wStep: 8, hStep: 1, customDefault: { width: 800, height: 600, refresh: 30 } },
    800,
    600,
    30,
  ],
  ['the size that is there', { wStep: 1, hStep: 1 }, 1280, 720, 50],
] as const)('a custom size begins with %s', ([, custom, width, height, frame]) => {
  const offer = { ...readTimingOffer(undefined), custom };
  const thumbTiming = { width: 1280, height: 720, frame: 50, interlaced: 1, standardType: 0 };
  const choice = { select: TimingSelect.custom, resolution: '', thumbTiming } as TimingChoice;
  // The scan goes from 1 to 0 in both cases, whichever size is taken.
  const begun = { width, height, frame, interlaced: 0, standardType: 0 };
  expect(startCustom(choice, offer).thumbTiming).toEqual(begun);
});
