import { createQueue } from '../../../common/createQueue';
import { changeInTurn } from '../../api/changes/changeOrTell';
import { repeatChange } from '../../api/changes/repeatChange';
import { type ChangeReply, cancelledReply, type Failure, failedReply } from '../../api/client/serviceReply';
import { deleteInterfaceLinkShare, putInterfaceLinkShare } from '../../api/endpoints/interfaceFiles';
import { deleteNodeLinkGroup, putNodeLinkGroup } from '../../api/endpoints/nodeSettings';
import { lasting } from '../../api/stores/terms';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { randomUuid } from '../../foundation/ids/random';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceLinkInfo, DeviceRecord } from '../../foundation/types/device';
import { confirmOnDevices, readLagging } from '../core/confirmOnDevices';
import { deviceManager, givesData } from '../core/DeviceManager';
import { type LinkGroupSelection, NO_LINK_GROUP, useLinkGroupStore } from './linkGroupStore';
import type { LinkCandidate } from './linkGroups';

/** Chooses the group that the page shows, or none. */
export function setSelectGroup(selection?: LinkGroupSelection): void {
  const { selectedLinkInfo, setSelectedLinkInfo, setSelectedLinkSource } = useLinkGroupStore.getState();
  if (selection?.linkInfo.linkId !== selectedLinkInfo.linkInfo.linkId) setSelectedLinkSource({});
  setSelectedLinkInfo(selection ?? NO_LINK_GROUP);
}

const isReachable = (sn: string) => givesData(readDeviceBaseInfo(sn));

/** Chooses the member that gets a change. Any of them passes it on, so this is one that can be reached. */
const chooseReceiver = (snList: readonly string[]) => snList.find(isReachable) ?? snList[0];

type GroupMember = Pick<DeviceRecord, 'sn'> & Partial<DeviceRecord>;

interface GroupRecord {
  linkName: string;
  groupDevices: readonly GroupMember[];
}

/**
 * Saves a group as `find` gives it when a request leaves, since another console may change it before a repetition. A group
 * that is gone stays so. Waits until the devices show it, as the next change starts from what they show.
 */
async function saveGroup(linkId: string, find: () => GroupRecord | undefined): Promise<Failure | undefined> {
  let saved: GroupRecord | undefined;
  // The id of a new group is made here, so the request does no harm twice.
  const failure = await repeatChange(async (): Promise<ChangeReply> => {
    saved = find();
    if (!saved) return cancelledReply();
    const sn = chooseReceiver(saved.groupDevices.map((member) => member.sn));
    if (!sn) return failedReply('no device in the Link group');
    const list = saved.groupDevices.map((member) => {
      // For a device that this page does not know, the record of the group still tells the name and the address.
      const { ip, mac, deviceName, version } = { ...member, ...readDeviceBaseInfo(member.sn) };
      return { sn: member.sn, ip, mac, name: deviceName, version };
    });
    return putNodeLinkGroup({ linkId, name: saved.linkName, list }, { sn });
  });
  const isShown = (one: string) => {
    const group = readDeviceBaseInfo(one)?.linkInfo;
    const shown = group?.linkId === linkId ? group.groupInfo.linkName : undefined;
    const isMember = saved?.groupDevices.some((member) => member.sn === one);
    return !isReachable(one) || shown === (isMember ? saved?.linkName : undefined);
  };
  if (!failure) await readLagging(deviceManager.getDeviceSNList(), DeviceStoreKey.baseInfo, isShown);
  return failure;
}

/**
 * Sends one change of the groups at a time, or the repetition of an older one might arrive last. The record of a group has
 * the whole list of its members.
 */
const inTurn = createQueue(lasting, cancelledReply());

/** Finds what these devices hold of a group now. */
const findGroupInfo = (linkId: string, snList: readonly string[]) =>
  snList.map((sn) => readDeviceBaseInfo(sn)?.linkInfo).find((linkInfo) => linkInfo?.linkId === linkId)?.groupInfo;

/** Makes the devices of a group hold its record. */
export const handleLinkEdit = ({ linkId, groupInfo }: DeviceLinkInfo) => {
  const snList = groupInfo.groupDevices.map(({ sn }) => sn);
  return inTurn(() => saveGroup(linkId, () => findGroupInfo(linkId, snList)));
};

export interface LinkGroupEdit {
  selectedDevices: readonly Pick<LinkCandidate, 'sn'>[];
  linkName: string;
  isEdit: boolean;
  selectedLinkInfo: LinkGroupSelection;
  /** The name that the group had when the editor opened. */
  currentGroupName: string;
  onSuccess(): void;
}

export const hasOtherMembers = ({
  selectedDevices,
  selectedLinkInfo,
}: Pick<LinkGroupEdit, 'selectedDevices' | 'selectedLinkInfo'>) =>
  selectedDevices.length !== selectedLinkInfo.deviceSNList.length ||
  selectedDevices.some(({ sn }) => !selectedLinkInfo.deviceSNList.includes(sn));

/**
 * Makes a group of the chosen devices, or changes the selected one. A name or members that the operator has left as they
 * were stay as they are now, because somebody else may have changed them while the editor was open. Gives the reason when
 * nothing was saved.
 */
export async function handleEditConfirm(edit: LinkGroupEdit): Promise<Failure | string | undefined> {
  const { selectedDevices, linkName, isEdit, selectedLinkInfo, currentGroupName, onSuccess } = edit;
  const isUnchanged = isEdit && linkName === currentGroupName && !hasOtherMembers(edit);
  const linkId = isEdit ? selectedLinkInfo.linkInfo.linkId : randomUuid();
  const find = (): GroupRecord | undefined => {
    const now = isEdit ? findGroupInfo(linkId, deviceManager.getDeviceSNList()) : undefined;
    if (isEdit && !now) return undefined;
    return {
      linkName: now && linkName === currentGroupName ? now.linkName : linkName,
      groupDevices: now && !hasOtherMembers(edit) ? now.groupDevices : selectedDevices.map(({ sn }) => ({ sn })),
    };
  };
  const save = async () => {
    const refusal = await saveGroup(linkId, find);
    // Somebody else has dissolved the group.
    return refusal && !find() ? formatMessage({ id: 'screen-dialog-gone' }, { name: currentGroupName }) : refusal;
  };
  const failure = isUnchanged ? undefined : await inTurn(save);
  if (!failure) onSuccess();
  return failure;
}

/** Dissolves a group. Its members forget it only when the devices have. */
export async function handleQuitLinkGroup(linkId: string, snList: readonly string[]): Promise<Failure | undefined> {
  const sn = chooseReceiver(snList);
  if (!linkId || !sn) return failedReply('no Link group');
  const isDissolved = (member: string) => readDeviceBaseInfo(member)?.linkInfo?.linkId !== linkId;
  const failure = await inTurn(() =>
    confirmOnDevices([sn], DeviceStoreKey.baseInfo, deleteNodeLinkGroup({ linkId }, { sn }), isDissolved),
  );
  if (failure) return failure;
  for (const member of snList) {
    deviceManager.changeDeviceSection(member, DeviceStoreKey.baseInfo, (old) => {
      if (old?.linkInfo?.linkId !== linkId) return old;
      const { linkInfo: _, ...rest } = old;
      return rest;
    });
  }
  if (useLinkGroupStore.getState().selectedLinkInfo.linkInfo.linkId === linkId) setSelectGroup();
  return undefined;
}

export const handleDeleteGroup = ({ linkInfo, deviceSNList }: LinkGroupSelection) =>
  handleQuitLinkGroup(linkInfo.linkId, deviceSNList);

const toBody = (ids: readonly number[]) => ids.map((interfaceId) => ({ interfaceId }));

/** Takes inputs of a device back from the devices that have got them. */
export async function handleDeleteLinkSource(
  ids: readonly number[],
  kind: InterfaceCategory,
  sn: string,
): Promise<Failure | undefined> {
  if (kind !== InterfaceCategory.Input) return failedReply('only inputs are shared');
  return changeInTurn(sn, () => deleteInterfaceLinkShare(toBody(ids), { sn }));
}

/** Lets the other members of its group use inputs of a device. */
export const shareLinkSources = (ids: readonly number[], sn: string) =>
  changeInTurn(sn, () => putInterfaceLinkShare(toBody(ids), { sn }));
