import { useEffect } from 'react';
import { useBlocker } from 'react-router';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { askBeforeClosing } from '../../../foundation/instances/leaveWindow';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useProductionText } from '../runner/productionText';
import { stopTest, untilIdle, useTestRun } from '../runner/testRunner';

const closingAtom = createAtom('production-closing', false);

/** Closes the window, after a question while a test runs. */
export function closeWindow(): void {
  if (useTestRun.getState().isRunning) closingAtom.set(true);
  else void window.desktopBridge?.winClose();
}

/** A silent device must not keep the window open. */
const CLOSING_LIMIT_MS = 5000;

/** Asks before the operator leaves a page on which a test runs. The test is then stopped and begins anew next time. */
export function RunGuard() {
  const format = useProductionText();
  const isClosing = useAtomValue(closingAtom);
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      useTestRun.getState().isRunning && currentLocation.pathname !== nextLocation.pathname,
  );
  useEffect(() => askBeforeClosing(closeWindow, () => useTestRun.getState().isRunning), []);
  if (blocker.state !== 'blocked' && !isClosing) return null;

  async function leave(): Promise<undefined> {
    stopTest();
    if (blocker.state === 'blocked') blocker.proceed();
    if (!isClosing) return;
    await untilIdle(CLOSING_LIMIT_MS);
    await window.desktopBridge?.winClose();
  }
  function stay(): void {
    closingAtom.set(false);
    if (blocker.state === 'blocked') blocker.reset();
  }
  return (
    <ActionDialog
      titleId="production-modal-tips1"
      okId="common-action-yes"
      cancelId="common-action-no"
      act={leave}
      onClose={stay}
    >
      {format({ id: 'production-modal-tips2' })}
    </ActionDialog>
  );
}
