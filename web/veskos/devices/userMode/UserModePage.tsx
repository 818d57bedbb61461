/*
 * Draws one row for each device in the list and a single dialog for adding an account. A row asks
 * its device with `readUserMode` and draws what the user mode store holds under its serial number,
 * while a refusal stays in the row itself. Its switch hands the change to `onLoginControlSwitch`
 * together with a callback, and that callback opens the dialog on the page.
 */
import { useEffect, useState } from 'react';
import { CustomSwitch, StateMark } from '../../../kit/controls/smallControls';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { getLoggedInUser } from '../../device/core/accessToken';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import {
  createAccount,
  hasUserAccess,
  onLoginControlSwitch,
  readUserMode,
  useUserModeStore,
} from '../../device/project/userAccounts';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { OnOff } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import type { DeviceRecord } from '../../foundation/types/device';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { TextField } from '../../foundation/ui/TextField';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { SettingsPage } from '../settingsPage/SettingsPage';
import './userMode.css';

/** Says which devices of the project ask for a login, and lets the operator change that. */
export function UserModePage() {
  const formatMessage = useFormatMessage();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  // The device that the dialog is open for, or undefined while it is closed. Clearing it unmounts
  // the dialog, which also drops the name and the password typed there.
  const [lacking, setLacking] = useState<DeviceRecord>();
  return (
    <SettingsPage titleId="login-control">
      <p className="quiet">{formatMessage({ id: 'login-control-explanation' })}</p>
      {devices.length === 0 ? (
        <NoSelectionView message={formatMessage({ id: 'device-home-no-project' })} />
      ) : (
        <table className="user-mode">
          <thead>
            <tr>
              <th>{formatMessage({ id: 'device-info-base-name' })}</th>
              <th>{formatMessage({ id: 'device-colunms-ip' })}</th>
              <th>{formatMessage({ id: 'user-mode-account-label' })}</th>
              <th>{formatMessage({ id: 'login-control-console' })}</th>
              <th>{formatMessage({ id: 'login-control' })}</th>
            </tr>
          </thead>
          <tbody>
            {devices.map((device) => (
              <DeviceRow key={device.sn} device={device} askForAccount={() => setLacking(device)} />
            ))}
          </tbody>
        </table>
      )}
      {lacking && <AddAccountDialog device={lacking} onClose={() => setLacking(undefined)} />}
    </SettingsPage>
  );
}

function DeviceRow({ device, askForAccount }: { device: DeviceRecord; askForAccount(): void }) {
  const { sn, deviceName, ip } = device;
  const formatMessage = useFormatMessage();
  // Undefined means that no accounts are known yet, and it disables the switch. An empty list is
  // an answer: the cells show the empty mark, but the switch stays usable, so that
  // `onLoginControlSwitch` can ask for an account.
  const accounts = useUserModeStore(({ userModeAccountList }) =>
    userModeAccountList.find((entry) => entry.sn === sn),
  )?.data;
  // While this is undefined the switch is drawn as off, and being disabled is what keeps an
  // unknown state from passing for a real one.
  const status = useUserModeStore(({ loginControlStatus }) => loginControlStatus[sn]);
  const obstacleId = useDeviceObstacle(sn);
  const isReachable = obstacleId === undefined;
  // A device that is still being loaded may refuse to tell, as the console has not logged in to it yet. It is asked
  // again as soon as it is ready.
  const isReady = useProjectDeviceStore(({ readiness }) => readiness[sn]?.stage === 'ready');
  const [failure, setFailure] = useState<Failure>();
  // `isReady` is not used in the effect. It is a dependency only to start another read when the
  // stage changes.
  useEffect(() => {
    // Each run has its own flag. A late answer to an earlier run, perhaps for another device, must
    // not replace the failure of the current one.
    let isCurrent = true;
    // A read that succeeds gives undefined, which also clears the message of an earlier refusal.
    // An unreachable device is not asked, and its old failure stays in the state until the next
    // read.
    if (isReachable) void readUserMode(sn).then((refusal) => isCurrent && setFailure(refusal));
    return () => {
      isCurrent = false;
    };
  }, [sn, isReachable, isReady]);

  const mayOperate = hasUserAccess(sn);
  // The obstacle comes before the failure, since a failure kept from an earlier read says little
  // while the device cannot be reached. The same text serves as the state in the row and as the
  // title of the switch.
  const reason = obstacleId ? formatMessage({ id: obstacleId }) : failure && describeRefusal(failure);
  return (
    <tr data-login-control={sn}>
      <td className="ellipsis">{deviceName}</td>
      <td>{ip}</td>
      <td className="ellipsis">{accounts?.map(({ username }) => username).join(', ') || EMPTY_VALUE_TEXT}</td>
      <td>
        {reason ? (
          <StateMark tone={obstacleId ? 'quiet' : 'error'}>{reason}</StateMark>
        ) : accounts?.length ? (
          <StateMark tone={mayOperate ? 'good' : 'quiet'}>
            {`${getLoggedInUser(sn) ?? EMPTY_VALUE_TEXT}${colon()}`}
            {formatMessage({ id: mayOperate ? 'login-control-access-full' : 'login-control-access-none' })}
          </StateMark>
        ) : (
          EMPTY_VALUE_TEXT
        )}
      </td>
      <td>
        <CustomSwitch
          aria-label={`${formatMessage({ id: 'login-control' })}${colon()}${deviceName}`}
          checked={status === OnOff.on}
          disabled={!isReachable || status === undefined || !accounts}
          title={reason}
          onChange={(isOn) => void onLoginControlSwitch(sn, isOn, askForAccount)}
        />
      </td>
    </tr>
  );
}

/**
 * Asks for a name and a password and creates the account on the device. It is mounted anew for
 * each opening, so its fields start empty.
 */
function AddAccountDialog({ device, onClose }: { device: DeviceRecord; onClose(): void }) {
  const { sn, deviceName } = device;
  const formatMessage = useFormatMessage();
  const [name, setName] = useState('');
  const [password, setPassword] = useState('');
  // Without this the dialog would stay open for a device that has left the project.
  useProjectEnd([sn], onClose);
  // These are parts of message ids, not just flags: `pwd` leads to
  // `device-engineering-login-pwd-msg`. The name is judged and sent without outer spaces, so one
  // made of spaces is missing, while the password is taken exactly as typed. With both empty, the
  // message is about the name.
  const missing = !name.trim() ? 'name' : !password ? 'pwd' : undefined;
  return (
    <ActionDialog
      titleId="user-mode-account-add"
      okId="user-mode-account-add"
      obstacle={missing && formatMessage({ id: `device-engineering-login-${missing}-msg` })}
      act={() => createAccount(sn, name.trim(), password)}
      onClose={onClose}
    >
      {(submit) => (
        <>
          <p>{formatMessage({ id: 'login-control-no-account' }, { name: deviceName })}</p>
          <TextField
            id="account-name"
            label={formatMessage({ id: 'user-mode-account-label' })}
            takesFocus
            value={name}
            onChange={setName}
            onEnter={submit}
          />
          <TextField
            id="account-password"
            label={formatMessage({ id: 'user-mode-account-password' })}
            isSecret
            value={password}
            onChange={setPassword}
            onEnter={submit}
          />
        </>
      )}
    </ActionDialog>
  );
}
