import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { putVideoStationSystemService } from '../../../api/endpoints/videoStation';
import { SystemServiceIndex } from '../../../foundation/enums/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { type CheckedUpdate, checkUpdate } from './checkUpdate';

/** Hands the console over to the service that maintains it, or to the one that updates it. */
async function handOver(index: SystemServiceIndex): Promise<void> {
  const reply = await putVideoStationSystemService(index);
  if (!isSuccess(reply)) toast.error(describeRefusal(reply));
}

/** The upkeep of the console itself. An update is installed by a service of its own, and only its package is checked here. */
export function ConsoleMaintainEntry() {
  const formatMessage = useFormatMessage();
  const [isChecking, setChecking] = useState(false);
  const [checked, setChecked] = useState<CheckedUpdate>();

  async function check(): Promise<void> {
    setChecking(true);
    const result = await checkUpdate();
    setChecking(false);
    if (result) setChecked(result);
  }
  return (
    <div className="actions">
      <KitButton data-command="maintain-console" onClick={() => void handOver(SystemServiceIndex.ECT)}>
        {formatMessage({ id: 'common-nav-maintain' })}
      </KitButton>
      <KitButton data-command="update-console" onClick={() => void handOver(SystemServiceIndex.UPGRADE)}>
        {formatMessage({ id: 'device-upgrade-version' })}
      </KitButton>
      <KitButton data-command="check-update" loading={isChecking} onClick={() => void check()}>
        {formatMessage({ id: 'console-update-check' })}
      </KitButton>
      {checked && (
        <output>
          {'flawId' in checked ? (
            <StateMark tone="error">{formatMessage({ id: checked.flawId })}</StateMark>
          ) : (
            <StateMark tone="good">{formatMessage({ id: 'console-update-sound' }, { ...checked })}</StateMark>
          )}
        </output>
      )}
    </div>
  );
}
