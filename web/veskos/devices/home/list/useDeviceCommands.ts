import type { KitIconName } from '../../../../kit/controls/iconFont';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { virtualDevicesAtom } from '../../../device/project/virtualDeviceList';
import { closeVirtualDevice, startingDevicesAtom, startVirtualDevice } from '../../../device/project/virtualDevices';
import { useDeviceObstacle } from '../../../device/settings/useDeviceObstacle';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useDeviceCondition } from '../condition/useDeviceCondition';
import { type DeviceDialogKind, openDialog } from '../dialogs/openDialog';

interface DeviceCommand {
  key: string;
  icon: KitIconName;
  label: string;
  obstacle?: string;
  isDangerous?: boolean;
  run(): void;
}

/** Lists what can be done with a device. A command that cannot be used now says why. */
export function useDeviceCommands(sn: string): DeviceCommand[] {
  const formatMessage = useFormatMessage();
  const condition = useDeviceCondition(sn);
  const drivesCabinets = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => Boolean(device?.senderCapacityInfo));
  const isVirtual = useAtomValue(virtualDevicesAtom).some((device) => device.sn === sn);
  const isStarting = useAtomValue(startingDevicesAtom).includes(sn);
  const noService = condition === 'unknown' ? 'frame-no-connection' : undefined;
  const deviceObstacle = useDeviceObstacle(sn);
  const cardObstacle = useDeviceObstacle(sn, 'upkeep');
  // The parameters are saved screen by screen.
  const hasScreens = useDeviceValue(sn, DeviceStoreKey.screenList, Boolean);
  const saveObstacle = deviceObstacle ?? (hasScreens ? undefined : 'device-is-loading');

  const action = (key: string, icon: KitIconName, id: MessageId, run: () => void, obstacle?: MessageId) => ({
    key,
    icon,
    label: formatMessage({ id }),
    obstacle: obstacle && formatMessage({ id: obstacle }),
    run,
  });
  const command = (kind: DeviceDialogKind, icon: KitIconName, id: MessageId, obstacle?: MessageId) =>
    action(kind, icon, id, () => openDialog({ kind, sn }), obstacle);

  function listVirtualCommands(): DeviceCommand[] {
    const busy = noService ?? (isStarting ? 'virtual-device-starting' : undefined);
    const isOff = condition === 'offline';
    const start = () => void startVirtualDevice(sn);
    const close = async () => {
      const failure = await closeVirtualDevice(sn);
      if (failure) tellRefusal(sn, failure);
    };
    return [
      isOff
        ? action('start', 'icon-zhongtoukaishi', 'virtual-device-start', start, busy)
        : action('close', 'icon-tingzhi', 'virtual-device-close', close, busy),
      command('changeVirtualCards', 'icon-genghuan', 'update-virtual-device-subcard', noService ?? cardObstacle),
      { ...command('deleteVirtualDevice', 'icon-shanchu', 'delete', busy), isDangerous: true },
    ];
  }
  return [
    ...(condition === 'needsLogin' ? [command('logIn', 'deviceList-login', 'device-engineering-login')] : []),
    command('renameDevice', 'icon-bianji', 'rename', noService ?? deviceObstacle),
    ...(drivesCabinets
      ? [command('saveParameters', 'deviceList-save', 'device-saving-params', noService ?? saveObstacle)]
      : []),
    ...(isVirtual
      ? listVirtualCommands()
      : [{ ...command('removeDevice', 'icon-shanchu', 'engine-remove', noService), isDangerous: true }]),
  ];
}
