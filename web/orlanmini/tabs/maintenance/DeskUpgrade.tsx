/*
 * Leads a firmware upgrade through two steps: choose() picks and checks a package, and install()
 * sends it after consent. The state `chosen` links them, as the confirmation dialog is open just
 * while it holds a package. Both steps share the busy mark of the button and the place for a
 * refusal.
 */
import { Alert } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { colon } from '../../../kit/locale/colon';
import { choosePackage, type DeskPackage } from '../../maintenance/choosePackage';
import { upgradeDesk } from '../../maintenance/deskTasks';
import { UpgradeConfirmDialog } from '../../maintenance/UpgradeConfirmDialog';
import { describeRefusal } from '../../messages/describeRefusal';
import { useFormatMessage } from '../../messages/lookup';
import { useRefusal } from '../../page/useRefusal';
import type { DeskTabProps } from '../deskTab';
import { TaskProgress } from './TaskProgress';

/** Takes a firmware package, and installs it once the operator has agreed. */
export function DeskUpgrade({ desk, obstacle }: DeskTabProps) {
  const formatMessage = useFormatMessage();
  const [isBusy, setBusy] = useState(false);
  const [isChecking, setChecking] = useState(false);
  const [chosen, setChosen] = useState<DeskPackage>();
  const [refusal, setRefusal] = useRefusal(desk.deviceName || desk.sn);

  async function choose(): Promise<void> {
    setBusy(true);
    // An earlier refusal goes away first, so that it does not stand beside the new package.
    setRefusal(undefined);
    // The callback shows the checking note only once choosePackage calls it, not while the
    // operator is still picking a file.
    const result = await choosePackage(desk, () => setChecking(true));
    setChecking(false);
    setBusy(false);
    // A text is the reason for a refusal. Anything else goes into `chosen`, and a package there
    // opens the dialog.
    if (typeof result === 'string') setRefusal(result);
    else setChosen(result);
  }

  async function install(path: string): Promise<void> {
    // This closes the dialog before the upgrade starts. The path has been passed in as an
    // argument, so it outlasts the cleared state.
    setChosen(undefined);
    setBusy(true);
    const failure = await upgradeDesk(desk, path);
    setBusy(false);
    // Without a failure this sets undefined, which also clears an older refusal.
    setRefusal(failure && describeRefusal(failure));
  }

  return (
    <>
      <p>
        {formatMessage({ id: 'device-upgrade-static-vision' })}
        {colon()}
        {desk.version}
      </p>
      <KitButton
        data-command="choose-package"
        loading={isBusy}
        disabled={Boolean(obstacle)}
        title={obstacle && formatMessage({ id: obstacle })}
        onClick={() => void choose()}
      >
        {formatMessage({ id: 'device-upgrade-selectFile' })}
      </KitButton>
      {isChecking && <p role="status">{formatMessage({ id: 'mini-package-checking' })}</p>}
      {refusal && <Alert type="error" showIcon title={refusal} />}
      <TaskProgress sn={desk.sn} kind="upgrade" />
      <UpgradeConfirmDialog
        open={chosen !== undefined}
        isBarred={Boolean(obstacle)}
        lowVersionList={chosen?.isOlder ? [desk] : []}
        mainVersion={chosen?.version}
        onOk={() => chosen && void install(chosen.path)}
        onCancel={() => setChosen(undefined)}
      />
    </>
  );
}
