import { expect, onTestFinished, test, vi } from 'vitest';
import type { IncidentDetails, IncidentName } from '../../../../../simulator/model/incidents';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { SubcardOnlineState } from '../../../foundation/enums/cards';
import { ScreenType } from '../../../foundation/enums/screen';
import { readDeviceSubcardList } from '../../../foundation/stores/readDeviceSections';
import { beginSession } from '../runner/benchSession';
import { productionConsoleLogState } from '../runner/productionLog';
import { type ProductionTest, productionTest } from '../runner/productionTest';
import { confirmNextStep, judgeTest, startTest, stopTest, useTestRun } from '../runner/testRunner';
import { followTestedDevice, takeUnderTest } from '../shell/testedDevice';
import { DEVICE_TESTS } from './deviceTests';
import { inputTest } from './inputTest';
import { readInterfaceLists } from './interfaceLists';
import { outputTest } from './outputTest';
import { sdi8ChoiceAtom } from './sdi8Test';
import { SELF_CHECK } from './selfCheck';
import { listOpticalPorts } from './testedConnectors';

const SN = 'SIM30006M';
const TWIN = 'SIM30006N';
const SETTING_UP = { timeout: 20_000 };

async function startBench(sn = SN) {
  vi.stubGlobal('window', globalThis);
  const { service, readSent } = await startLiveConsole();
  expect(await takeUnderTest(sn)).toBeUndefined();
  onTestFinished(stopTest);
  onTestFinished(followTestedDevice());
  const cause = <Name extends IncidentName>(name: Name, ...list: readonly IncidentDetails<Name>[]) => {
    for (const details of list) service.cause(sn, name, details);
  };
  const readDevice = (one = sn) => service.state.devices[one] ?? expect.unreachable(one);
  const readScreens = (one = sn) => readDevice(one).screenList.filter(({ type }) => type === ScreenType.normal);
  /** The sources on the programmes, by the outputs of their screens. */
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

const getTest = (wanted: string) => DEVICE_TESTS.find(({ key }) => key === wanted) ?? expect.unreachable(wanted);

const readReason = () => useTestRun.getState().reason;

test('the input that is plugged in last is on the one screen that the device has left', async () => {
  const { begin, cause, readPictures, readScreens } = await startBench();
  const othersBefore = readScreens(TWIN).length;
  const outcome = begin(inputTest);
  await expect.poll(() => readInterfaceLists().inputIds, SETTING_UP).toEqual([1]);
  expect(readPictures()).toEqual({ 101: [1] });
  expect(readScreens()[0]?.mosaic.window).toMatchObject({ width: 3840, height: 2160 });
  expect(readScreens(TWIN)).toHaveLength(othersBefore);

  cause('signal', { interfaceId: 32, signal: 'good' });
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [32] });
  // The other connectors of a card work only while this one does not.
  const { choose } = useTestRun.getState().live as { choose(id: number): void };
  choose(34);
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [34] });
  await expect.poll(() => productionConsoleLogState.get().at(-1)?.msg).toContain('No signal source connected');
  await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
  judgeTest(true);
  expect([await outcome, readReason()]).toEqual(['passed', undefined]);
}, 60_000);

test.for([
  [inputTest, 'PUT interface/preset-thumb-timing', 'POST vexhub/screen/normal-create', 0],
  [inputTest, 'POST vexhub/screen/normal-create', 'PUT vexhub/screen/mosaic', 0],
  [getTest('audioMatrix'), 'POST audio/matrix-mapping', 'POST audio/matrix-mapping', 1],
] as const)(
  'a set-up that is stopped goes no further, case %#',
  { timeout: 60_000 },
  async ([stopped, during, next, sentCount]) => {
    const { begin, service, readSent } = await startBench();
    service.faults.add({ kind: 'delay', endpoint: during, delayMs: 300 });
    const outcome = begin(stopped);
    await expect.poll(() => readSent(during), SETTING_UP).toHaveLength(1);
    stopTest();
    expect(await outcome).toBe('stopped');
    expect(readSent(next)).toHaveLength(sentCount);
  },
);

test('an output has a screen for as long as it is plugged in, and none can be passed unseen', async () => {
  const { begin, cause, readDevice, readPictures } = await startBench();
  const outcome = begin(outputTest);
  await expect.poll(() => useTestRun.getState().live, SETTING_UP).toBe(true);
  await new Promise((resolve) => setTimeout(resolve, 1500));
  judgeTest(true);
  expect(useTestRun.getState()).toMatchObject({ isJudged: false, isEnding: false });
  cause('signal', { interfaceId: 101, signal: 'good' }, { interfaceId: 102, signal: 'good' });
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [1], 102: [1] });
  // The connector has repeated the picture of its neighbour until now.
  cause('signal', { interfaceId: 112, signal: 'good' }, { interfaceId: 101, signal: 'none' });
  await expect.poll(readPictures, SETTING_UP).toEqual({ 102: [1], 112: [1] });
  await expect.poll(() => readInterfaceLists().overOutputIds).toEqual([101, 102, 112]);
  await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
  // A card that drops out is a fault, whatever the operator has seen.
  const slotId = readDevice().interfaceList.find(({ interfaceId }) => interfaceId === 112)?.slotId ?? 0;
  cause('card', { slotId, online: SubcardOnlineState.pullOut });
  expect([await outcome, readReason()]).toEqual(['failed', expect.stringContaining('Output card [OUT')]);
}, 60_000);

test('a device with a card that is out keeps its screens', async () => {
  const { begin, cause, readScreens } = await startBench();
  const before = readScreens().map(({ guid }) => guid);
  cause('card', { slotId: 0, online: SubcardOnlineState.pullOut });
  await expect.poll(() => readDeviceSubcardList(SN)[0]?.online).toBe(SubcardOnlineState.pullOut);
  expect(await begin(inputTest)).toBe('failed');
  expect(readReason()).toContain('Input card [IN 1]');
  expect(readScreens().map(({ guid }) => guid)).toEqual(before);
}, 60_000);

/** Lets the waits of a test pass quickly, but leaves the requests time for their answers. */
function hasten(): () => void {
  const wait = setTimeout;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  let isRunning = true;
  const pass = async () => {
    if (!isRunning) return;
    await vi.advanceTimersByTimeAsync(200);
    wait(() => void pass(), 20);
  };
  void pass();
  return () => {
    isRunning = false;
    vi.useRealTimers();
  };
}

test('a device measures what is plugged into it, and nothing else is a pass', async () => {
  const { begin, cause, readDevice } = await startBench();
  const genlockBefore = structuredClone(readDevice().genlockInfo);
  const measure = async () => {
    const outcomes: Record<string, string> = {};
    for (const key of ['genlock', 'ltcIn', 'usb', 'link', 'st2110']) {
      const outcome = begin(getTest(key));
      const stop = useTestRun.subscribe(({ isJudged }) => isJudged && judgeTest(true));
      outcomes[key] = `${await outcome} ${readReason() ?? ''}`.trim();
      stop();
    }
    return outcomes;
  };
  onTestFinished(hasten());
  expect(await measure()).toEqual({
    genlock: 'failed Frame rate: 60 Hz ≠ 50 Hz',
    ltcIn: 'failed LTC test result: Failed. Time: 00:00:00',
    usb: expect.stringContaining('failed Diagnostics result: Abnormal USB'),
    link: 'failed Diagnostics result: Abnormal',
    st2110: expect.stringContaining('failed IP input'),
  });
  cause(
    'deviceCable',
    { cable: 'genlock', isIn: true },
    { cable: 'usb', isIn: true },
    { cable: 'timecode', isIn: true },
  );
  cause('linkPort', { port: 0, status: 1 }, { port: 1, status: 1 });
  cause('signal', ...[61, 62, 161, 162].map((interfaceId) => ({ interfaceId, signal: 'good' as const })));
  expect(await measure()).toEqual({
    genlock: 'passed',
    ltcIn: 'passed',
    usb: 'passed',
    link: 'passed',
    st2110: 'passed',
  });
  expect(readDevice().genlockInfo).toEqual(genlockBefore);
}, 60_000);

test('what Quick Config sets up for fibres, SDI and LINK ports is on the device', async () => {
  const { begin, cause, readDevice, readPictures, readScreens } = await startBench();
  const judge = async (outcome: Promise<string>) => {
    await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
    judgeTest(true);
    expect([await outcome, readReason()]).toEqual(['passed', undefined]);
  };
  /** With nothing plugged in there is nothing to judge. */
  const cannotPassYet = async () => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    judgeTest(true);
    expect(useTestRun.getState()).toMatchObject({ isJudged: false, isEnding: false });
  };
  const channels = begin(getTest('sdi8'));
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [81, 83, 85, 87, 89, 90, 91, 92] });
  cause('signal', { interfaceId: 90, signal: 'good' });
  await judge(channels);
  sdi8ChoiceAtom.set(1);
  const others = begin(getTest('sdi8'));
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [82, 84, 86, 88, 89, 90, 91, 92] });
  await judge(others);

  const fibres = begin(getTest('optical'));
  await expect.poll(readPictures, SETTING_UP).toEqual({ 101: [1] });
  await cannotPassYet();
  cause('signal', { interfaceId: listOpticalPorts(SN)[0]?.interfaceId ?? 0, signal: 'good' });
  await judge(fibres);

  const matrix = begin(getTest('sdiMatrix'));
  const readMatrix = () => [221, 222, 223, 224].map((id) => readDevice().sdiMatrix[id]?.sourceId);
  await expect.poll(readMatrix, SETTING_UP).toEqual([1, 1, 1, 1]);
  cause('signal', { interfaceId: 89, signal: 'good' });
  await expect.poll(readMatrix, SETTING_UP).toEqual([89, 89, 89, 89]);
  await judge(matrix);

  const links = begin(getTest('linkIo'));
  await expect.poll(() => useTestRun.getState().toldId, SETTING_UP).toBe('production-link-io-start-qsfp');
  await cannotPassYet();
  cause('linkPort', { port: 0, status: 1 });
  await expect.poll(() => useTestRun.getState().isJudged, SETTING_UP).toBe(true);
  expect(readScreens()).toHaveLength(1);
  await judge(links);
}, 90_000);

test('sound is led out again, and each step at the LCD counts', async () => {
  const { begin, cause, readDevice, service } = await startBench();
  const sound = begin(getTest('audioMatrix'));
  await expect.poll(() => useTestRun.getState().isJudged || readReason(), SETTING_UP).toBe(true);
  const feeds = Object.entries(readDevice().audioRoutes).map((route) => route.map((header) => header?.split(',')[3]));
  // Analogue sound has outputs of its own.
  expect(feeds).toContainEqual(['101', '301']);
  expect(feeds).toContainEqual(['313', '311']);
  judgeTest(true);
  expect(await sound).toBe('passed');

  const lcd = begin(getTest('lcd'));
  await expect.poll(() => readDevice().bench.lcdSteps.length).toBe(4);
  // One lost answer says nothing of the steps.
  await expect.poll(() => useTestRun.getState().live).toBeDefined();
  service.faults.add({ kind: 'cutOff', endpoint: 'POST node/lcd-test', times: 1 });
  cause('lcdStep', ...[1, 2, 3, 4].map((step) => ({ step, isGood: step !== 3 })));
  expect([await lcd, readReason()]).toEqual(['failed', 'Test 3']);
  expect(readDevice().bench.lcdSteps).toEqual([]);
}, 60_000);

test('with LINK ports of the other kind, the cables are moved once', async () => {
  const { begin } = await startBench('SIM28942M');
  const outcome = begin(getTest('linkIo'));
  await expect.poll(() => useTestRun.getState().isNextAsked || readReason(), SETTING_UP).toBe(true);
  expect(useTestRun.getState()).toMatchObject({ isJudged: false, toldId: 'production-link-io-start-cxp1' });
  confirmNextStep();
  await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
  judgeTest(true);
  expect(await outcome).toBe('passed');
}, 60_000);

test.for(['SIM25116L', 'SIM25116A', 'SIM29711A'])(
  'the device %s, which takes no input and output cards, passes its self check without them',
  async (sn) => {
    const { begin, cause } = await startBench(sn);
    expect([await begin(SELF_CHECK), readReason()]).toEqual(['passed', undefined]);
    if (sn !== 'SIM25116L') return;
    cause('card', { slotId: 1, online: SubcardOnlineState.pullOut });
    expect(await begin(SELF_CHECK)).toBe('failed');
  },
);

test('a card that drops out during a test or before it fails that test, and a card that is back does not', async () => {
  const { begin, cause } = await startBench();
  const setCard = (online: SubcardOnlineState) => cause('card', { slotId: 10, online });
  const quiet = productionTest({ ...SELF_CHECK, key: 'quiet', run: ({ wait }) => wait(500) });
  setCard(SubcardOnlineState.pullOut);
  await expect.poll(() => readDeviceSubcardList(SN).map(({ online }) => online)).toContain(SubcardOnlineState.pullOut);
  expect(await begin(quiet), 'out since the scan').toBe('failed');
  await beginSession(SN);
  expect(await begin(quiet), 'still out at the next scan').toBe('failed');
  setCard(SubcardOnlineState.online);
  expect(await begin(quiet)).toBe('passed');
  const during = begin(quiet);
  setCard(SubcardOnlineState.pullOut);
  expect([await during, readReason()]).toEqual(['failed', expect.stringContaining('MVR')]);
  expect(await begin(quiet)).toBe('failed');
  setCard(SubcardOnlineState.online);
  expect(await begin(quiet)).toBe('passed');
});
