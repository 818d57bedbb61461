import { useBlocker } from 'react-router';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { useProductionText } from '../runner/productionText';
import { stopTest, useTestRun } from '../runner/testRunner';

/** Asks before the operator leaves a page on which a test runs. The test is then stopped and begins anew next time. */
export function RunGuard() {
  const format = useProductionText();
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      useTestRun.getState().isRunning && currentLocation.pathname !== nextLocation.pathname,
  );
  if (blocker.state !== 'blocked') return null;
  return (
    <ActionDialog
      titleId="production-modal-tips1"
      okId="common-action-yes"
      cancelId="common-action-no"
      act={async () => {
        stopTest();
        blocker.proceed();
        return undefined;
      }}
      onClose={() => blocker.state === 'blocked' && blocker.reset()}
    >
      {format({ id: 'production-modal-tips2' })}
    </ActionDialog>
  );
}
