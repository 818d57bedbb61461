/*
 * Keeps a device's tree of source groups as a flat list in which parentId points to the group
 * above, or is TOP_LEVEL. Creating and changing write to the list first and then let requireSound
 * judge the result, while deleting gathers the whole subtree before it filters the list. Each
 * request ends with a report of the groups concerned.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { SourceGroup } from '../../../web/veskos/foundation/types/source';
import { requireSource } from '../layers/layerSources';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { DeviceState } from '../state';
import type { Asked } from './changeInterfaces';

const TOP_LEVEL = -1;

export function createSourceGroup({ device, body, report }: Asked<Body<'POST interface/group'>>): void {
  const { groupName, parentId = TOP_LEVEL, order = device.inputSourceGroupList.length, sourceList = [] } = body;
  const group = { groupId: ++device.lastSourceId, groupName, parentId, order, sourceList };
  device.inputSourceGroupList.push(group);
  requireSound(device, group);
  report(device, DeviceReportTag.sourceGroupCreateTag, [group]);
}

export function changeSourceGroups({ device, body, report }: Asked<Body<'PUT interface/group'>>): void {
  // All changes are written before the first check, so two siblings can swap names in one request.
  // Fields that a change does not name keep their value.
  const changed = [body].flat().map((change): SourceGroup => Object.assign(getGroup(device, change.groupId), change));
  for (const group of changed) requireSound(device, group);
  report(device, DeviceReportTag.sourceGroupEditTag, changed);
}

/** Deletes groups, with the groups inside them. */
export function deleteSourceGroups({ device, body, report }: Asked<Body<'DELETE interface/group'>>): void {
  const doomed = new Set([body].flat().map(({ groupId }) => getGroup(device, groupId).groupId));
  for (const doomedId of doomed) {
    // A Set also visits what is added while it is being walked, so groups inside the added ones
    // are found as well, in whatever order the list holds them.
    for (const { groupId, parentId } of device.inputSourceGroupList) if (parentId === doomedId) doomed.add(groupId);
  }
  device.inputSourceGroupList = device.inputSourceGroupList.filter(({ groupId }) => !doomed.has(groupId));
  report(
    device,
    DeviceReportTag.sourceGroupDeleteTag,
    [...doomed].map((groupId) => ({ groupId })),
  );
}

const getGroup = ({ inputSourceGroupList }: DeviceState, id: number) =>
  inputSourceGroupList.find(({ groupId }) => groupId === id) ?? refuse(`no group ${id}`);

function requireSound(device: DeviceState, group: SourceGroup): void {
  // The group itself is left out, or it could not keep its own name in an edit.
  const siblings = device.inputSourceGroupList.filter(
    ({ groupId, parentId }) => parentId === group.parentId && groupId !== group.groupId,
  );
  requireFreeName(
    group.groupName,
    siblings.map(({ groupName }) => groupName),
  );
  for (const { sourceId, sourceType = LayerSourceType.input } of group.sourceList) {
    requireSource(device, { sourceId, sourceType });
  }

  const passed = new Set([group.groupId]);
  // Climbs to the top level, and getGroup refuses an unknown parent. If group 5 is put under 7,
  // whose parent is 5, the climb goes 7, then 5, which has been passed. Without the set it would
  // never end.
  for (let id = group.parentId; id !== TOP_LEVEL; id = getGroup(device, id).parentId) {
    if (passed.has(id)) refuse('a group cannot lie inside itself');
    passed.add(id);
  }
}
