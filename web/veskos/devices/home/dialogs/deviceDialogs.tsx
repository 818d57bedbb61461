import { useState } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import { logInToDevice, renameDevice } from '../../../device/project/deviceActions';
import { removeDevicesFromProject } from '../../../device/project/projectActions';
import { DEFAULT_USER_NAME } from '../../../foundation/config/pageKeys';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../../foundation/ui/TextField';
import { saveCabinetParams } from '../list/saveCabinetParams';
import { HomeDialog } from './HomeDialog';

export interface DeviceDialogProps {
  device: DeviceRecord;
}

export function LogInDialog({ device }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();
  const [username, setUsername] = useState(DEFAULT_USER_NAME);
  const [password, setPassword] = useState('');
  const missing = !username.trim() ? 'name' : !password ? 'pwd' : undefined;
  /** Puts a failure into words. A device that is silent or busy has not judged the password. */
  const explain = (failure: Failure) =>
    failure.code === ReplyCode.failure || failure.code === ReplyCode.busy
      ? describeRefusal(failure)
      : formatMessage({ id: 'user-mode-login-fail-tip' });

  return (
    <HomeDialog
      titleId="device-engineering-login-title"
      okId="device-engineering-login"
      obstacle={missing && formatMessage({ id: `device-engineering-login-${missing}-msg` })}
      act={() => logInToDevice(device.sn, username.trim(), password)}
      explain={explain}
    >
      {(submit) => (
        <>
          <Subject device={device} />
          <TextField
            id="login-user"
            label={formatMessage({ id: 'device-home-user-name' })}
            value={username}
            onChange={setUsername}
            onEnter={submit}
          />
          <TextField
            id="login-password"
            label={formatMessage({ id: 'user-mode-account-password' })}
            isSecret
            takesFocus
            value={password}
            onChange={setPassword}
            onEnter={submit}
          />
        </>
      )}
    </HomeDialog>
  );
}

export function RenameDeviceDialog({ device }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();
  const [typed, setTyped] = useState<string>();
  const name = typed ?? device.deviceName;
  const label = formatMessage({ id: 'device-info-base-name' });
  return (
    <HomeDialog
      titleId="device-home-rename"
      obstacle={name.trim() ? undefined : formatMessage({ id: 'common-input-required' }, { item: label })}
      act={() => renameDevice(device.sn, name.trim())}
    >
      {(submit) => (
        <TextField
          id="device-name"
          label={label}
          takesFocus
          maxBytes={NAME_MAX_BYTES}
          value={name}
          onChange={setTyped}
          onEnter={submit}
        />
      )}
    </HomeDialog>
  );
}

export function SaveParametersDialog({ device }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();

  async function save(): Promise<Failure | undefined> {
    const failure = await saveCabinetParams(device.sn);
    if (!failure) toast.info(formatMessage({ id: 'device-home-save-accepted' }, { name: device.deviceName }));
    return failure;
  }

  return (
    <HomeDialog titleId="common-header-tips" act={save}>
      <p>
        <KitIcon type="icon-information-line" /> {formatMessage({ id: 'device-saving-params-confirm' })}
      </p>
      <Subject device={device} />
      <p className="quiet">{formatMessage({ id: 'device-saved-tips' })}</p>
    </HomeDialog>
  );
}

export function RemoveDeviceDialog({ device }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();
  return (
    <HomeDialog
      titleId="device-home-remove"
      okId="engine-remove"
      isDangerous
      act={() => removeDevicesFromProject([device.sn])}
    >
      <p>{formatMessage({ id: 'device-home-remove-confirm' }, { name: device.deviceName })}</p>
    </HomeDialog>
  );
}

function Subject({ device }: DeviceDialogProps) {
  return (
    <p>
      <strong>{device.deviceName}</strong> <span className="quiet">{device.ip}</span>
    </p>
  );
}
