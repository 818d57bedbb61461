/*
 * Defines the tests of a device's boards and the order in which they run. A test asks the device
 * through a board command or an endpoint, picks out what is abnormal, and fails with a reason that
 * names the faulty parts. The order matters, since the change to the test program comes before the
 * tests that read the boards. Tests made with ownTest also send the device a stop command at their
 * end. The list for whole devices is filtered from the same entries, so a change to a shared test
 * reaches both.
 */
import { isSuccess } from '../../../api/client/serviceReply';
import { putNodeClock } from '../../../api/endpoints/nodeSettings';
import { getNodeSubcardVersionMatch, postNodeLcdTest } from '../../../api/endpoints/productionTests';
import { deviceManager } from '../../../device/core/DeviceManager';
import { DEFAULT_NODE_ID } from '../../../foundation/config/pageKeys';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceSubcardList } from '../../../foundation/stores/readDeviceSections';
import type { BoardTestKey } from '../../../foundation/types/boardTests';
import { needFor } from '../aging/ageingRequests';
import { isAtStandardSpeed } from '../console/judgeFan';
import { checkCardsOnline, checkConnectors, checkItself, nameSlot } from '../device/deviceStateChecks';
import { untilDeviceIsLoaded } from '../device/followDevice';
import { isCardOnline } from '../device/interfaceTools';
import { commandBoard, readBoard } from '../requests/boardReadings';
import { noteTestProgram } from '../runner/benchSession';
import { type ProductionTest, productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';

type Run = TestRun<never>;

const { start, stop } = ProductionTestCommand;
const { pass } = MachineTestState;

/** How long a device may take to change its program, for which it may restart. */
const MODE_LIMIT_MS = 120_000;
/**
 * The pause between two questions. With the limit of 120 000 ms this makes at most about 120
 * questions, and fewer when the answers are slow.
 */
const POLLING_MS = 1000;

const say = (id: MessageId) => formatProductionText({ id });

/**
 * Everything other than on is described as the normal mode.
 */
const describeMode = (mode: OnOff) =>
  say(mode === OnOff.on ? 'production-test-device-modeTest' : 'production-test-device-modeNormal');

/** Fails the test with these faults, each of which is logged. */
function failWith({ note, fail }: Run, faults: readonly string[]): void {
  // All faults are noted one by one before the test fails with them joined, as in "IN 1, IN 4". An
  // empty list does nothing, so callers can pass their findings on without a check of their own.
  for (const fault of faults) note(fault);
  if (faults.length > 0) fail(faults.join(', '));
}

/** Waits until the device runs the test program, or its own again. While it restarts, nobody answers. */
export async function hasMode(sn: string, mode: OnOff, wait: (ms: number) => Promise<void>): Promise<boolean> {
  // Taken from performance.now, which does not jump when the clock of the station is set. The
  // limit is checked only before a question, so the last answer may come somewhat after it.
  const endMs = performance.now() + MODE_LIMIT_MS;
  while (performance.now() < endMs) {
    const reply = await commandBoard(sn, 'deviceMode', start);
    // A failed reply and the wrong mode are treated alike: both mean not yet, and the loop asks
    // again.
    if (isSuccess(reply) && reply.data?.mode === mode) return true;
    await wait(POLLING_MS);
  }
  return false;
}

/**
 * Only finds out and reports the mode. Neither mode is a fault here, but the session learns which
 * one it is, and the connection picture follows.
 */
async function readMode(run: Run): Promise<void> {
  const { mode } = await readBoard(run, 'deviceMode', 'mode');
  noteTestProgram(run.sn, mode === OnOff.on);
  run.log('production-test-log-currentDeviceMode', { mode: describeMode(mode) });
}

async function enterTestMode(run: Run): Promise<void> {
  const { sn, need, wait, fail, log } = run;
  const reply = await commandBoard(sn, 'modeChange', start);
  // Noted before the answer is judged, so a device whose change fails or takes too long still
  // counts as one with the test program.
  noteTestProgram(sn, true);
  // A board that restarts for its new mode may leave without an answer. The mode itself tells.
  if (isSuccess(reply) || !reply.isUnanswered) await need(reply);
  // An accepted request does not yet mean that the new program runs, so the mode is awaited after
  // an answer as well as without one.
  if (!(await hasMode(sn, OnOff.on, wait))) fail(say('production-test-log-getDeviceStatusFailed'));
  log('production-test-log-currentDeviceMode', { mode: describeMode(OnOff.on) });
  log('production-test-item-changeModeToMainTip');
}

/**
 * Goes on past a card that does not match, so that the failure names all of them. Cards that are
 * not online are passed over, and a device without any online card passes.
 */
async function compareVersions(run: Run): Promise<void> {
  const { sn, log, need, fail } = run;
  // After a restart the page reads the device again, and has no cards to compare until then.
  await untilDeviceIsLoaded(run);
  // The version is only logged for the operator. The judgement rests on the match that is asked
  // for card by card.
  log('production-test-log-currentVersion', { version: readDeviceBaseInfo(sn)?.version ?? '–' });
  const wrong: string[] = [];
  for (const { slotId } of readDeviceSubcardList(sn).filter(isCardOnline)) {
    const { match } = await need(getNodeSubcardVersionMatch({ slotId }, { sn }));
    if (match === OnOff.on) continue;
    const name = nameSlot(sn, slotId);
    log('production-test-log-getVersionFailedSubcard', { slotId: name });
    wrong.push(name);
  }
  if (wrong.length > 0) fail(wrong.join(', '));
}

/** Sets the device to the time of the station, with which it leaves the factory. */
async function setDeviceTime(run: Run): Promise<void> {
  const { sn, log } = run;
  log('production-test-log-startSetDeviceTime');
  // One moment serves both the timestamp that is sent and the text that is logged, so the two
  // cannot differ.
  const now = new Date();
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  // These values only fill the messages. The device gets the timestamp in milliseconds and the
  // name of the time zone.
  const values = { timezone: zone, time: now.toLocaleString() };
  const nodeId = readDeviceBaseInfo(sn)?.nodeId ?? DEFAULT_NODE_ID;
  const answer = putNodeClock({ nodeId, time: { timestamp: now.getTime(), zone } }, { sn });
  await needFor(run, 'production-test-log-setDeviceTimeFailed', answer, values);
  log('production-test-log-setDeviceTimeDone', values);
}

/**
 * The order counts: the sections are read anew first, since the checks after it judge what the
 * store holds. Next come the cards and the clock, and the connectors are last.
 */
async function checkConnection(run: Run): Promise<void> {
  const { sn, log, fail } = run;
  log('production-test-log-startCheckDeviceOnline');
  const isRead = await deviceManager.reloadSections(sn, [DeviceStoreKey.baseInfo, DeviceStoreKey.interfaceList]);
  if (!isRead) fail(say('production-test-log-getDeviceStatusFailed'));
  checkCardsOnline(run);
  log('production-test-log-checkDeviceOnlineDone');
  await setDeviceTime(run);
  log('production-test-log-startInterfaceCheck');
  // The shared check gets a copy of the run whose fail puts the name of this step before the
  // reason. The rest of the run is passed on unchanged.
  await checkConnectors({
    ...run,
    fail: (reason) => run.fail(`${say('production-test-log-interfaceCheckFailed')} ${reason}`),
  });
}

/**
 * Status 0 means sound for all three kinds of line, and other codes are shown as they come. A DDR
 * status of 7 in the slot named IN 2 gives "[DDR][Slot IN 2] Abnormal, status code 7".
 */
async function checkLines(run: Run): Promise<void> {
  const { sn } = run;
  const { ddr, lvds, sgmii } = await readBoard(run, 'testCommunicationStatus', 'ddr', 'lvds', 'sgmii');
  const tell = (id: MessageId, values: Record<string, string | number>) => formatProductionText({ id }, values);
  // The faults of all three kinds go into one list, so a DDR fault does not hide an LVDS one. The
  // back slot stays a bare number, while the other slots are shown by name.
  failWith(run, [
    ...ddr
      .filter(({ status }) => status !== 0)
      .map(({ slotId, status }) =>
        tell('production-test-log-commDdrFailedSlot', { slotId: nameSlot(sn, slotId), status }),
      ),
    ...lvds
      .filter(({ status }) => status !== 0)
      .map(({ inputSlotId, backSlotId, status }) =>
        tell('production-test-log-commLvdsFailed', { inputSlotId: nameSlot(sn, inputSlotId), backSlotId, status }),
      ),
    ...sgmii
      .filter(({ status }) => status !== 0)
      .map(({ isBackplane, slotId, channel, status }) => {
        const side = say(isBackplane ? 'production-test-comm-sideBack' : 'production-test-comm-sideMain');
        return tell('production-test-log-commSgmiiFailed', { side, slotId: nameSlot(sn, slotId), channel, status });
      }),
  ]);
}

/**
 * An entry stands for a fan at one step level, so a fan can be reported more than once. Fan 2 out
 * of range at level 1 gives "Fan 2, step level 1: Abnormal speed".
 */
async function checkFans(run: Run): Promise<void> {
  const { fans } = await readBoard(run, 'fanDetection', 'fans');
  const abnormal = fans.filter((fan) => !isAtStandardSpeed(fan));
  failWith(
    run,
    abnormal.map(({ index, stepIndex }) =>
      formatProductionText({ id: 'production-test-log-fanSpeedAbnormal' }, { index, stepIndex }),
    ),
  );
}

/**
 * The used share is noted for a pass as well as for a failure. It does not decide anything: the
 * verdict is the state that the device reports, and no limit in percent is kept here.
 */
async function checkEmmc(run: Run): Promise<void> {
  const { state, usedPercent } = await readBoard(run, 'emmcLifeTest', 'state');
  const used = formatProductionText({ id: 'production-emmc-used' }, { usedPercent });
  run.note(used);
  if (state !== pass) run.fail(used);
}

/**
 * The reason consists of the slot names alone, so it reads "IN 4" when only that link is bad.
 */
async function checkVideoLinks(run: Run): Promise<void> {
  const { links } = await readBoard(run, 'videoLinkDetection', 'links');
  failWith(
    run,
    links.filter(({ state }) => state !== pass).map(({ slotId }) => nameSlot(run.sn, slotId)),
  );
}

/** Tests the link, and tests it once more after the operator has changed it. */
async function checkCxpLink(run: Run): Promise<void> {
  // Asks the device anew at each call, so the second check judges the link as it is after the
  // operator's change.
  const check = async () => {
    const { state } = await readBoard(run, 'cxpLinkDetection', 'state');
    if (state !== pass) run.fail(say('production-test-tips-cxpLinkFailed'));
  };
  await check();
  // Logged before the wait, so the operator can see what the run is waiting for.
  run.log('production-test-log-waitCxpConfirm');
  await run.untilNext();
  await check();
}

async function showAppearance({ sn, need, atEnd }: Run): Promise<void> {
  // Registered before the start is sent, so the display is also told to stop when the start fails
  // or stays unanswered.
  atEnd(() => postNodeLcdTest({ action: stop }, { sn }));
  await need(postNodeLcdTest({ action: start }, { sn }));
}

/**
 * Reports each abnormal item with its number and name, for example "[1][FPGA] Abnormal".
 */
async function checkBoard(run: Run): Promise<void> {
  const { items } = await readBoard(run, 'boardSelfCheck', 'items');
  const abnormal = items.filter(({ state }) => state !== pass);
  failWith(
    run,
    abnormal.map(({ index, name }) =>
      formatProductionText({ id: 'production-board-self-itemAbnormal' }, { index, name }),
    ),
  );
}

/**
 * The defaults come first so that an entry can replace them: the display test sets its own judge,
 * and tests with steps set their own stepIds.
 */
const boardTest = (test: Omit<ProductionTest<never>, 'judge' | 'stepIds'> & Partial<ProductionTest<never>>) =>
  productionTest<never>({ judge: 'test', stepIds: [], ...test });

/** A test that the device itself runs, and is told to end. */
const ownTest = (test: Parameters<typeof boardTest>[0] & { key: BoardTestKey }) =>
  boardTest({
    ...test,
    // Stands after the spread, and so takes the place of the entry's own run, which it calls
    // itself. The stop is registered first, so it is due even if the test fails halfway, and it
    // bears the same key as the test.
    run(run) {
      run.atEnd(() => commandBoard(run.sn, test.key, stop));
      return test.run(run);
    },
  });

/**
 * These have to equal the keys in the list below. They are compared as plain strings, so a key
 * renamed in only one place would put its test back among those for whole devices.
 */
const CHANGES_MODE = ['deviceMode', 'modeChange'];
const CXP_LINK = 'cxpLinkDetection';

/** The tests of a device's boards, in the order in which they are run. */
export const BOARD_TESTS: readonly ProductionTest[] = [
  boardTest({
    key: 'deviceMode',
    titleId: 'production-test-item-deviceMode',
    startId: 'production-test-log-startGetDeviceMode',
    failId: 'production-test-log-getDeviceModeFailed',
    run: readMode,
  }),
  boardTest({
    key: 'modeChange',
    titleId: 'production-test-item-modeChange',
    stepIds: ['production-test-item-changeModeToTestTip'],
    runningId: 'production-test-item-modeChangeTips',
    restartsDevice: true,
    run: enterTestMode,
  }),
  boardTest({
    key: 'deviceVersion',
    titleId: 'production-test-item-deviceVersion',
    startId: 'production-test-log-startGetVersion',
    passId: 'production-test-log-getVersionSuccess',
    failId: 'production-test-log-getVersionFailed',
    run: compareVersions,
  }),
  ownTest({
    key: 'linkStatus',
    titleId: 'production-test-item-linkStatus',
    startId: 'production-test-log-startLinkStatus',
    passId: 'production-test-log-linkStatusDone',
    failId: 'production-test-log-linkStatusFailed',
    runningId: 'production-test-link-statusLoading',
    run: checkConnection,
  }),
  ownTest({
    key: 'testCommunicationStatus',
    titleId: 'production-test-item-testCommunicationStatus',
    startId: 'production-test-log-startTestCommunicationStatus',
    passId: 'production-test-tips-testCommunicationStatusSuccess',
    failId: 'production-test-tips-testCommunicationStatusFailed',
    run: checkLines,
  }),
  boardTest({
    key: 'parameterSelfCheck',
    titleId: 'production-test-item-parameterSelfCheck',
    startId: 'production-test-log-startSelfCheck',
    passId: 'production-test-log-selfCheckDone',
    failId: 'production-test-log-selfCheckFailed',
    tips: {
      passId: 'production-test-tips-parameterSelfCheckSuccess',
      failId: 'production-test-tips-parameterSelfCheckFailed',
    },
    // Made with boardTest and not with ownTest, so no stop command follows it.
    run: (run) => checkItself(run),
  }),
  ownTest({
    key: 'fanDetection',
    titleId: 'production-test-item-fanDetection',
    startId: 'production-test-log-startFan',
    passId: 'production-test-log-fanDone',
    failId: 'production-test-log-fanFailed',
    run: checkFans,
  }),
  ownTest({
    key: 'emmcLifeTest',
    titleId: 'production-test-item-emmcLifeTest',
    startId: 'production-test-log-startEmmcLife',
    passId: 'production-test-log-emmcLifeTestDone',
    failId: 'production-test-log-emmcLifeTestFailed',
    tips: { passId: 'production-test-tips-emmcLifeSuccess', failId: 'production-test-tips-emmcLifeFailed' },
    run: checkEmmc,
  }),
  ownTest({
    key: 'videoLinkDetection',
    titleId: 'production-test-item-videoLinkDetection',
    startId: 'production-test-log-startVideoLink',
    passId: 'production-test-log-videoLinkDone',
    failId: 'production-test-log-videoLinkFailed',
    tips: { passId: 'production-test-tips-videoLinkSuccess', failId: 'production-test-tips-videoLinkFailed' },
    run: checkVideoLinks,
  }),
  ownTest({
    key: CXP_LINK,
    titleId: 'production-test-item-cxpLinkDetection',
    stepIds: ['production-test-cxp-waitConfirm'],
    runningId: 'production-test-log-waitCxpConfirm',
    startId: 'production-test-log-startTestCxpLink',
    passId: 'production-test-log-testCxpLinkDone',
    tips: { passId: 'production-test-tips-cxpLinkSuccess', failId: 'production-test-tips-cxpLinkFailed' },
    run: checkCxpLink,
  }),
  boardTest({
    key: 'lcdTest',
    titleId: 'production-test-item-lcdTest',
    stepIds: ['production-test-item-lcdTestStep'],
    startId: 'production-test-log-startAppearance',
    passId: 'production-test-log-appearanceSuccess',
    failId: 'production-test-log-appearanceFailed',
    tips: { passId: 'production-test-tips-lcdSuccess', failId: 'production-test-tips-lcdFailed' },
    runningId: 'production-test-loading-appearanceSending',
    judge: 'operator',
    run: showAppearance,
  }),
  ownTest({
    key: 'boardSelfCheck',
    titleId: 'production-test-item-boardSelfCheck',
    startId: 'production-board-self-start',
    passId: 'production-board-self-done',
    failId: 'production-board-self-failed',
    run: checkBoard,
  }),
];

/** The same tests for a whole device, which keeps its own program and has no CXP link to change. */
export const DEVICE_AUTO_TESTS = BOARD_TESTS.filter(({ key }) => ![...CHANGES_MODE, CXP_LINK].includes(key));
