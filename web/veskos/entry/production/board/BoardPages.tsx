/*
 * Draws the two pages that run device tests in order, and the extras of the board page: a picture
 * of the connections and two commands. A command goes from its button to a question, and only the
 * dialog's confirmation calls its act with the serial number taken at the click. The picture and
 * the commands share the bench session, since restoring a device notes there that the test program
 * is gone, which the picture then shows.
 */
import { useState } from 'react';
import { pause } from '../../../../common/pause';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { repeatChange } from '../../../api/changes/repeatChange';
import { type Failure, failedReply, isSuccess } from '../../../api/client/serviceReply';
import { ProductionTestCommand } from '../../../foundation/enums/consoleSettings';
import { MachineTestState } from '../../../foundation/enums/diagnostics';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceTestPage } from '../device/DeviceTestPage';
import { commandBoard } from '../requests/boardReadings';
import { forgetResults, noteTestProgram, useBenchSession } from '../runner/benchSession';
import { logProduction, ProductionMessageType } from '../runner/productionLog';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ProductionRoute } from '../shell/ProductionRoute';
import { isOnline, useTestedDevice } from '../shell/testedDevice';
import { BOARD_TESTS, DEVICE_AUTO_TESTS, hasMode } from './boardTests';
import './board.css';

/** The boards of a device, tested one after the other. */
export const BoardTestPage = () => (
  <DeviceTestPage
    page={ProductionRoute.boardTest}
    tests={BOARD_TESTS}
    isInOrder
    runsOn
    scanId="production-device-backboard-barcode"
    offlineId="production-device-backboard-testStatusError"
    header={<CheckListTitle />}
    statistics={
      <>
        <ConnectionPicture />
        <BoardCommands />
      </>
    }
  />
);

/** The page that tests a whole device, in the same way. */
export const AutoTestPage = () => (
  <DeviceTestPage
    page={ProductionRoute.autoTest}
    tests={DEVICE_AUTO_TESTS}
    isInOrder
    runsOn
    header={<CheckListTitle />}
  />
);

/** The title above the tests, all of which belong to one run. */
const CheckListTitle = () => (
  <div className="panel-title">
    <h3>{useProductionText()({ id: 'production-check-list-item' })}</h3>
  </div>
);

/** How the boards hang together on the bench. What lies behind a broken link cannot be reached either. */
function ConnectionPicture() {
  const format = useProductionText();
  const device = useTestedDevice();
  // Known from the session and not asked of the device here, so it is as fresh as the last
  // noteTestProgram.
  const isInTestMode = useBenchSession(({ hasTestProgram }) => hasTestProgram);
  const isReached = isOnline(device);
  // The first two links both stand for a device that is online. The third also needs the test
  // program: a device online with its own program gives true, true, false.
  const parts: [MessageId, boolean][] = [
    ['production-board-connect-control', isReached],
    ['production-board-connect-motherboard', isReached],
    ['production-board-connect-test', isReached && isInTestMode],
  ];
  return (
    <ol className="board-connection">
      {parts.map(([id, isLinked]) => (
        <li key={id} data-linked={isLinked}>
          <StateMark tone={isLinked ? 'good' : 'quiet'}>{format({ id })}</StateMark>
        </li>
      ))}
    </ol>
  );
}

/**
 * What a button needs for its question and its deed. The act gives undefined when it succeeds, and
 * otherwise the failure, which goes back to the dialog.
 */
interface BoardCommand {
  titleId: MessageId;
  questionId: MessageId;
  act(sn: string): Promise<Failure | undefined>;
}

/**
 * The results are forgotten only after the board has accepted the reset. If it fails, they stay as
 * they were.
 */
async function resetTests(sn: string): Promise<Failure | undefined> {
  const failure = await repeatChange(() => commandBoard(sn, 'boardTest', ProductionTestCommand.reset));
  if (failure) return failure;
  await forgetResults(ProductionRoute.boardTest);
  return undefined;
}

/** Gives the device its own program back. */
async function restoreDevice(sn: string): Promise<Failure | undefined> {
  logProduction('production-test-log-deviceRestoreStart');
  const reply = await commandBoard(sn, 'modeChange', ProductionTestCommand.stop);
  // A device that restarts at once may leave without an answer.
  const isAccepted = isSuccess(reply) ? reply.data?.state !== MachineTestState.fail : reply.isUnanswered;
  // The mode is asked for only if the request was not refused, so a refusal fails at once, while
  // an accepted or unanswered one may take as long as hasMode polls.
  if (isAccepted && (await hasMode(sn, OnOff.off, pause))) {
    logProduction('production-test-log-deviceRestoreDone', ProductionMessageType.passed);
    // Noted only once the device itself reports its normal mode, so a failed restore leaves the
    // session's note untouched.
    noteTestProgram(sn, false);
    return undefined;
  }
  logProduction('production-test-log-deviceRestoreFailed', ProductionMessageType.failed);
  // A successful reply is no failure to hand on, even if its state is fail or the mode never
  // changed, so one is made from the text. Any other reply already is the failure.
  return isSuccess(reply)
    ? failedReply(formatProductionText({ id: 'production-test-log-deviceRestoreFailed' }))
    : reply;
}

/**
 * The keys become the data-command of the buttons, and the order here is their order on the page.
 * A new entry gets its button and its question without further code.
 */
const COMMANDS: Readonly<Record<string, BoardCommand>> = {
  'reset-board': {
    titleId: 'production-device-backboard-testReset',
    questionId: 'production-device-backboard-testResetConfirm',
    act: resetTests,
  },
  'restore-device': {
    titleId: 'production-device-backboard-deviceRestore',
    questionId: 'production-device-backboard-deviceRestoreConfirm',
    act: restoreDevice,
  },
};

function BoardCommands() {
  const format = useProductionText();
  const device = useTestedDevice();
  // Both commands would disturb a test that is under way, so their buttons are blocked while one
  // runs.
  const isRunning = useTestRun((run) => run.isRunning);
  // Holds the command together with the serial number of the click, and act uses that one. The
  // comparison below is made while drawing: React then draws again before it goes on to the
  // children, so the dialog does not appear for another device. A missing device counts as another
  // one too.
  const [asked, ask] = useState<BoardCommand & { sn: string }>();
  // The question ends with its device, and does not go on with the next one.
  if (asked && asked.sn !== device?.sn) ask(undefined);
  return (
    <div className="board-commands">
      {Object.entries(COMMANDS).map(([name, command]) => (
        <KitButton
          key={name}
          data-command={name}
          disabled={isRunning || !isOnline(device)}
          onClick={() => device && ask({ ...command, sn: device.sn })}
        >
          {format({ id: command.titleId })}
        </KitButton>
      ))}
      {asked && (
        <ActionDialog
          titleId={asked.titleId}
          okId="common-action-yes"
          cancelId="common-action-no"
          act={() => asked.act(asked.sn)}
          onClose={() => ask(undefined)}
        >
          {format({ id: asked.questionId })}
        </ActionDialog>
      )}
    </div>
  );
}
