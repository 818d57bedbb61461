import { ScreenType } from '../../foundation/enums/screen';
import type { ScreenDeviceItem, ScreenListItem } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useScreenStore } from '../stores/screenStore';
import { formatScreenSize } from './describeScreen';
import { Flags } from './Flags';
import { markEmptyOutputDevices } from './markEmptyOutputDevices';
import { listDeviceFlags } from './screenFlags';
import { chooseListedScreen } from './selectListedScreen';

const nameWithModel = ({ name, deviceModelName }: ScreenDeviceItem) =>
  deviceModelName ? `${name} (${deviceModelName})` : name;

/** The devices of a screen, or the members of a super screen. A click goes to the one or the other. */
export function ScreenParts({ screen }: { screen: ScreenListItem }) {
  const formatMessage = useFormatMessage();
  const { id, isSuperScreen, normalScreenList, type } = screen;
  const deviceList = markEmptyOutputDevices([screen]).flatMap((row) => row.deviceList);
  const chosenSn = useScreenStore(({ selectedId, selectedDevice }) => selectedId === id && selectedDevice[0]);
  const parts = isSuperScreen
    ? normalScreenList.map((member) => ({
        key: member.guid,
        name: member.name,
        fact: formatScreenSize(member),
        devices: deviceList.filter(({ sn }) => member.snList.includes(sn)),
        isEmpty: false,
        choose: () => chooseListedScreen(member.guid),
      }))
    : deviceList.map((device) => ({
        key: device.sn,
        name: device.name,
        fact: device.ip,
        devices: [device],
        // An LED screen has cabinets in place of outputs.
        isEmpty: type !== ScreenType.LED && device.disabled.includes('EmptyOutput'),
        choose: () => chooseListedScreen(id, device.sn),
      }));

  return (
    <ul className="parts">
      {parts.map(({ key, name, fact, devices, isEmpty, choose }) => (
        <li key={key}>
          <button
            type="button"
            data-part={key}
            data-empty={isEmpty}
            title={isEmpty ? formatMessage({ id: 'layer-edit-no-outputs' }) : undefined}
            aria-current={key === chosenSn}
            onClick={choose}
          >
            <span
              className="ellipsis"
              title={[...(isSuperScreen ? [name] : []), ...devices.map(nameWithModel)].join('\n')}
            >
              {name}
            </span>
            <Flags flags={listDeviceFlags(devices)} />
            <span className="quiet">{fact}</span>
          </button>
        </li>
      ))}
    </ul>
  );
}
