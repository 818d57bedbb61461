// A Link group is two devices whose LINK connectors are cabled, so that they can share their inputs. Every member
// carries the record of the whole group, and the page makes its list from those.
import type { SfpModuleKind } from '../../foundation/enums/cards';
import { DeviceOnlineState, type LinkMode, type ModelId } from '../../foundation/enums/device';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { getSfpModuleKind } from '../cards/sfpModuleKind';
import type { LinkGroupSelection } from './linkGroupStore';

export const maxCountOfLink = 2;

/** A device as the lists of the page show it. */
interface LinkDevice {
  name: string;
  ip: string;
  version: string;
  sn: string;
  isOnline: boolean;
  modelId: ModelId;
  linkCardBoardId: SfpModuleKind;
}

/** A member of a group. One that has left the project is still listed by the others. */
interface LinkGroupEntry extends LinkDevice {
  groupId: string;
  mode: LinkMode;
  groupName: string;
}

export interface LinkGroup {
  groupId: string;
  groupName: string;
  links: readonly LinkGroupEntry[];
}

/** A device that is in no group. */
export interface LinkCandidate extends LinkDevice {
  disabled: boolean;
}

/** Gives a version with its "V". Some devices write it, others do not. */
export const formatDeviceVersion = (version: string | null | undefined) =>
  (version ?? '').trim().replace(/^v?(?=\d)/i, 'V');

export function buildLinkGroups(devices: readonly DeviceRecord[]): LinkGroup[] {
  const groups = new Map<string, LinkGroup>();
  for (const { linkInfo } of devices) {
    if (!linkInfo?.linkId || groups.has(linkInfo.linkId)) continue;
    const { linkId, mode, groupInfo } = linkInfo;
    const links = groupInfo.groupDevices.map((member) => {
      const device = devices.find((one) => one.linkInfo?.linkId === linkId && one.sn === member.sn);
      return {
        name: device?.deviceName ?? '',
        ip: device?.ip ?? '',
        version: formatDeviceVersion(device?.version ?? member.version),
        groupId: linkId,
        sn: device?.sn ?? '',
        isOnline: device !== undefined && device.online !== DeviceOnlineState.offline,
        mode,
        modelId: member.modelId,
        groupName: groupInfo.linkName,
        linkCardBoardId: getSfpModuleKind(device?.sn),
      };
    });
    groups.set(linkId, { groupId: linkId, groupName: groupInfo.linkName, links });
  }
  return [...groups.values()];
}

export const listLinkCandidates = (devices: readonly DeviceRecord[]): LinkCandidate[] =>
  devices
    .filter(({ linkInfo }) => !linkInfo?.linkId)
    .map(({ sn, deviceName, ip, version, online, modelId }) => ({
      name: deviceName,
      ip,
      version: formatDeviceVersion(version) || 'Unknown',
      isOnline: online !== DeviceOnlineState.offline,
      modelId,
      sn,
      linkCardBoardId: getSfpModuleKind(sn),
      disabled: !readDeviceXml(sn)?.supports('Features.Link'),
    }));

export const toLinkSelection = ({ groupId, links }: LinkGroup): LinkGroupSelection | undefined =>
  links[0] && {
    linkInfo: { linkId: groupId, mode: links[0].mode },
    deviceSNList: links.flatMap(({ sn }) => sn || []),
  };
