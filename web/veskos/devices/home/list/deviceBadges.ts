import type { KitIconName } from '../../../../kit/controls/iconFont';
import { getBackupPartnerSn } from '../../../device/project/backupPairs';
import { DeviceBusinessState, DeviceOccupant } from '../../../foundation/enums/device';
import { OnOff } from '../../../foundation/enums/screen';
import { getBackupDeviceItemClass } from '../../../foundation/layout/backupDeviceItemClass';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { describeCardFault, listFailedChecks } from '../condition/cardStates';

interface Badge {
  icon: KitIconName;
  textId: MessageId;
  isShown(device: DeviceState): unknown;
}

const offers = ({ xml }: DeviceState, feature: string) =>
  xml?.supports(feature) || xml?.supports(`Features.${feature}`);

/**
 * Finds the role of a device in its backup pair. One device feeds the screens, and the other takes over when that
 * fails.
 */
function findPairRole({ baseInfo }: DeviceState) {
  if (!baseInfo || !getBackupPartnerSn(baseInfo, baseInfo.sn)) return '';
  const isMaster = baseInfo.deviceBackup?.master.sn === baseInfo.sn;
  return getBackupDeviceItemClass({ online: baseInfo.online, backupInfo: { isMaster } });
}

/**
 * The badges in the order in which they stand. Not every device tells of freeze and black itself, so its screens count
 * too.
 */
const BADGES: readonly Badge[] = [
  {
    icon: 'deviceList-primary',
    textId: 'device-info-backup-primary-device',
    isShown: (device) => findPairRole(device) === 'group-device-item-backup-main',
  },
  {
    icon: 'deviceList-backup',
    textId: 'device-info-backup-backup-device',
    isShown: (device) => findPairRole(device) === 'group-device-item-backup-backup',
  },
  {
    icon: 'deviceList-location',
    textId: 'device-badge-location',
    isShown: (device) =>
      (device.baseInfo?.location && offers(device, 'InterfaceLocation')) ||
      (device.baseInfo?.deviceBeacon === OnOff.on && offers(device, 'DeviceBeacon')),
  },
  { icon: 'deviceList-mapping', textId: 'device-badge-mapping', isShown: ({ baseInfo }) => baseInfo?.mapping },
  {
    icon: 'deviceList-freeze',
    textId: 'device-badge-freeze',
    isShown: ({ baseInfo, screenList }) => baseInfo?.freeze || screenList?.some(({ freeze }) => freeze),
  },
  {
    icon: 'deviceList-black',
    textId: 'device-badge-black',
    isShown: ({ baseInfo, screenList }) => baseInfo?.blackScreen || screenList?.some(({ ftb }) => ftb?.enable),
  },
  {
    icon: 'lock-icon',
    textId: 'device-badge-occupied',
    isShown: ({ deviceOccupyStatus }) => deviceOccupyStatus?.status === DeviceOccupant.XServer,
  },
  {
    icon: 'deviceList-warning',
    textId: 'device-status-standby-mode',
    isShown: ({ baseInfo }) => baseInfo?.status === DeviceBusinessState.isStandby,
  },
  {
    icon: 'deviceList-triangle-warning',
    textId: 'device-badge-card-fault',
    isShown: ({ subcardList, selfCheckInfo }) =>
      subcardList?.some(describeCardFault) || listFailedChecks(selfCheckInfo).length > 0,
  },
];

export const listDeviceBadges = (device: DeviceState) => BADGES.filter(({ isShown }) => isShown(device));
