import { useState } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { isSuccess } from '../../../api/client/serviceReply';
import { postNodeFactoryReset } from '../../../api/endpoints/maintenance';
import { DEFAULT_NODE_ID } from '../../../foundation/config/pageKeys';
import { RestoreRetainMode } from '../../../foundation/enums/tasks';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ProductionSettingsMenu } from './ProductionSettingsMenu';
import { isOnConsole } from './productionPages';
import { useTestedDevice } from './testedDevice';

/** What can be set between two tests: the tested device goes back to its factory state, and a console restarts. */
export function SettingsEntries() {
  const format = useProductionText();
  const isRunning = useTestRun((run) => run.isRunning);
  const device = useTestedDevice();
  const [isResetAsked, askToReset] = useState(false);

  async function reset() {
    if (!device) return undefined;
    const { sn, nodeId = DEFAULT_NODE_ID } = device;
    const reply = await postNodeFactoryReset({ nodeId, mode: RestoreRetainMode.CLEAR_ALL }, { sn });
    if (!isSuccess(reply)) return reply;
    toast.success(format({ id: 'production.layout.resetSuccess' }));
    return undefined;
  }

  const items = [
    ...(device
      ? [{ key: 'reset', label: format({ id: 'production.layout.resetFactory' }), onClick: () => askToReset(true) }]
      : []),
    ...(isOnConsole() && window.desktopBridge
      ? [
          {
            key: 'restart',
            label: format({ id: 'production-restart-console' }),
            onClick: () => window.desktopBridge?.handleVideoStationRestart(),
          },
        ]
      : []),
  ];
  return (
    <>
      <ProductionSettingsMenu isAllowed={!isRunning} items={items} />
      {isResetAsked && (
        <ActionDialog
          isDangerous
          titleId="production.layout.resetFactory"
          act={reset}
          explain={() => format({ id: 'production.layout.resetFailed' })}
          onClose={() => askToReset(false)}
        >
          <p>{format({ id: 'production.layout.resetConfirm' })}</p>
          <strong>{device && `${device.deviceName} (${device.sn})`}</strong>
        </ActionDialog>
      )}
    </>
  );
}
