import { useBlocker } from 'react-router';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { UpgradeState } from '../../foundation/enums/cabinets';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useBoxMaintain } from './boxMaintainPresenter';

const UPDATING: readonly UpgradeState[] = [UpgradeState.waiting, UpgradeState.progressing];

const isUpdating = () => Object.values(useBoxMaintain.getState().statuses).some((status) => UPDATING.includes(status));

/** The question when the operator leaves the page while cabinets are updated. The update goes on in either case. */
export function CabinetUpdateGuard() {
  const formatMessage = useFormatMessage();
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) => currentLocation.pathname !== nextLocation.pathname && isUpdating(),
  );
  if (blocker.state !== 'blocked') return null;
  return (
    <ActionDialog
      titleId="cabinet-upgrade"
      okId="common-action-yes"
      cancelId="common-action-no"
      act={async () => void blocker.proceed()}
      onClose={() => blocker.reset()}
    >
      {formatMessage({ id: 'cabinet-waiting-info' })}
    </ActionDialog>
  );
}
