import { useState } from 'react';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { DeviceRecord } from '../../../foundation/types/device';
import { logProduction } from '../runner/productionLog';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ProductionSettingsMenu } from './ProductionSettingsMenu';
import { isOnConsole } from './productionPages';
import { resetDevice } from './resetDevice';
import { takingAtom, useTestedDevice } from './testedDevice';

/** What can be set between two tests: the tested device goes back to its factory state, and a console restarts. */
export function SettingsEntries() {
  const format = useProductionText();
  const isRunning = useTestRun((run) => run.isRunning);
  const device = useTestedDevice();
  const isTaking = useAtomValue(takingAtom) !== '';
  // With its reset a device leaves its project, and is no longer under test.
  const [subject, askToReset] = useState<DeviceRecord>();

  async function reset() {
    const failure = subject && (await resetDevice(subject));
    if (!failure) toast.success(format({ id: 'production.layout.resetSuccess' }));
    return failure;
  }

  const items = [
    ...(device
      ? [{ key: 'reset', label: format({ id: 'production.layout.resetFactory' }), onClick: () => askToReset(device) }]
      : []),
    ...(isOnConsole() && window.desktopBridge
      ? [
          {
            key: 'restart',
            label: format({ id: 'production-restart-console' }),
            onClick: () => {
              logProduction('production-restart-console');
              void window.desktopBridge?.handleVideoStationRestart();
            },
          },
        ]
      : []),
  ];
  return (
    <>
      <ProductionSettingsMenu isAllowed={!isRunning && !isTaking} items={items} />
      {subject && (
        <ActionDialog
          isDangerous
          titleId="production.layout.resetFactory"
          act={reset}
          explain={() => format({ id: 'production.layout.resetFailed' })}
          onClose={() => askToReset(undefined)}
        >
          <p>{format({ id: 'production.layout.resetConfirm' })}</p>
          <strong>
            {subject.deviceName} ({subject.sn})
          </strong>
        </ActionDialog>
      )}
    </>
  );
}
