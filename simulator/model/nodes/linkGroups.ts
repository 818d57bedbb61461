import { LinkMode } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { reportBaseInfo, requireWritable } from '../deviceStatus';
import { unshare } from '../interfaces/linkSharing';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { describeCascade } from './cascade';

interface LinkGroup {
  linkId: string;
  name: string;
  list: { sn: string }[];
}

const PLUGGABLE_QSFP_BOARD = 2;

/** Makes or changes a Link group. Members that are no longer listed leave it. */
export function saveLinkGroup(step: Step, { linkId, name, list }: LinkGroup): void {
  const members = [...new Set(list.map(({ sn }) => sn))].map((sn) => requireWritable(step.getDevice(sn)));
  if (members.length < 2) refuse('a Link group needs two devices');
  if (new Set(members.map(({ baseInfo }) => baseInfo.modelId)).size > 1) refuse('the devices are of different models');
  for (const { baseInfo } of members) {
    if (baseInfo.linkInfo && baseInfo.linkInfo.linkId !== linkId) refuse(`${baseInfo.sn} is in another Link group`);
  }

  const groupDevices = members.map(({ baseInfo: { sn, modelId, version, deviceName, ip } }) => ({
    sn,
    modelId,
    version,
    deviceName,
    ip,
  }));
  const mode = members.length === 2 ? LinkMode.dualMode : LinkMode.multiMode;
  const groupInfo = { linkName: name, groupDevices, linkCardBoardId: PLUGGABLE_QSFP_BOARD };
  const former = leaveGroup(step, linkId);
  const isSameGroup = former.length === members.length && former.every((device) => members.includes(device));
  if (!isSameGroup) unshareAll(step, former);
  for (const { baseInfo } of members) baseInfo.linkInfo = snapshot({ linkId, mode, groupInfo });
  reportLinks(step, [...new Set([...former, ...members])]);
}

export function dissolveLinkGroup(step: Step, linkId: string): void {
  const former = leaveGroup(step, linkId);
  if (former.length === 0) refuse(`no Link group ${linkId}`);
  unshareAll(step, former);
  reportLinks(step, former);
}

function unshareAll(step: Step, devices: DeviceState[]): void {
  const shared = devices.flatMap(({ interfaceList }) => interfaceList.filter(({ linkInfo }) => linkInfo.shared));
  if (shared.length > 0) unshare(step, shared);
}

function leaveGroup({ state }: Step, linkId: string): DeviceState[] {
  const members = Object.values(state.devices).filter(({ baseInfo }) => baseInfo.linkInfo?.linkId === linkId);
  for (const { baseInfo } of members) delete baseInfo.linkInfo;
  return members;
}

function reportLinks(step: Step, devices: DeviceState[]): void {
  for (const device of devices) {
    step.report(
      device,
      DeviceReportTag.deviceLinkRelationTag,
      devices.map((one) => describeCascade(step, one)),
    );
    reportBaseInfo(step, device);
  }
}
