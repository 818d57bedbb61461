/*
 * Creates, edits and deletes groups, and hands each pending request to confirmOnSwitcher with a
 * test of the groups that tells whether the change is there. Creating and editing reject with the
 * reason of a failure, while deleting resolves and shows the reason as a toast.
 */
import { hasPart } from '../../../../common/isEqual';
import { toast } from '../../../../kit/toast/toast';
import type { Body } from '../../../../veskos/api/contract/index';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { SourceGroup } from '../../../../veskos/foundation/types/source';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage } from '../../../messages/lookup';
import type { GroupSubmit } from '../../../sources/editor/CustomGroupModal';
import { confirmOnSwitcher } from '../switcher/readSections';
import { useSwitcherStore } from '../switcher/switcherStore';

// Changes the operator's groups of sources. Each change is shown once the switcher reports it, as on the console.

type Members = NonNullable<Body<'POST interface/group'>['sourceList']>;

const getDevice = (): DeviceRecord | undefined => useSwitcherStore.getState().device;

/** Fails with the reason when a change was not made. The editor then shows it, and keeps all that was entered. */
async function requireMade(...change: Parameters<typeof confirmOnSwitcher<'groups'>>): Promise<void> {
  const failure = await confirmOnSwitcher(...change);
  if (failure) throw new Error(describeRefusal(failure));
}

export function createGroup({ groupName, parentId, sourceList }: GroupSubmit): Promise<void> {
  const { groups: before } = useSwitcherStore.getState();
  // The new group goes behind all others: orders 0 and 4 give 5. The -1 lets an empty list give 0,
  // where Math.max without arguments would give -Infinity.
  const order = Math.max(-1, ...before.map((group) => group.order ?? 0)) + 1;
  const body = { groupName, parentId, order, sourceList: sourceList as Members };
  // Names may repeat, so a match by name proves nothing alone. With Stage as group 1 before the
  // request, only a Stage with another id counts as the new one.
  const isNew = ({ groupId }: SourceGroup) => before.every((group) => group.groupId !== groupId);
  return requireMade('groups', request('POST interface/group', { device: getDevice(), body }), (groups) =>
    groups.some((group) => group.groupName === groupName && isNew(group)),
  );
}

export async function editGroup({ groupId, groupName, parentId, sourceList }: GroupSubmit): Promise<void> {
  // The group is gone when somebody else has deleted it meanwhile.
  if (groupId === undefined || !useSwitcherStore.getState().groups.some((group) => group.groupId === groupId)) {
    // Thrown in an async function, this reaches the caller as a rejection, like the failures of
    // requireMade, and no request is sent.
    throw new Error(formatMessage({ id: 'mini-sources-group-gone' }));
  }
  const body = { groupId, groupName, parentId, sourceList: sourceList as Members };
  await requireMade('groups', request('PUT interface/group', { device: getDevice(), body }), (groups) =>
    groups.some((group) => hasPart(group, body)),
  );
}

export async function deleteGroup(groupId: number): Promise<void> {
  const deletion = request('DELETE interface/group', { device: getDevice(), body: { groupId } });
  // This also holds for an empty list, so deleting the last group can be confirmed.
  const failure = await confirmOnSwitcher('groups', deletion, (groups) =>
    groups.every((group) => group.groupId !== groupId),
  );
  if (failure) toast.error(describeRefusal(failure));
}
