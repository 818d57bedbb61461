/*
 * Runs the colour check of a connector against faked endpoints, to see which questions are asked
 * in what order and how a warning names the connector. The fakes share one object, which logs the
 * requests, holds the estimates to answer with and tells whether frame rates are dynamic. The
 * table of cases relies on an empty list of estimates. The last test adds one that is never
 * removed, so it has to stay last.
 */
import { expect, test, vi } from 'vitest';
import { toastStore } from '../../../kit/toast/toast';
import { ColorDepth, ColorSpace } from '../../foundation/enums/colour';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { TimingSelect } from '../../foundation/enums/timing';
import { GlobalInstances } from '../../foundation/instances/globalInstances';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { isInterfaceColourCarried } from './interfaceBandwidth';

vi.mock('../../foundation/logging/logger');

/**
 * Mock factories are lifted above the imports, so what they use has to be created by vi.hoisted.
 */
const bench = vi.hoisted(() => {
  const asked: string[] = [];
  const estimates: object[] = [];
  const answer = (name: string) => async () => {
    asked.push(name);
    return { code: 0, message: '', data: estimates };
  };
  return { asked, answer, estimates, hasDynamicRate: 1 };
});
vi.mock('../../api/endpoints/interfaceTiming', () => ({
  postInterfaceDepthRectify: bench.answer('depths'),
  postInterfaceThumbtimingCheck: bench.answer('short timing'),
  postInterfaceTimingCheck: bench.answer('full timing'),
}));
vi.mock('../settings/section', () => ({ describeDevice: () => ({ number: () => bench.hasDynamicRate }) }));

function createInput(width: number, select = TimingSelect.presetThumbTiming) {
  // A width of 0 makes the height 0 as well, which stands for an input without a signal.
  const thumb = { width, height: width && 1080, frame: 60, interlaced: 0, standardType: 0 };
  return {
    sn: 'A',
    interfaceId: 1,
    timingSelect: { select },
    actualThumbTiming: thumb,
    presetThumbTiming: thumb,
    actualTiming: {},
    colorSpace: { preset: ColorSpace.RGB444 },
    colorDepth: { preset: ColorDepth.bit8 },
    auxiliaryInfo: { connectorInfo: { interfaceType: InterfaceCategory.Input } },
  } as unknown as DeviceInterface;
}

const SPACE = { tag: 'colorSpace', value: ColorSpace.YCbCr422 } as const;

// The two cases without a signal differ in the frame rate flag: with 1 the preset short timing is
// sent, with 0 the check returns true before it asks anything.
test.each([
  ['a new colour space is checked with the depths it allows', createInput(1920), SPACE, 1, ['depths', 'short timing']],
  [
    'a new depth needs no such question',
    createInput(1920),
    { tag: 'colorDepth', value: 10 } as const,
    1,
    ['short timing'],
  ],
  [
    'an advanced timing is checked whole',
    createInput(1920, TimingSelect.presetTiming),
    SPACE,
    1,
    ['depths', 'full timing'],
  ],
  ['so is every timing of a device with fixed frame rates', createInput(1920), SPACE, 0, ['depths', 'full timing']],
  ['an input without a signal is checked as it is set', createInput(0), SPACE, 1, ['depths', 'short timing']],
  ['without a signal there is no full timing to check', createInput(0), SPACE, 0, []],
])('%s', async (_case, record, change, hasDynamicRate, expected) => {
  bench.hasDynamicRate = hasDynamicRate;
  // Emptied in place, because the faked endpoints keep pushing to this same array.
  bench.asked.length = 0;
  expect(await isInterfaceColourCarried(record, change)).toBe(true);
  expect(bench.asked).toEqual(expected);
});

test('a connector that cannot carry a colour is named as it is printed, or for its timing after its slot', async () => {
  const record = createInput(1920);
  // The record under test has no alias, so CAM can come only from the stored copy.
  const printed = { ...record, auxiliaryInfo: { ...record.auxiliaryInfo, alias: 'CAM' } };
  GlobalInstances.getInstance().setDeviceManager(deviceManager);
  deviceManager.registerDevice('A');
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.interfaceList, [printed]);
  const subcards = [{ slotId: 2, connectors: [{ ...printed, index: 0 }] }];
  deviceManager.updateDeviceStoreByKey('A', DeviceStoreKey.baseInfo, { sn: 'A', subcards } as unknown as DeviceRecord);
  bench.estimates.push({ interfaceId: 1, currentBandwidth: 2, maxBandwidth: 1 });
  // The short check prefers the alias. The full one tries the slot first: slot id 2 shows as 3,
  // and the first connector in it as 1.
  for (const [hasDynamicRate, name] of [
    [1, 'CAM '],
    [0, 'IN 3-1 '],
  ] as const) {
    bench.hasDynamicRate = hasDynamicRate;
    toastStore.setState({ newest: undefined });
    expect(await isInterfaceColourCarried(record, { tag: 'colorDepth', value: 10 })).toBe(false);
    expect(toastStore.getState().newest?.text).toMatch(new RegExp(`^${name}`));
  }
});
