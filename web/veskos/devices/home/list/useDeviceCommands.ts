import type { KitIconName } from '../../../../kit/controls/iconFont';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useDeviceCondition } from '../condition/useDeviceCondition';
import { type DeviceDialogKind, openDialog } from '../dialogs/openDialog';

/** What can be done with a device. One that cannot be done now says why. */
export function useDeviceCommands(sn: string) {
  const formatMessage = useFormatMessage();
  const condition = useDeviceCondition(sn);
  const drivesCabinets = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => Boolean(device?.senderCapacityInfo));
  const noService = condition === 'unknown' ? 'frame-no-connection' : undefined;
  const notReady = noService ?? (condition === 'online' ? undefined : 'device-home-not-ready');

  const command = (kind: DeviceDialogKind, icon: KitIconName, id: MessageId, obstacle?: MessageId) => ({
    kind,
    icon,
    label: formatMessage({ id }),
    obstacle: obstacle && formatMessage({ id: obstacle }),
    run: () => openDialog({ kind, sn }),
  });
  return [
    ...(condition === 'needsLogin' ? [command('logIn', 'deviceList-login', 'device-engineering-login')] : []),
    command('renameDevice', 'icon-bianji', 'rename', notReady),
    ...(drivesCabinets ? [command('saveParameters', 'deviceList-save', 'device-saving-params', notReady)] : []),
    command('removeDevice', 'icon-shanchu', 'engine-remove', noService),
  ];
}
