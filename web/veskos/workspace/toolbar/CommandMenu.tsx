import type { MenuProps } from 'antd';
import { SquareTerminal } from 'lucide-react';
import { toast } from '../../../kit/toast/toast';
import { sendOnce } from '../../api/changes/confirmChange';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { postDeviceCentralCmdApply } from '../../api/endpoints/nodeSerial';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { colon } from '../../foundation/messages/colon';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { CentralCommand } from '../../foundation/types/deviceSettings';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';

/** The menu of the commands that the screen's devices keep for other equipment, such as projectors. */
export function CommandMenu({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const [stores] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.comCmdData);
  const describeEmpty = useEmptyText(screen.snList);
  // The obstacles are read from these two, so they are followed.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  useAtomValue(serviceConnectionAtom);
  const label = formatMessage({ id: 'com-command-send' });
  const devices = stores.flatMap(({ sn, data }) => (data?.length ? { sn, commands: data } : []));

  async function send(sn: string, { id, name, cmd }: CentralCommand): Promise<void> {
    const failure = await sendOnce(postDeviceCentralCmdApply([{ cmdId: id }], { sn }));
    if (failure) tellRefusal(sn, failure);
    else toast.success(formatMessage({ id: 'com-command-sent' }, { name: name || cmd }));
  }

  const listItems = (sn: string, commands: readonly CentralCommand[]): NonNullable<MenuProps['items']> => {
    const obstacle = findDeviceObstacle('setting', sn);
    return commands.map((command) => ({
      key: `${sn} ${command.id}`,
      label: command.name || command.cmd,
      disabled: obstacle !== undefined,
      title: obstacle ? formatMessage({ id: obstacle }) : command.cmd,
      onClick: () => void send(sn, command),
    }));
  };
  // Devices may keep commands of the same name for different equipment.
  const items = devices.flatMap(({ sn, commands }) =>
    devices.length === 1
      ? listItems(sn, commands)
      : {
          type: 'group' as const,
          key: sn,
          label: readDeviceBaseInfo(sn)?.deviceName ?? sn,
          children: listItems(sn, commands),
        },
  );
  if (items.length === 0) {
    const title = `${label}${colon()}${describeEmpty('com-commands-none')}`;
    return <IconButton icon={SquareTerminal} label={label} title={title} disabled />;
  }
  return (
    <PopupMenu items={items} className="command-menu">
      <IconButton className="opens-menu" icon={SquareTerminal} label={label} aria-haspopup="menu" />
    </PopupMenu>
  );
}
