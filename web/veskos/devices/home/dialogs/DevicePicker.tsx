import { Alert, Checkbox } from 'antd';
import { memo, useCallback, useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { toggleEntry } from '../../../../common/toggleEntry';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { StateMark } from '../../../../kit/controls/smallControls';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { findDevices } from '../../../device/project/projectActions';
import { findVirtualDevice } from '../../../device/project/virtualDeviceList';
import { startingDevicesAtom, startVirtualDevice } from '../../../device/project/virtualDevices';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/**
 * The choice of devices in a dialog: those that the service has found, but for those of one project, and which of them
 * are ticked.
 */
export function useDevicePick(exceptProject?: string) {
  const offered = useDeviceListStore(
    useShallow(({ allDeviceList }) =>
      allDeviceList
        .filter(({ projectInfo }) => !exceptProject || projectInfo?.identify !== exceptProject)
        .map(({ sn }) => sn),
    ),
  );
  // The only device there is to choose is ticked already, but no project loses one unasked.
  const proposed = useDeviceListStore(({ allDeviceList }) => {
    const only = offered.length === 1 ? allDeviceList.find(({ sn }) => sn === offered[0]) : undefined;
    return only?.online === DeviceOnlineState.online && !only.projectInfo?.identify ? only.sn : undefined;
  });
  const [chosen, choose] = useState<readonly string[]>();
  const ticked = chosen ?? [proposed];
  const toggle = useCallback(
    (sn: string) => choose((old) => toggleEntry(old ?? (proposed ? [proposed] : []), sn)),
    [proposed],
  );
  // A device may vanish while it is ticked.
  const picked = offered.filter((sn) => ticked.includes(sn));
  // The service does not know virtual devices that are off, so no project can take one before it has started.
  const hasSwitchedOff = useDeviceListStore(({ virtualDeviceList }) =>
    virtualDeviceList.some(({ sn, online }) => picked.includes(sn) && online === DeviceOnlineState.offline),
  );
  const obstacleId: MessageId | undefined = hasSwitchedOff ? 'engineering-device-offline-nomove' : undefined;
  return { offered, picked, obstacleId, toggle };
}

/** The list from which devices are ticked. It looks for devices as it opens, and again on demand. */
export function DevicePicker({ offered, picked, toggle }: Omit<ReturnType<typeof useDevicePick>, 'obstacleId'>) {
  const formatMessage = useFormatMessage();
  const [search, setSearch] = useState<{ isRunning: boolean; failure?: Failure }>({ isRunning: true });
  const searchAgain = useCallback(async () => {
    setSearch({ isRunning: true });
    setSearch({ isRunning: false, failure: await findDevices() });
  }, []);
  useEffect(() => void searchAgain(), [searchAgain]);

  return (
    <div className="field">
      <div className="picker-head">
        <span>{formatMessage({ id: 'device-home-found' }, { count: offered.length })}</span>
        <KitButton
          type="text"
          size="small"
          icon={<KitIcon type="deviceList-refresh" />}
          loading={search.isRunning}
          onClick={searchAgain}
        >
          {formatMessage({ id: 'device-home-search-again' })}
        </KitButton>
      </div>
      <div className="choices" data-one-tab-stop>
        {offered.map((sn) => (
          <DeviceChoice key={sn} sn={sn} isPicked={picked.includes(sn)} toggle={toggle} />
        ))}
        {offered.length === 0 && (
          <p>{formatMessage({ id: search.isRunning ? 'device-list-searching' : 'device-home-add-none' })}</p>
        )}
      </div>
      {search.failure && <Alert type="warning" showIcon title={describeRefusal(search.failure)} />}
    </div>
  );
}

interface DeviceChoiceProps {
  sn: string;
  isPicked: boolean;
  toggle(sn: string): void;
}

const DeviceChoice = memo(function DeviceChoice({ sn, isPicked, toggle }: DeviceChoiceProps) {
  const formatMessage = useFormatMessage();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const project = useProjectDeviceStore(
    ({ projectList }) => projectList.find(({ identify }) => identify === device?.projectInfo?.identify)?.name,
  );
  const isStarting = useAtomValue(startingDevicesAtom).includes(sn);
  if (!device) return null;
  const isOffline = device.online === DeviceOnlineState.offline;
  const stateId = isStarting ? 'virtual-device-starting' : isOffline ? 'offline' : 'device-state-online';
  const facts = [getDeviceModelDisplayName(device), device.ip];
  if (project) facts.push(formatMessage({ id: 'device-home-in-project' }, { name: project }));

  function pick(): void {
    toggle(sn);
    // A virtual device that has left its project is listed nowhere else, so it could not be started there.
    if (!isPicked && findVirtualDevice(sn)) void startVirtualDevice(sn);
  }
  return (
    <Checkbox className="choice" value={sn} checked={isPicked} onChange={pick}>
      <strong className="ellipsis" title={device.deviceName}>
        {device.deviceName}
      </strong>
      <StateMark tone={isOffline ? 'quiet' : 'good'}>{formatMessage({ id: stateId })}</StateMark>
      <span className="note quiet ellipsis">{facts.filter(Boolean).join(' · ')}</span>
      {isPicked && project && (
        <span className="note moves">
          {formatMessage({ id: 'device-home-leaves-project' }, { name: device.deviceName, project })}
        </span>
      )}
    </Checkbox>
  );
});
