import { expect, onTestFinished, test, vi } from 'vitest';
import type { IncidentDetails, IncidentName } from '../../../../../simulator/model/incidents';
import { startLivePage } from '../../../../../tests/support/livePage';
import { LightType } from '../../../foundation/enums/consoleSettings';
import { ConsoleFan } from '../../../foundation/enums/consoleTests';
import { ControlKind, KnobPushRodIndex } from '../../../foundation/enums/desk';
import { ProductionTestItem as Item } from '../../../foundation/enums/productionTests';
import { pageStorage } from '../../../foundation/storage/pageStorage';
import { toCssColour } from '../../../foundation/utils/cssColours';
import { ProductionLogType, productionConsoleLogState } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { confirmNextStep, judgeTest, startTest, stopTest, useTestRun } from '../runner/testRunner';
import { MACHINE_TESTS } from './consoleTests';
import { putConsoleBack } from './leftOnConsole';
import { LAMPS } from './lightTests';

const SN = 'SIM30006A';
const CONSOLE = 'CONSOLE-1';

const getTest = (wanted: string): ProductionTest =>
  MACHINE_TESTS.find(({ key }) => key === wanted) ?? expect.unreachable(wanted);

async function startConsoleTest(key: string) {
  vi.stubGlobal('window', globalThis);
  const { service } = await startLivePage({ waits: false });
  const cause = <Name extends IncidentName>(name: Name, ...list: readonly IncidentDetails<Name>[]) => {
    for (const details of list) service.cause(SN, name, details);
  };
  const begin = () => startTest(getTest(key), CONSOLE);
  const untilShown = () => expect.poll(() => useTestRun.getState().live).toBeDefined();
  return { service, cause, begin, untilShown, readTests: () => Object.keys(service.state.consoleBench.tests) };
}

/** Passes a test as soon as the operator has seen what it is about. */
async function passWhenSeen(): Promise<void> {
  judgeTest(true);
  expect(useTestRun.getState().isEnding).toBe(false);
  await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
  judgeTest(true);
}

const DRIVES = ['USB-1', 'USB-2', 'USB 1', 'USB 2', 'USB 3', 'USB 4'] as const;

test('the drives pass once every port has one, and the console is told that the test has ended', async () => {
  const { cause, begin, untilShown, readTests } = await startConsoleTest('usb_plug');
  const outcome = begin();
  await untilShown();
  expect(readTests()).toEqual([String(Item.startConsole), String(Item.usb_plug)]);
  cause('usbDrive', ...DRIVES.slice(1).map((port) => ({ port, isIn: true })));
  cause('usbDrive', { port: 'USB 3', isIn: false }, { port: 'USB-1', isIn: true });
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(useTestRun.getState().isRunning).toBe(true);
  cause('usbDrive', { port: 'USB 3', isIn: true });
  expect(await outcome).toBe('passed');
  expect(readTests()).toEqual([]);
});

test('drives whose reports get lost pass all the same', async () => {
  const { cause, begin, service } = await startConsoleTest('usb_plug');
  service.faults.add({ kind: 'disorder', seed: 1, maxDelayMs: 0, twicePercent: 0, lostPercent: 100 });
  cause('usbDrive', ...DRIVES.map((port) => ({ port, isIn: true })));
  expect(await begin()).toBe('passed');
});

test('each colour fills the other screens of the console too, until the operator judges', async () => {
  const { begin, service, untilShown } = await startConsoleTest('screen_bad_spot');
  const outcome = begin();
  await untilShown();
  const colours = new Set<unknown>();
  while (!useTestRun.getState().isJudged) {
    const { live } = useTestRun.getState();
    const { colour, next } = live as { colour: string; next(): void };
    await expect
      .poll(() => service.state.consoleBench.screenColour)
      .toSatisfy((color) => {
        return color && toCssColour(color) === colour;
      });
    colours.add(colour);
    next();
    const hasGoneOn = () => useTestRun.getState().isJudged || useTestRun.getState().live !== live;
    await expect.poll(hasGoneOn).toBe(true);
  }
  expect(colours.size).toBe(5);
  judgeTest(false);
  expect(await outcome).toBe('failed');
  expect(service.state.consoleBench.screenColour).toBeUndefined();
});

test('what a crashed page has left on the console is put back by the next one', async () => {
  const { begin, service, readTests } = await startConsoleTest('screen_test');
  const before = service.state.lights;
  const outcome = begin();
  await expect.poll(() => service.state.lights).not.toEqual(before);
  expect(readTests()).not.toEqual([]);
  // All that the next page knows of this run is what was stored.
  await putConsoleBack();
  expect([readTests(), service.state.lights]).toEqual([[], before]);
  stopTest();
  expect(await outcome).toBe('stopped');
});

test('a test starts although the note of earlier ones is damaged', async () => {
  const { begin, untilShown } = await startConsoleTest('usb_plug');
  pageStorage.setItem('production-left-on-console', '{"tests":');
  const outcome = begin();
  await untilShown();
  stopTest();
  expect(await outcome).toBe('stopped');
});

test('a port that finds no drive can only be failed', async () => {
  const { begin, untilShown } = await startConsoleTest('usb_plug');
  const outcome = begin();
  await untilShown();
  judgeTest(true);
  judgeTest(false);
  expect(await outcome).toBe('failed');
});

test('the displays of the keys are lit round after round', async () => {
  const { begin, untilShown, service } = await startConsoleTest('physical_key');
  const outcome = begin();
  await untilShown();
  const first = service.state.consoleBench.tests[Item.physical_key]?.run;
  service.happen(({ state, machine }) => {
    const running = state.consoleBench.tests[Item.physical_key];
    if (running) running.sinceMs = machine.now() - 60_000;
  });
  await expect.poll(() => service.state.consoleBench.tests[Item.physical_key]?.run).toBeGreaterThan(first ?? 0);
  await passWhenSeen();
  expect(await outcome).toBe('passed');
});

test('the outputs of timecode take turns at the one input, and the log of the device tells each', async () => {
  const { cause, begin, untilShown } = await startConsoleTest('ltc_mtc');
  const outcome = begin();
  await untilShown();
  for (const port of ['LTC-OUT 1', 'LTC-OUT 2', 'MTC-OUT'] as const) {
    cause('benchCable', { port, isIn: true }, { port, isIn: false });
  }
  expect(await outcome).toBe('passed');
  const log = productionConsoleLogState.get().filter(({ logType }) => logType === ProductionLogType.device);
  expect(log.flatMap(({ msg }) => (msg.startsWith('LTC') ? msg : []))).toEqual([
    'LTC-OUT 1: Connected',
    'LTC-OUT 1: Disconnected',
    'LTC-OUT 2: Connected',
    'LTC-OUT 2: Disconnected',
  ]);
});

test.for([
  [true, 'passed'],
  [false, 'failed'],
] as const)('with the Ethernet cable in: %s, the test has %s', async ([isIn, expected]) => {
  const { cause, begin } = await startConsoleTest('newwork_link');
  cause('lanLoop', { isIn });
  expect(await begin()).toBe(expected);
});

test('a broken part fails the self check by its name, and a console that refuses fails with its reason', async () => {
  const { cause, begin, service } = await startConsoleTest('device_self_check');
  cause('consolePart', { part: 'DDR', isBroken: true });
  expect([await begin(), useTestRun.getState().reason]).toEqual(['failed', 'DDR']);
  cause('consolePart', { part: 'DDR', isBroken: false });
  expect(await begin()).toBe('passed');
  service.faults.add({
    kind: 'refusal',
    code: 7,
    message: 'busy',
    times: 1,
    endpoint: 'PUT vexhub/video-station/agingtest/notify',
  });
  expect(await begin()).toBe('failed');
});

test('drives that have not been measured and a hinge that was not moved cannot be passed', async () => {
  const { cause, begin, untilShown } = await startConsoleTest('usb_read_write');
  const drives = begin();
  await untilShown();
  judgeTest(true);
  cause('usbDrive', { port: 'USB-1', isIn: true });
  await passWhenSeen();
  expect(await drives).toBe('passed');
  const hinge = startTest(getTest('shaft'), CONSOLE);
  await untilShown();
  judgeTest(true);
  cause('hinge', { isClosed: true });
  await expect.poll(() => useTestRun.getState().live).toMatchObject({ isClosureFound: true });
  cause('hinge', { isClosed: false });
  await passWhenSeen();
  expect(await hinge).toBe('passed');
});

test('every key has to be pressed once after the start', async () => {
  const { cause, begin, untilShown } = await startConsoleTest('keyboard');
  cause('benchKeys', {});
  const outcome = begin();
  await untilShown();
  expect(useTestRun.getState().live).toEqual(new Set());
  cause('benchKeys', { keys: [3] }, {});
  expect(await outcome).toBe('passed');
});

test('the screens are as bright after the test as before', async () => {
  const { begin, service, untilShown } = await startConsoleTest('screen_test');
  const readScreens = () => service.state.lights.filter(({ lightType }) => lightType === LightType.screen);
  const before = readScreens();
  const outcome = begin();
  await untilShown();
  await expect.poll(() => readScreens().map(({ brightness }) => brightness)).toEqual([10, 10, 10]);
  await expect.poll(() => readScreens()[0]?.brightness).toBe(30);
  stopTest();
  expect(await outcome).toBe('stopped');
  expect(readScreens()).toEqual(before);
});

test('faders pass their own step at both ends; then the operator judges their lights', async () => {
  const { begin, service, cause, untilShown } = await startConsoleTest('midi_push');
  const before = service.state.lights;
  const outcome = begin();
  await untilShown();
  const faders = Array.from({ length: 8 }, (_, at): KnobPushRodIndex => KnobPushRodIndex.pushRod1 + at);
  // The last fader comes from the factory uncalibrated, and has to read its whole travel here.
  cause('leverDrifts', { index: 8, readsShortBy: 0 });
  const push = (value: number, indexes = faders) =>
    cause('moveControl', ...indexes.map((index) => ({ type: ControlKind.pushRod as const, index, value })));
  push(100);
  push(40);
  judgeTest(true);
  expect(useTestRun.getState().isNextAsked).toBe(false);
  push(0);
  await expect.poll(() => useTestRun.getState().isNextAsked).toBe(true);
  confirmNextStep();
  const readColour = () => service.state.lights.find(({ lightType }) => lightType === LightType.midibar)?.color;
  await expect.poll(readColour).toEqual({ R: 255, G: 0, B: 0 });
  await expect.poll(readColour).toEqual({ R: 0, G: 255, B: 0 });
  await expect.poll(() => useTestRun.getState().isJudged).toBe(true);
  judgeTest(true);
  expect(await outcome).toBe('passed');
  expect(service.state.lights).toEqual(before);
  expect(service.state.desk.midiBindings).toEqual([]);
});

test('fans that are stopped before the monitor of the computer has started are not left in a test', async () => {
  const { begin, readTests } = await startConsoleTest('fans_test');
  let startMonitor: (() => void) | undefined;
  vi.stubGlobal('desktopBridge', {
    handleStartConsoleMonitor: () =>
      new Promise<void>((resolve) => {
        startMonitor = resolve;
      }),
    handleCloseConsoleMonitor() {},
    writeLogFile: async () => ({ code: 0 }),
  });
  const outcome = begin();
  await expect.poll(() => startMonitor).toBeDefined();
  stopTest();
  startMonitor?.();
  expect(await outcome).toBe('stopped');
  expect(readTests()).toEqual([]);
});

test.for([
  [{}, 'passed'],
  [{ perCent: 16 }, 'failed'],
  [{ computer: { speedRpm: 0, temperature: 41 } }, 'failed'],
  [{ computer: undefined }, 'failed'],
] as const)('after three gears, fans with %o have %s', async ([faults, expected]) => {
  const computer = 'computer' in faults ? faults.computer : { speedRpm: 0, temperature: 40 };
  const { begin, cause, service } = await startConsoleTest('fans_test');
  vi.stubGlobal('desktopBridge', {
    handleStartConsoleMonitor: async () => true,
    handleGetConsoleMonitorInfo: async () => ({ fans: [computer] }),
    handleCloseConsoleMonitor() {},
    writeLogFile: async () => ({ code: 0 }),
  });
  cause('fanError', { kind: ConsoleFan.mcu, index: 2, perCent: 'perCent' in faults ? faults.perCent : -10 });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const gears = new Set<number | undefined>();
  let outcome: string | undefined;
  void begin().then((ended) => {
    outcome = ended;
  });
  while (!outcome) {
    await vi.advanceTimersByTimeAsync(100);
    await new Promise((resolve) => setImmediate(resolve));
    gears.add(service.state.consoleBench.tests[Item.fans_test]?.gear);
    if (useTestRun.getState().isJudged) judgeTest(true);
  }
  expect(outcome).toBe(expected);
  if (expected === 'passed') expect([...gears]).toEqual([undefined, 1, 3, 5]);
});

test('two quick swipes lead to the next picture but one, and both screens have to be swiped', async () => {
  const { begin, cause, service, untilShown } = await startConsoleTest('interface_test');
  const outcome = begin();
  await untilShown();
  const { sources, swipe } = useTestRun.getState().live as { sources: { index: number }[]; swipe(): void };
  swipe();
  swipe();
  await expect.poll(() => service.state.consoleBench.shownSource).toBe(sources[2]?.index);
  swipe();
  cause('smartScreenSwipe', {}, {}, {});
  await passWhenSeen();
  expect(await outcome).toBe('passed');
});

test.for([
  ['interface_test', 'GET vexhub/video-station/system/mvr-state-list', 'sources'],
  ['screen_test', 'PUT vexhub/video-station/peripheral/light', undefined],
] as const)('one lost answer leaves the verdict on %s to the operator', async ([key, endpoint, part]) => {
  const { begin, service, untilShown } = await startConsoleTest(key);
  const outcome = begin();
  await untilShown();
  service.faults.add({ kind: 'cutOff', endpoint, times: 1 });
  const readShown = () => {
    const { live } = useTestRun.getState();
    return part ? Reflect.get(live as object, part) : live;
  };
  for (let step = 0; step < 2; step++) await expect.poll(readShown, { timeout: 4000 }).not.toBe(readShown());
  judgeTest(false);
  expect([await outcome, useTestRun.getState().reason]).toEqual(['failed', undefined]);
});

test('the lamps go dark before the first one lights up, also when one answer is lost', async () => {
  const { begin, service, untilShown } = await startConsoleTest('peripheral_light');
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/video-station/peripheral/light', times: 1 });
  const outcome = begin();
  await untilShown();
  const later = service.state.lights.filter(({ lightType }) => LAMPS.slice(1).includes(lightType));
  expect(new Set(later.map(({ brightness }) => brightness))).toEqual(new Set([0]));
  stopTest();
  expect(await outcome).toBe('stopped');
});

test('a console whose answer to a start is lost is judged by what it tells', async () => {
  const { begin, service, untilShown } = await startConsoleTest('physical_key');
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/video-station/agingtest/notify', times: 1 });
  const outcome = begin();
  await untilShown();
  judgeTest(false);
  expect([await outcome, useTestRun.getState().reason]).toEqual(['failed', undefined]);
});

test('knobs are turned round by steps or fractions, and the button for the next step passes them', async () => {
  const { begin, cause, untilShown } = await startConsoleTest('midi_knob');
  const outcome = begin();
  await untilShown();
  const { knob1, knob2, knob3, knob4 } = KnobPushRodIndex;
  const turn = (value: number) =>
    cause(
      'moveControl',
      ...[knob1, knob2, knob3, knob4].map((index) => ({ type: ControlKind.knob, index, value }) as const),
    );
  for (let step = 0; step < 250; step++) turn(0.004);
  turn(-0.5);
  expect(useTestRun.getState().isNextAsked).toBe(false);
  turn(-10);
  for (const isJudged of [false, true]) {
    await expect.poll(() => useTestRun.getState()).toMatchObject({ isNextAsked: true, isJudged });
    confirmNextStep();
  }
  expect(await outcome).toBe('passed');
});
