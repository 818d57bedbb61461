import { memo } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { virtualDevicesAtom } from '../../../device/project/virtualDeviceList';
import { startingDevicesAtom } from '../../../device/project/virtualDevices';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { SearchedText } from '../../../foundation/ui/SearchedText';
import { DeviceActivity } from '../condition/DeviceActivity';
import { DeviceUpgradeStatus } from '../condition/DeviceUpgradeStatus';
import { DeviceListItemIcons } from './DeviceListItemIcons';
import { DeviceMenu } from './DeviceMenu';
import { handleDeviceSelectClick } from './deviceSelection';
import { LinkGroupingBox } from './LinkGroupingTools';
import { showDevice } from './showDevice';

const { baseInfo } = DeviceStoreKey;
const Menu = memo(DeviceMenu);

/** A device in the list. It reads its own device only, so the reports of the others cost it nothing. */
export const DeviceListItem = memo(function DeviceListItem({ sn }: { sn: string }) {
  const name = useDeviceValue(sn, baseInfo, (device) => device?.deviceName ?? '');
  const ip = useDeviceValue(sn, baseInfo, (device) => device?.ip ?? '');
  const model = useDeviceValue(sn, baseInfo, (device) => device && getDeviceModelDisplayName(device));
  const isEntered = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey === sn);
  const isSelected = useDeviceListStore(({ selectedDeviceSN }) => selectedDeviceSN.includes(sn));
  const isVirtual = useAtomValue(virtualDevicesAtom).some((device) => device.sn === sn);
  const isStarting = useAtomValue(startingDevicesAtom).includes(sn);
  const formatMessage = useFormatMessage();
  return (
    <div className="device-row" data-sn={sn}>
      <button
        type="button"
        className="enter list-row"
        aria-current={isEntered}
        aria-pressed={isSelected || undefined}
        onClick={(event) => {
          handleDeviceSelectClick(event, { sn });
          if (!event.ctrlKey && !event.shiftKey) void showDevice(sn);
        }}
      >
        <strong className="name ellipsis" title={name}>
          <SearchedText text={name} />
        </strong>
        <span className="quiet ellipsis">
          {isVirtual && `${formatMessage({ id: 'device-badge-virtual' })} · `}
          {model && `${model} · `}
          <SearchedText text={ip} />
        </span>
        <span className="foot">
          {isStarting ? <Starting /> : <DeviceActivity sn={sn} />}
          <DeviceListItemIcons sn={sn} />
        </span>
      </button>
      <DeviceUpgradeStatus sn={sn} isSmall />
      <Menu sn={sn} name={name} />
      <LinkGroupingBox sn={sn} name={name} />
    </div>
  );
});

function Starting() {
  const text = useFormatMessage()({ id: 'virtual-device-starting' });
  return (
    <span className="device-activity">
      <StateMark tone="active" title={text}>
        {text}
      </StateMark>
    </span>
  );
}
