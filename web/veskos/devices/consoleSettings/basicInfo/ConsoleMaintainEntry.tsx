/*
 * Offers two services that can take over from the console, and a check of the update package. A
 * click on a service only stores it in chosen, which opens a dialog that names the screens at
 * stake; the request goes out when that dialog runs its action. The check runs apart from this,
 * with its own loading flag and its own result.
 */
import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { StateMark } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { sendOnce } from '../../../api/changes/confirmChange';
import { putVideoStationSystemService } from '../../../api/endpoints/videoStation';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { SystemServiceAction, SystemServiceIndex } from '../../../foundation/enums/consoleSettings';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../../settings/ScreensAtStake';
import { type CheckedUpdate, checkUpdate } from './checkUpdate';

/** The services to which the console can be handed over. */
const SERVICES = [
  { index: SystemServiceIndex.ECT, titleId: 'common-nav-maintain', command: 'maintain-console' },
  { index: SystemServiceIndex.UPGRADE, titleId: 'device-upgrade-version', command: 'update-console' },
] as const;

/**
 * The section for the upkeep of the console itself. An update is installed by a service of its own, and only its
 * package is checked here.
 */
export function ConsoleMaintainEntry() {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  // The chosen service is also the state of the dialog: it is open while a service is stored here
  // and closed when this is undefined.
  const [chosen, setChosen] = useState<(typeof SERVICES)[number]>();
  const [isChecking, setChecking] = useState(false);
  const [checked, setChecked] = useState<CheckedUpdate>();

  async function check(): Promise<void> {
    // The last result goes first, or its good mark would still stand beside a check that is
    // running or has found nothing good.
    setChecked(undefined);
    setChecking(true);
    // The result arrives through the callback and not as a return value. If checkUpdate never
    // calls it, checked stays undefined and no mark is shown.
    await checkUpdate(setChecked);
    setChecking(false);
  }
  return (
    <div className="actions">
      {SERVICES.map((service) => (
        <KitButton key={service.index} data-command={service.command} onClick={() => setChosen(service)}>
          {formatMessage({ id: service.titleId })}
        </KitButton>
      ))}
      <KitButton data-command="check-update" loading={isChecking} onClick={() => void check()}>
        {formatMessage({ id: 'console-update-check' })}
      </KitButton>
      {checked && (
        <output>
          <StateMark tone="good">{formatMessage({ id: 'console-update-sound' }, { ...checked })}</StateMark>
        </output>
      )}
      {chosen && (
        <ActionDialog
          isDangerous
          titleId={chosen.titleId}
          act={() => sendOnce(putVideoStationSystemService({ action: SystemServiceAction.OFF, index: chosen.index }))}
          onClose={() => setChosen(undefined)}
        >
          <p>{formatMessage({ id: 'console-hand-over' })}</p>
          <ScreensAtStake snList={devices.map(({ sn }) => sn)} messageId="console-power-uncontrolled" />
        </ActionDialog>
      )}
    </div>
  );
}
