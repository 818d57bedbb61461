import { Alert, Radio } from 'antd';
import { type ReactNode, useEffect, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { chooseFiles } from '../../../api/files/chooseFiles';
import type { MaintainDeviceRow } from '../../../api/stores/deviceMaintain';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { RESTORE_RETAIN_MESSAGE_IDS, UpgradeProgress } from '../../../api/stores/taskProgress';
import { isDeviceAcceptedForLoading } from '../../../device/project/projectMembers';
import { RestoreRetainMode } from '../../../foundation/enums/tasks';
import { formatMessage as formatNow, type MessageId } from '../../../foundation/messages/lookup';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { compareVersion, VersionOrder } from '../../../foundation/utils/compareVersion';
import { ScreensAtStake } from '../../settings/ScreensAtStake';
import {
  type FirmwarePackage,
  inspectDevices,
  resetDevices,
  restartDevices,
  upgradeCards,
  upgradeDevices,
} from './deviceTasks';

export interface MaintainDialogProps {
  rows: readonly MaintainDeviceRow[];
  /** Is called when the operation has begun, so that the rows need not stay ticked. */
  onDone(): void;
  onClose(): void;
}

const listNames = (rows: readonly MaintainDeviceRow[]) =>
  [...new Set(rows.map(({ deviceName }) => deviceName))].join(', ');

/** The devices that a dialog is about, with what the audience will miss. */
function Subjects({ rows }: Pick<MaintainDialogProps, 'rows'>) {
  const formatMessage = useFormatMessage();
  const snList = [...new Set(rows.map(({ sn }) => sn))];
  return (
    <>
      <p>
        <strong>{listNames(rows)}</strong>
      </p>
      <ScreensAtStake snList={snList} />
      {!snList.every(isDeviceAcceptedForLoading) && (
        <p className="quiet">{formatMessage({ id: 'maintain-screens-unknown' })}</p>
      )}
    </>
  );
}

export function RestartDevicesDialog({ rows, onDone, onClose }: MaintainDialogProps) {
  const formatMessage = useFormatMessage();
  return (
    <ActionDialog
      isDangerous
      titleId="device-upgrade-restart"
      okId="device-upgrade-restart"
      act={async () => {
        await restartDevices(rows);
        onDone();
        return undefined;
      }}
      onClose={onClose}
    >
      <p>{formatMessage({ id: 'device-info-restart-alert' })}</p>
      <Subjects rows={rows} />
    </ActionDialog>
  );
}

/** The dialog before devices check themselves. They take no commands meanwhile, not even for what is on air. */
export function InspectDevicesDialog({ rows, onDone, onClose }: MaintainDialogProps) {
  const formatMessage = useFormatMessage();
  return (
    <ActionDialog
      titleId="device-inspection"
      okId="device-inspection"
      act={async () => {
        // The checks go on in the list, and the dialog does not wait for them.
        void inspectDevices(rows);
        onDone();
        return undefined;
      }}
      onClose={onClose}
    >
      <p>{formatMessage({ id: 'maintain-inspect-busy' })}</p>
      <p>
        <strong>{listNames(rows)}</strong>
      </p>
      <ScreensAtStake snList={rows.map(({ sn }) => sn)} messageId="console-power-uncontrolled" />
    </ActionDialog>
  );
}

/** The ways to reset a device, each with its name and with what the operator must know of it. */
const RESET_MODES: Readonly<Record<RestoreRetainMode, [labelId: MessageId, effectId: MessageId]>> = {
  [RestoreRetainMode.SAVE_DATA]: ['device-info-reset-saveUserData', RESTORE_RETAIN_MESSAGE_IDS.default],
  [RestoreRetainMode.SAVE_IP]: ['device-info-reset-saveIP', 'device-info-reset-saveIPMsg'],
  [RestoreRetainMode.CLEAR_ALL]: ['device-info-reset-clearAll', 'device-info-reset-clearAllMsg'],
};

export function ResetDevicesDialog({ rows, onDone, onClose }: MaintainDialogProps) {
  const formatMessage = useFormatMessage();
  const [mode, setMode] = useState(RestoreRetainMode.SAVE_DATA);
  return (
    <ActionDialog
      isDangerous
      titleId="device-info-reset-title"
      okId="device-info-reset-title"
      act={async () => {
        await resetDevices(rows, mode);
        onDone();
        return undefined;
      }}
      onClose={onClose}
    >
      <p>{formatMessage({ id: 'restore-device-title' })}</p>
      <Radio.Group
        value={mode}
        options={Object.entries(RESET_MODES).map(([value, [labelId]]) => ({
          value: Number(value),
          label: formatMessage({ id: labelId }),
        }))}
        onChange={({ target }) => setMode(target.value)}
      />
      <p className="quiet">{formatMessage({ id: RESET_MODES[mode][1] })}</p>
      <Subjects rows={rows} />
    </ActionDialog>
  );
}

/** The dialog that takes a firmware package, and says before any device is touched whether it can be used. */
export function UpgradeDialog({ rows, onDone, onClose }: MaintainDialogProps) {
  const formatMessage = useFormatMessage();
  const [firmware, setFirmware] = useState<FirmwarePackage>();
  const [isTesting, setTesting] = useState(false);
  useEffect(() => () => UpgradeProgress.getInstance().exitUpgrade(), []);
  const isForCards = rows.some(({ isSubCard }) => isSubCard);
  /** Takes a package once it is tested, which takes long for a large one. The one before must not be sent meanwhile. */
  const choose = () =>
    chooseFiles({ titleId: 'device-upgrade-file', snList: [], extensions: ['img'] }, async ([filePath = '']) => {
      setFirmware(undefined);
      setTesting(true);
      try {
        const found = await readPackage(filePath, isForCards);
        if (typeof found === 'string') return found;
        setFirmware(found);
        return undefined;
      } finally {
        setTesting(false);
      }
    });
  const others = firmware ? rows.filter(({ modelId }) => modelId !== firmware.modelId) : [];
  const newer = firmware
    ? rows.filter(({ version }) => compareVersion(firmware.version, version) === VersionOrder.less)
    : [];
  const otherModel =
    firmware && others.length > 0
      ? formatMessage(
          { id: 'maintain-package-other-model' },
          {
            model: getDeviceModelDisplayName({ modelId: firmware.modelId }) || firmware.modelId,
            names: listNames(others),
          },
        )
      : undefined;

  return (
    <ActionDialog
      isDangerous
      titleId="device-upgrade-version"
      okId="device-upgrade-version"
      obstacle={firmware ? otherModel : formatMessage({ id: 'maintain-choose-file' })}
      act={async () => {
        if (!firmware) return undefined;
        const failure = await (isForCards ? upgradeCards : upgradeDevices)(rows, firmware);
        if (failure) return failure;
        onDone();
        return undefined;
      }}
      onClose={onClose}
    >
      <div className="file-choice">
        <KitButton data-command="choose" loading={isTesting} onClick={() => void choose()}>
          {formatMessage({ id: 'device-upgrade-selectFile' })}
        </KitButton>
        <span className="ellipsis" title={firmware?.path}>
          {firmware?.path.split(/[\\/]/).at(-1)}
        </span>
      </div>
      {firmware && !otherModel && (
        <p>{formatMessage({ id: 'device-upgrade-confirm' }, { version: firmware.version })}</p>
      )}
      <Notice type="error" text={otherModel} />
      <Notice
        type="warning"
        text={newer.length > 0 && formatMessage({ id: 'maintain-package-older' }, { names: listNames(newer) })}
      />
      <Subjects rows={rows} />
    </ActionDialog>
  );
}

const Notice = ({ type, text }: { type: 'error' | 'warning'; text: ReactNode }) =>
  text ? <Alert showIcon type={type} title={text} /> : null;

/** Has the shell look into a package. Gives the reason when it cannot be used. */
async function readPackage(filePath: string, isRead: boolean): Promise<FirmwarePackage | string> {
  const answer = await window.desktopBridge?.upgrade({ filePath, isRead });
  if (answer?.code !== 0) return formatNow({ id: 'device-upgrade-file-parse-fail' });
  const { packPath, packInfo, file } = answer.data;
  const [version, modelId] = [String(packInfo.version ?? ''), Number(packInfo.modelId)];
  if (!version || !modelId) return formatNow({ id: 'device-upgrade-package-incomplete' });
  return { path: packPath, version, modelId, ...(file && { file: new Blob([new Uint8Array(file)]) }) };
}
