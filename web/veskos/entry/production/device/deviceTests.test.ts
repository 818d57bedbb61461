import { expect, onTestFinished, test, vi } from 'vitest';
import type { IncidentDetails, IncidentName } from '../../../../../simulator/model/incidents';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { ScreenType } from '../../../foundation/enums/screen';
import { readDeviceSubcardList } from '../../../foundation/stores/readDeviceSections';
import type { ProductionTest } from '../runner/productionTest';
import { judgeTest, startTest, stopTest, useTestRun } from '../runner/testRunner';
import { takeUnderTest } from '../shell/testedDevice';
import { inputTest } from './inputTest';
import { interfaceListsAtom } from './interfaceLists';
import { outputTest } from './outputTest';

const SN = 'SIM30006M';
const TWIN = 'SIM30006N';
const SETTING_UP = { timeout: 20_000 };

async function startBench(sn = SN) {
  vi.stubGlobal('window', globalThis);
  const { service, readSent } = await startLiveConsole();
  expect(await takeUnderTest(sn)).toBeUndefined();
  onTestFinished(stopTest);
  const cause = <Name extends IncidentName>(name: Name, ...list: readonly IncidentDetails<Name>[]) => {
    for (const details of list) service.cause(sn, name, details);
  };
  const readDevice = (one = sn) => service.state.devices[one] ?? expect.unreachable(one);
  const readScreens = (one = sn) => readDevice(one).screenList.filter(({ type }) => type === ScreenType.normal);
  /** The sources on the programmes, by output. */
  const readPictures = () =>
    Object.fromEntries(
      readScreens().map(({ screenId, mosaic }) => [
        mosaic.outputs.map(({ interfaceId }) => interfaceId).join(),
        readDevice()
          .layerList.filter((layer) => layer.layerIdObj.attachScreenId === screenId && layer.enable)
          .map(({ source }) => source.general.sourceId),
      ]),
    );
  return {
    service,
    readSent,
    cause,
    readDevice,
    readScreens,
    readPictures,
    begin: (one: ProductionTest) => startTest(one, sn),
  };
}

const readReason = () => useTestRun.getState().reason;

test('the input that is plugged in last is on the one screen that the device has left', async () => {
  const { begin, cause, readPictures, readScreens } = await startBench();
  const othersBefore = readScreens(TWIN).length;
  const outcome = begin(inputTest);
  await expect.poll(() => interfaceListsAtom.get().inputIds, SETTING_UP).toEqual([1]);
  expect(readPictures()).toEqual({ 101: [1] });
  expect(readScreens()[0]?.mosaic.window).toMatchObject({ width: 3840, height: 2160 });
  expect(readScreens(TWIN)).toHaveLength(othersBefore);

  cause('signal', { interfaceId: 32, signal: 'good' });
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [32] });
  // The other connectors of a card work only while this one does not.
  const { choose } = useTestRun.getState().live as { choose(id: number): void };
  choose(34);
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [34] });
  judgeTest(true);
  expect([await outcome, readReason()]).toEqual(['passed', undefined]);
}, 60_000);

test('an output has a screen for as long as it is plugged in', async () => {
  const { begin, cause, readPictures } = await startBench();
  cause('signal', { interfaceId: 101, signal: 'good' }, { interfaceId: 102, signal: 'good' });
  const outcome = begin(outputTest);
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [1], 102: [1] });
  // It has repeated the picture of its neighbour until now.
  cause('signal', { interfaceId: 112, signal: 'good' }, { interfaceId: 101, signal: 'none' });
  await expect.poll(readPictures, SETTING_UP).toEqual({ 102: [1], 112: [1] });
  judgeTest(false);
  expect(await outcome).toBe('failed');
  expect(interfaceListsAtom.get().overOutputIds).toEqual([101, 102, 112]);
}, 60_000);

test('a device with a card that is out keeps its screens', async () => {
  const { begin, cause, readScreens } = await startBench();
  const before = readScreens().map(({ guid }) => guid);
  cause('card', { slotId: 0, online: SubcardOnlineState.pullOut });
  await expect.poll(() => readDeviceSubcardList(SN)[0]?.online).toBe(SubcardOnlineState.pullOut);
  expect(await begin(inputTest)).toBe('failed');
  expect(readReason()).toContain('Input card');
  expect(readScreens().map(({ guid }) => guid)).toEqual(before);
}, 60_000);
