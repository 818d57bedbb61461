import {
  getSubcardProgressKey,
  type MaintainDeviceRow,
  type SubcardUpgradeProgress,
} from '../../../api/stores/deviceMaintain';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { findObstacle } from '../../../device/capabilities/obstacles';
import { DeviceOccupant } from '../../../foundation/enums/device';
import { DeviceOperateResult } from '../../../foundation/enums/tasks';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { DeviceRecord, SubcardRecord } from '../../../foundation/types/device';
import { isEmptySlot } from '../../home/condition/cardStates';
import { normalizeFirmwareVersion } from '../firmware/maintainVersion';

/** Stands in a cell for what is not known. */
export const MAINTAIN_EMPTY_CELL = '--';

/** Whether a text is that of hardware which was never given a value. It then reads as zeros, or as all bits set. */
export const isUnsetHardwareText = (text: string) => /^(0*|f*)$/.test(text);

const OF_DEVICES_ONLY: readonly (keyof MaintainDeviceRow)[] = ['ip', 'sn', 'dataVersion'];

/** Gives the text of a cell. A name is shown as it is, since the operator may well call a device "0". */
export function getCellText(row: MaintainDeviceRow, field: keyof MaintainDeviceRow): string {
  const text = row.isSubCard && OF_DEVICES_ONLY.includes(field) ? '' : String(row[field] ?? '');
  const isUnset = field === 'deviceName' ? text === '' : isUnsetHardwareText(text);
  return isUnset ? MAINTAIN_EMPTY_CELL : text;
}

/**
 * Whether progress is that of a device. It is kept under the serial number, and that of a card under a key with an
 * equals sign.
 */
export const hasNoEqualsSign = (key: string) => key !== '' && !key.includes('=');

export function buildMaintainRow(record: DeviceRecord, deviceOccupyStatus?: DeviceOccupant): MaintainDeviceRow {
  const { sn, nodeId, versionMatching, deviceName, ip, port, online, status, subStatus, protocol } = record;
  const { deviceBeacon, deviceBackup, modelId, mode, projectInfo } = record;
  return {
    sn,
    nodeId,
    versionMatching,
    deviceName,
    ip,
    port,
    online,
    status,
    subStatus,
    protocol,
    deviceBeacon,
    deviceBackup,
    modelId,
    mode,
    projectInfo,
    deviceOccupyStatus,
    key: sn,
    deviceTypeName: getDeviceModelDisplayName(record),
    version: record.version ?? '',
    dataVersion: record.dataVersion ?? '',
    isSubCard: false,
  };
}

/**
 * Builds the rows for the cards of a device, which stand below it. A card without a version of its own runs that of the
 * device.
 */
export function buildCardRows(
  device: MaintainDeviceRow,
  cards: readonly SubcardRecord[],
  nameCard: (card: SubcardRecord) => string,
): MaintainDeviceRow[] {
  return cards
    .filter((card) => !isEmptySlot(card))
    .toSorted((a, b) => a.slotId - b.slotId)
    .map((card) => {
      const told = device.subcards?.find(({ slotId, modelId }) => slotId === card.slotId && modelId === card.modelId);
      return {
        ...device,
        key: getSubcardProgressKey(device.sn, card.slotId),
        deviceName: nameCard(card),
        deviceTypeName: String(card.modelId),
        version: told?.version ?? normalizeFirmwareVersion(card.version) ?? device.version,
        isSubCard: true,
        slotId: card.slotId,
      };
    });
}

/** Finds why a row cannot be ticked. A card is as busy as its device. */
export function findRowObstacle(row: MaintainDeviceRow): MessageId | undefined {
  if (row.deviceOccupyStatus === DeviceOccupant.XServer) return 'device-badge-occupied';
  return findObstacle('upkeep', [row])?.reasonId;
}

/**
 * Says whether a row still shows how its last task stands. A success is old news once the device is away or busy again,
 * and would hide that.
 */
export const isTaskShown = (row: MaintainDeviceRow, task: Pick<SubcardUpgradeProgress, 'result'>) =>
  task.result !== DeviceOperateResult.SUCCESS || findRowObstacle(row) === undefined;

const SEARCHED = ['deviceName', 'deviceTypeName', 'ip', 'version', 'sn'] as const;

export function matchesSearch(row: MaintainDeviceRow, search: string): boolean {
  const wanted = search.trim().toLowerCase();
  return SEARCHED.some((field) => row[field]?.toLowerCase().includes(wanted));
}
