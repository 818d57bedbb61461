import { toast } from '../../../../kit/toast/toast';
import { type ServiceReply, toFailure } from '../../../../veskos/api/client/serviceReply';
import type { Body } from '../../../../veskos/api/contract/index';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage } from '../../../messages/lookup';
import type { GroupSubmit } from '../../../sources/editor/CustomGroupModal';
import { useSwitcherStore } from '../switcher/switcherStore';

// Changes the operator's groups of sources. Each change is shown once the switcher reports it, as on the console.

type Members = NonNullable<Body<'POST interface/group'>['sourceList']>;

const getDevice = (): DeviceRecord | undefined => useSwitcherStore.getState().device;

/** Fails with the reason when a request was refused. The editor then shows it, and keeps all that was entered. */
async function requireTaken(reply: Promise<ServiceReply>): Promise<void> {
  const failure = toFailure(await reply);
  if (failure) throw new Error(describeRefusal(failure));
}

export function createGroup({ groupName, parentId, sourceList }: GroupSubmit): Promise<void> {
  const order = Math.max(-1, ...useSwitcherStore.getState().groups.map((group) => group.order ?? 0)) + 1;
  const body = { groupName, parentId, order, sourceList: sourceList as Members };
  return requireTaken(request('POST interface/group', { device: getDevice(), body }));
}

export async function editGroup({ groupId, groupName, parentId, sourceList }: GroupSubmit): Promise<void> {
  // The group is gone when somebody else has deleted it meanwhile.
  if (groupId === undefined || !useSwitcherStore.getState().groups.some((group) => group.groupId === groupId)) {
    throw new Error(formatMessage({ id: 'mini-sources-group-gone' }));
  }
  const body = { groupId, groupName, parentId, sourceList: sourceList as Members };
  await requireTaken(request('PUT interface/group', { device: getDevice(), body }));
}

export async function deleteGroup(groupId: number): Promise<void> {
  const failure = toFailure(await request('DELETE interface/group', { device: getDevice(), body: { groupId } }));
  if (failure) toast.error(describeRefusal(failure));
}
