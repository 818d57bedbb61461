// The slots of live backgrounds. A device keeps a fixed number of them for each screen, and they count from 1.
import { readLiveBkgLimit } from '../../device/capabilities/screenFeatures';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LiveBkgType } from '../../foundation/enums/source';
import { businessLogger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { type KeptLiveBkg, useLiveBkgEditStore } from './liveBkgEditStore';

export interface LiveBkgSlot {
  /** The device that keeps what is in the slot, or is to keep it. */
  sn: string;
  /** The id of the live background in the slot. An empty slot has its own number below zero. */
  id: number;
  serial: number;
  name: string;
  isAdded: boolean;
}

export function getMaxLiveBKGCountPerScreen(sn: string, type = ScreenType.normal): number {
  const description = readDeviceXml(sn);
  if (!description) {
    businessLogger.warn(`设备 ${sn} 的 XML 数据不存在`);
    return 0;
  }
  const limit = readLiveBkgLimit(description, type);
  if (limit === undefined) businessLogger.warn(`设备 ${sn} 屏幕类型 ${type} 不支持 LiveBKG`);
  return limit ?? 0;
}

export const nameEmptySlot = (serial: number) =>
  `${formatMessage({ id: 'layer-source-tab-live-bkg' })}-${String(serial).padStart(2, '0')}`;

/** Fills the list up with empty slots on a device. What lies in a slot above the count is listed all the same. */
export function fillPlaceholderSlots(stored: readonly KeptLiveBkg[], count: number, sn: string): LiveBkgSlot[] {
  const empty = Array.from({ length: count }, (_, at) => at + 1)
    .filter((serial) => stored.every((item) => item.serial !== serial))
    .map((serial) => ({ sn, id: -serial, serial, name: nameEmptySlot(serial), isAdded: false }));
  return [
    ...stored.map((item) => ({ sn: item.sn, id: item.id, serial: item.serial, name: item.name, isAdded: true })),
    ...empty,
  ].sort((a, b) => a.serial - b.serial);
}

/** Lists the slots of the activated screen. */
export function initializeSlotList(screenGuid: string | undefined, type: ScreenType, sn = '') {
  if (!screenGuid) {
    businessLogger.warn('屏幕 GUID 为空，无法初始化坑位列表');
    return [];
  }
  const { currentScreenLiveBkgList: stored } = useLiveBkgEditStore.getState();
  const offered = sn ? getMaxLiveBKGCountPerScreen(sn, type) : 0;
  if (offered > 0) return fillPlaceholderSlots(stored, offered, sn);
  const count = stored.length || 1;
  businessLogger.warn('无法从设备 XML 获取最大支持数量，使用已添加数量作为默认值:', count);
  return fillPlaceholderSlots(stored, count, sn);
}

export const createDefaultBkgData = ({ sn, id, serial, name }: LiveBkgSlot, screenGuid: string): KeptLiveBkg => ({
  sn,
  id,
  serial,
  screenGuid,
  name,
  type: LiveBkgType.interface,
  isUsed: OnOff.off,
  sourceList: [],
});
