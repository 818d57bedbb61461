/*
 * Lists, adds, changes and deletes named groups of cabinets, which are stored on the device that
 * holds the cabinets. Additions and changes of members run through setMembers, removals through
 * leaveGroups. Together these two keep a cabinet in one group at most and let no group stay empty.
 */
import type { TOPOLOGY_ENDPOINTS } from '../../../web/veskos/api/contract/led/topology';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { getLedScreen, nextRecordId } from './lookups';
import { getPlace } from './placement';

/**
 * Picks the group endpoints out of the topology contract by their path, so one added there under
 * such a path belongs to this type at once.
 */
type GroupEndpoint = Extract<keyof typeof TOPOLOGY_ENDPOINTS, `${string}/cabinet-group${string}`>;

/**
 * When the list is read without a guid, each group is compared with its own guid, so all of them
 * pass.
 */
export const groupHandlers: Handlers<Pick<typeof TOPOLOGY_ENDPOINTS, GroupEndpoint>> = {
  'GET vexhub/screen/cabinet-group': ({ state, query }) =>
    Object.values(state.devices).flatMap((device) =>
      device.cabinetGroups.filter(({ guid }) => guid === (query.guid ?? guid)),
    ),

  'POST screen/cabinet-group': (step) => {
    for (const { deviceSn, guid, name, color, cabinetIDs } of step.body) {
      const device = requireOwner(step.device, deviceSn, guid);
      const groupId = nextRecordId(step);
      // The group is stored empty at first, because setMembers finds it by its id. It must be
      // filled before leaveGroups next runs to its end, which drops empty groups.
      device.cabinetGroups.push({ deviceSn, guid, groupId, name, color, cabinetIDs: [] });
      setMembers(device, groupId, cabinetIDs);
    }
  },

  'PUT screen/cabinet-group': ({ device, body }) => {
    for (const { deviceSn, guid, groupId, name, color, cabinetIDs } of body) {
      const group = getGroup(requireOwner(device, deviceSn, guid), groupId);
      // Fields missing from the request keep their value.
      group.name = name ?? group.name;
      group.color = color ?? group.color;
      // Without a list the members stay. An empty list is refused by setMembers.
      if (cabinetIDs) setMembers(device, groupId, cabinetIDs);
    }
  },

  'PUT screen/cabinet-group/remove': ({ device, body }) => {
    for (const { groupId, cabinetIDs } of body) {
      // Ids that are not in this group are ignored. Passed on, they would be taken out of
      // whichever group they are in.
      const members = getGroup(device, groupId).cabinetIDs;
      leaveGroups(
        device,
        cabinetIDs.filter((id) => members.includes(id)),
      );
    }
  },

  'DELETE screen/cabinet-group': ({ device, body }) =>
    leaveGroups(
      device,
      body.flatMap(({ groupId }) => getGroup(device, groupId).cabinetIDs),
    ),
};

/** Takes cabinets out of their groups. A group ends with its last cabinet. */
export function leaveGroups(device: DeviceState, ids: number[], exceptGroupId?: number): void {
  for (const group of device.cabinetGroups) {
    if (group.groupId !== exceptGroupId) group.cabinetIDs = group.cabinetIDs.filter((id) => !ids.includes(id));
  }
  // Runs over all groups, the excepted one too, so that one must have its members by now.
  device.cabinetGroups = device.cabinetGroups.filter(({ cabinetIDs }) => cabinetIDs.length > 0);
}

/** Puts cabinets into a group, and takes them out of others: each is in one group at most. */
function setMembers(device: DeviceState, groupId: number, ids: number[]): void {
  if (ids.length === 0) refuse('a group needs a cabinet');
  // Repeated ids are stored once. The new members are set before the cabinets leave their other
  // groups.
  getGroup(device, groupId).cabinetIDs = [...new Set(ids)].map((id) => getPlace(device, id).cabinetID);
  leaveGroups(device, ids, groupId);
}

function requireOwner(device: DeviceState, sn: string, guid: string): DeviceState {
  if (sn !== device.baseInfo.sn) refuse(`this is not device ${sn}`);
  // Called only for its refusal when the device has no such LED screen.
  getLedScreen(device, guid);
  return device;
}

const getGroup = ({ cabinetGroups }: DeviceState, id: number) =>
  cabinetGroups.find(({ groupId }) => groupId === id) ?? refuse(`no cabinet group ${id}`);
