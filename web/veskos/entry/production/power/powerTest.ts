import { pause } from '../../../../common/pause';
import { deviceManager } from '../../../device/core/DeviceManager';
import { colon } from '../../../foundation/messages/colon';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { checkCardsOnline, checkConnectors, checkItself } from '../device/deviceStateChecks';
import { findFault } from '../runner/findFault';
import { type Follow, productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { isOnline } from '../shell/testedDevice';
import { PowerPlanView } from './PowerPlanView';
import { findPlanFlaw, type PowerPlan, powerPlanAtom } from './powerPlan';

export interface PowerCycles {
  passed: number;
  failed: number;
}

type Run = TestRun<PowerCycles>;

const BAUD_RATE = 9600;
const MS_PER_MINUTE = 60_000;
const POLLING_MS = 500;

const say = (id: MessageId) => formatProductionText({ id });

/** Waits for an answer of the shell, at most until the run ends. A shell that fails gives none. */
const untilAnswered = <Answer>({ until }: Run, answer: Promise<Answer>) =>
  until<Answer | undefined>(
    (onValue) => {
      answer.then(onValue, () => onValue(undefined));
      return () => {};
    },
    () => true,
  );

async function openPort(run: Run, com: string): Promise<void> {
  const bridge = window.desktopBridge;
  const open = async () => (await bridge?.handleSerialPowerControl({ bps: BAUD_RATE, uartCom: com })) === true;
  // Power that is off comes on again before the port is closed.
  run.atEnd(async () => {
    if ((await bridge?.handleSerialCloseAll(com)) !== true)
      throw new Error(say('production-power-test-logSerialCloseFailed'));
  });
  if (!(await untilAnswered(run, open()))) run.fail(say('production-power-test-logSerialOpenFailed'));
}

const followOnline =
  (sn: string): Follow<boolean> =>
  (onValue) => {
    onValue(isOnline(readDeviceBaseInfo(sn)));
    return deviceManager.watchSection(DeviceStoreKey.baseInfo, (changed, device) => {
      if (changed === sn) onValue(isOnline(device));
    });
  };

/** Takes the power away and gives it back. Gives what was wrong with the device after that. */
async function runCycle(run: Run, { com = '', powerOnMinutes }: PowerPlan): Promise<string | undefined> {
  const { sn, log, until, fail } = run;
  let wasOff = false;
  const stop = followOnline(sn)((isThere) => {
    wasOff ||= !isThere;
  });
  try {
    const isDone = await untilAnswered(run, Promise.resolve(window.desktopBridge?.handleSerialPowerStart(com)));
    if (isDone !== true) fail(say('production-power-test-logSerialOpenFailed'));
  } finally {
    stop();
  }
  // The controller may be that of another device.
  if (!wasOff) return say('production-power-stayed-on');
  const isBack = await Promise.race([
    until(followOnline(sn), Boolean),
    run.wait(powerOnMinutes * MS_PER_MINUTE).then(() => false),
  ]);
  if (!isBack) return say('production-test-log-deviceOffline');

  const checks: readonly (readonly [MessageId, (part: Run) => unknown])[] = [
    ['production-power-test-logInitLoadFailed', loadDevice],
    ['production-power-test-logCheckOnlineFailed', checkCardsOnline],
    ['production-power-test-logCheckInterfaceFailed', checkConnectors],
    ['production-power-test-logCheckSelfCheckFailed', (part) => checkItself(part)],
  ];
  const faults: string[] = [];
  for (const [id, check] of checks) {
    const error = await findFault(run, check);
    if (!error) continue;
    log(id, { error });
    faults.push(error);
  }
  return faults.length > 0 ? faults.join(', ') : undefined;
}

async function loadDevice({ sn, fail }: Run): Promise<void> {
  const { baseInfo, interfaceList, xml } = DeviceStoreKey;
  const isLoaded = await deviceManager.reloadSections(sn, [baseInfo, interfaceList, xml]);
  if (!isLoaded) fail(say('production-test-log-getDeviceStatusFailed'));
}

/** Waits for a device whose power may just have come on again. One that stays away is faulty. */
async function findLostPower(sn: string, limitMs: number): Promise<string | undefined> {
  const endMs = performance.now() + limitMs;
  while (!isOnline(readDeviceBaseInfo(sn))) {
    if (performance.now() > endMs) return say('production-test-log-deviceOffline');
    await pause(POLLING_MS);
  }
  return undefined;
}

async function cyclePower(run: Run): Promise<void> {
  const { log, show, wait, settle, fail } = run;
  const plan = powerPlanAtom.get();
  const { com = '', isByCount, count, intervalMinutes } = plan;
  const flaw = findPlanFlaw(plan);
  if (flaw) fail(say(flaw));
  await openPort(run, com);
  if (!isByCount) log('production-power-test-logTimeStart', { time: intervalMinutes });

  const cycles: PowerCycles = { passed: 0, failed: 0 };
  const describeFailures = () => `${say('production-test-result-fail')}${colon()}${cycles.failed}`;
  for (let index = 1; !isByCount || index <= count; index++) {
    const nextMs = performance.now() + intervalMinutes * MS_PER_MINUTE;
    show({ ...cycles });
    if (isByCount) log('production-power-test-logCountStart', { current: index });
    const fault = await runCycle(run, plan);
    cycles[fault ? 'failed' : 'passed']++;
    show({ ...cycles });
    const result = fault
      ? `${say('production-test-result-fail')}${colon()}${fault}`
      : say('production-test-result-pass');
    if (isByCount) log('production-power-test-logCountDone', { index, result });
    else log('production-power-test-logTimeTickDone', { result });

    if (cycles.failed > 0) settle(false, describeFailures());
    else if (!isByCount) settle(true, undefined, () => findLostPower(run.sn, plan.powerOnMinutes * MS_PER_MINUTE));
    if (!isByCount) await wait(Math.max(0, nextMs - performance.now()));
  }
  if (cycles.failed > 0) fail(describeFailures());
}

/** Takes the power of the device away again and again, and looks each time whether it comes back whole. */
export const POWER_TEST = productionTest<PowerCycles>({
  key: 'powerTest',
  titleId: 'nav-console-powerTest',
  stepIds: ['production-power-test-tip'],
  stopButtonId: 'production-power-test-statusRunning',
  stopId: 'production-power-test-logManualStop',
  judge: 'test',
  restartsDevice: true,
  run: cyclePower,
  Live: PowerPlanView,
});
