// Every member of a Link group carries the names, addresses and versions of all others. When one of these changes, the
// records of the group are brought up to date.
import { isEqual } from '../../../common/isEqual';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceLinkInfo, DeviceRecord } from '../../foundation/types/device';
import { deviceManager } from '../core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../project/projectMembers';
import { handleLinkEdit } from './linkGroupCommands';

/**
 * The name, address and version are written into the group records, while the port only takes part
 * in the comparison.
 */
type LatestDeviceInfo = Pick<DeviceRecord, 'deviceName' | 'ip' | 'version' | 'port'>;

interface LinkGroupUpdate {
  linkId: string;
  groupData: { linkInfo: DeviceLinkInfo; deviceSnList: string[] };
  updatedDeviceSn: string;
  latestDeviceInfo: LatestDeviceInfo;
}

/**
 * Groups are updated one after another. One that fails is logged in `updateLinkGroupDevice` and
 * does not stop the next, so the catch here is for errors while listing them. `followLinkMembers`
 * drops the promise and relies on errors ending here.
 */
export async function syncLinkGroupsOnDeviceUpdate(sn: string, latest: LatestDeviceInfo): Promise<void> {
  try {
    for (const [linkId, groupData] of listOutdatedGroups(sn, latest)) {
      await updateLinkGroupDevice({ linkId, groupData, updatedDeviceSn: sn, latestDeviceInfo: latest });
    }
  } catch (error) {
    logger.error(`[deviceManagerInitCallBack] sync link groups failed sn=${sn}`, error);
  }
}

function listOutdatedGroups(sn: string, latest: LatestDeviceInfo) {
  const groups = new Map<string, LinkGroupUpdate['groupData']>();
  for (const { linkInfo, port } of useDeviceListStore.getState().deviceList) {
    const member = linkInfo?.groupInfo.groupDevices.find((one) => one.sn === sn);
    // A group is listed once, with the first outdated copy found. Copies that are up to date do
    // not register it, so a later device with an old copy still brings it in.
    if (!linkInfo || !member || groups.has(linkInfo.linkId)) continue;
    const { deviceName, ip, version } = latest;
    const isUpToDate = member.deviceName === deviceName && member.ip === ip && member.version === version;
    if (isUpToDate && port === latest.port) continue;
    const deviceSnList = linkInfo.groupInfo.groupDevices.map((one) => one.sn);
    groups.set(linkInfo.linkId, { linkInfo, deviceSnList });
  }
  return groups;
}

export async function updateLinkGroupDevice(update: LinkGroupUpdate): Promise<void> {
  const { linkId, groupData, updatedDeviceSn, latestDeviceInfo } = update;
  const { deviceName, ip, version } = latestDeviceInfo;
  try {
    const { linkInfo, deviceSnList } = groupData;
    const groupDevices = linkInfo.groupInfo.groupDevices.map((member) =>
      member.sn === updatedDeviceSn ? { ...member, deviceName, ip, version } : member,
    );
    // All members get this same object. The undo below recognises it by identity, so with a copy
    // for each device nothing would be undone.
    const updated = { ...linkInfo, groupInfo: { ...linkInfo.groupInfo, groupDevices } };
    // Members may hold different old records, so each one is kept, and read before the next line
    // overwrites it.
    const olds = new Map(deviceSnList.map((sn) => [sn, readDeviceBaseInfo(sn)?.linkInfo]));
    for (const sn of deviceSnList) changeLinkInfo(sn, () => updated);
    // A refusal comes back as a value. Throwing it below only leads to the log, and the caller is
    // not told.
    const failure = await handleLinkEdit(updated);
    if (failure) {
      // The devices still hold the old record. What has been read or reported meanwhile is theirs already.
      for (const [sn, old] of olds) changeLinkInfo(sn, (now) => (now === updated ? old : now));
      throw failure;
    }
    logger.info(`[deviceManagerInitCallBack] link group synced linkId=${linkId} deviceSn=${updatedDeviceSn}`);
  } catch (error) {
    logger.error(`[deviceManagerInitCallBack] update link group failed linkId=${linkId}`, error);
  }
}

function changeLinkInfo(sn: string, change: (now: DeviceRecord['linkInfo']) => DeviceRecord['linkInfo']): void {
  // Without a base record there is nothing to hold the link, and none is created for it.
  if (!readDeviceBaseInfo(sn)) return;
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.baseInfo, (old) => {
    const linkInfo = change(old?.linkInfo);
    // When `change` gives back the same link record, the section keeps its old object. The undo
    // needs this for records that were replaced meanwhile.
    return old && linkInfo !== old.linkInfo ? { ...old, linkInfo } : old;
  });
}

/** Watches what the groups repeat of each device. Returns a function that stops this. */
export function followLinkMembers(): () => void {
  const known = new Map<string, LatestDeviceInfo>();
  return deviceManager.watchSection(DeviceStoreKey.baseInfo, (sn, device) => {
    if (!device || !isDeviceAcceptedForLoading(sn)) {
      // A device that comes back counts as new, so its groups are checked again even if its values
      // are the same.
      known.delete(sn);
      return;
    }
    const { deviceName, ip, version, port } = device;
    const latest = { deviceName, ip, version, port };
    // A sync writes link records into this same section. Comparing only these four values keeps
    // such writes from starting another sync.
    if (isEqual(known.get(sn), latest)) return;
    known.set(sn, latest);
    // This waits for a moment, until the lists have the new record too.
    queueMicrotask(() => void syncLinkGroupsOnDeviceUpdate(sn, latest));
  });
}
