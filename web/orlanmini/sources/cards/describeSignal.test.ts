/*
 * Checks what is said about a source and where its picture is found: timing text, connector name,
 * crop rectangle, stream window, device and backup state. Nearly all cases vary one input with the
 * number 7 on device A, and a crop cut from that input. The device cases use bare link data
 * instead, and the window cases add hand-made streams that list input 7.
 */
import { expect, test } from 'vitest';
import { OnOff } from '../../../veskos/foundation/enums/screen';
import { type EdidTimingStandard, InterlaceMode } from '../../../veskos/foundation/enums/timing';
import type { SourceBackupRecord } from '../../../veskos/foundation/types/sourceBackup';
import { InterfaceType, SignalState, SourceLinkMode, SourceType } from '../../model/enums';
import type { SignalRecord, SourceThumb } from '../model/records';
import { toCropSignalRecord, toSignalRecord } from '../model/signalRecords';
import {
  findSignalWindow,
  findSourceEchoParams,
  formatConnector,
  formatSourceTiming,
  getCropRect,
  type InputEchoParams,
  isBackupInUse,
} from './describeSignal';

/**
 * Interlaced on purpose, so that the cases show which texts carry the "i" and which leave it out.
 */
const TIMING = {
  width: 1920,
  height: 1080,
  frame: 50,
  interlaced: InterlaceMode.Interlaced,
  standardType: 0 as EdidTimingStandard,
};
const NO_TIMING = { ...TIMING, width: 0, height: 0, frame: 0 };
/**
 * It has no connector type, so a case that depends on one must add it.
 */
const THUMB: SourceThumb = { sourceId: 7, sn: 'A', state: SignalState.haveSignal, actualThumbTiming: TIMING };
const CROP = toCropSignalRecord(
  {
    cropId: 3,
    cropIdObj: { sourceId: 7 },
    crop: { xRatio: 99_000, yRatio: 50_000, widthRatio: 1000, heightRatio: 50_000 },
  },
  THUMB,
);

// The crop is 1000 / 100,000 of 1920 wide, about 19 pixels, which is raised to the least size of
// 64. Half of 1080 gives 540. USB3 skips the check of the state, while a merged source without a
// signal still gets a text, though without the "i".
test.each<[what: string, signal: SignalRecord, text: string]>([
  ['of an input', toSignalRecord(THUMB), '1920x1080i@50Hz'],
  ['of a crop, which is never too narrow', CROP, '64x540i@50Hz'],
  ['without a signal', toSignalRecord({ ...THUMB, state: SignalState.noSignal }), '--'],
  ['that the device does not know', toSignalRecord({ ...THUMB, actualThumbTiming: NO_TIMING }), '--'],
  [
    'of USB3 in any state',
    toSignalRecord({ ...THUMB, state: SignalState.noSignal, type: InterfaceType.USB3 }),
    '1920x1080i@50Hz',
  ],
  [
    'of a merged source',
    toSignalRecord({ ...THUMB, state: SignalState.noSignal, type: InterfaceType.MosaicSource }),
    '1920x1080@50Hz',
  ],
])('the timing %s', (_, signal, text) => {
  expect(formatSourceTiming(signal)).toBe(text);
});

test('a source without a known connector names none', () => {
  expect(formatConnector(toSignalRecord(THUMB))).toBe('--');
  expect(formatConnector(toSignalRecord({ ...THUMB, type: InterfaceType.HDMI_2_0 }))).toBe('HDMI 2.0');
});

test('a crop is cut out of the picture of its input, within its edges', () => {
  // The left edge would be 1920 × 0.99, about 1901, but it is held at 1920 - 64 = 1856 so that the
  // widened crop still ends inside the picture.
  expect(getCropRect(CROP)).toEqual({ x: 1856, y: 540, width: 64, height: 540, sourceW: 1920, sourceH: 1080 });
  const window = { x: 0, y: 0, width: 192, height: 108 };
  const stream = { index: 2, id: 2, url: '', width: 192, height: 108 };
  const echoLayout = [{ source: { sourceType: SourceType.input, sourceId: 7 }, window }];
  const params = { ...toParams('A'), layersEcho: [{ ...stream, echoLayout }] } as unknown as InputEchoParams;
  expect(findSignalWindow(CROP, params)).toMatchObject({ streamId: 2, window });
  // Crops and merged sources are both looked up as inputs, so this one finds the same window by
  // its number 7.
  const merged = toSignalRecord({ ...THUMB, sourceType: SourceType.splice, type: InterfaceType.MosaicSource });
  expect(findSignalWindow(merged, params)).toMatchObject({ streamId: 2, window });
  // The same number means another input on the device that a linked source comes from.
  const sourceInfo = { identify: '0a:0b:0c', sourceId: 8, sourceType: 0 };
  // The link's number 8 replaces the source's own 7, and the stream lists only 7, so nothing is
  // found.
  const linked = toSignalRecord({ ...THUMB, linkInfo: { isLink: SourceLinkMode.link, shared: 0, sourceInfo } });
  expect(findSignalWindow(linked, params)).toBeUndefined();
});

test('the stream shows a merged source among the inputs, and never an input for a camera of the same number', () => {
  const window = { x: 0, y: 0, width: 192, height: 108 };
  const echoLayout = [{ source: { sourceType: SourceType.input, sourceId: 7 }, window }];
  const params = { ...toParams('A'), layersEcho: [{ index: 2, echoLayout }] } as unknown as InputEchoParams;
  const find = (sourceType: SourceType) => findSignalWindow(toSignalRecord({ ...THUMB, sourceType }), params)?.window;
  // A camera keeps its own kind in the lookup, so the window of input 7 does not match it.
  expect([find(SourceType.splice), find(SourceType.IPC)]).toEqual([window, undefined]);
});

const toParams = (sn: string): InputEchoParams => ({ sn, echoState: OnOff.on, layersEcho: [] });
/**
 * Must stand above the table below, which calls it while the file loads. `toParams` is first
 * called when a test runs.
 */
const linkTo = (sn: string, identify = '') =>
  ({
    isLink: SourceLinkMode.link,
    sourceInfo: { sn, identify, sourceId: 1, sourceType: 2 },
  }) as SignalRecord['linkInfo'];

// Each letter of `devices` is one device. A linked device that is missing falls back on the others
// only if there is exactly one: with AB that leaves B, with ABC it leaves two and so none. A link
// with an `identify` never falls back.
test.each<[what: string, source: Parameters<typeof findSourceEchoParams>[0], devices: string, found?: string]>([
  ['its own device', { sn: 'A' }, 'AB', 'A'],
  ['the device that it is linked to', { sn: 'A', linkInfo: linkTo('B') }, 'ABC', 'B'],
  ['the only other device', { sn: 'A', linkInfo: linkTo('X') }, 'AB', 'B'],
  ['no other device than the one that it names', { sn: 'A', linkInfo: linkTo('', '0a:0b:0c') }, 'AB', undefined],
  ['none of several others', { sn: 'A', linkInfo: linkTo('X') }, 'ABC', undefined],
  ['none without devices', { sn: 'A' }, '', undefined],
])('a source is shown by %s', (_, source, devices, found) => {
  expect(findSourceEchoParams(source, [...devices].map(toParams))?.sn).toBe(found);
});

test.each<[what: string, pair: Partial<SourceBackupRecord>, isInUse: boolean]>([
  ['the backup is on', { usingSourceId: 9 }, true],
  ['the main source is on', { usingSourceId: 7 }, false],
  ['it is the backup itself', { primarySourceId: 8, usingSourceId: 9 }, false],
])('a source whose pair says that %s: %s', (_, pair, isInUse) => {
  const types = {
    primarySourceType: SourceType.input,
    backupSourceType: SourceType.input,
    usingSourceType: SourceType.input,
  };
  // The pair of the row comes last, so it overrides main source 7 and backup 9. In the third row
  // the main source is 8, so source 7 is not the main one, even though 9 is in use.
  const backupData = { primarySourceId: 7, backupSourceId: 9, ...types, ...pair } as unknown as SourceBackupRecord;
  expect(isBackupInUse(toSignalRecord({ ...THUMB, backupData }))).toBe(isInUse);
});
