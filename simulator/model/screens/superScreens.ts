import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff, ScreenListOperationType } from '../../../web/veskos/foundation/enums/screen';
import type { SuperScreenGroup } from '../../../web/veskos/foundation/types/screen';
import { bindNewObject, type CreationKey } from '../desk/bindNewObject';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { findSuperScreenOf, getOwnShares, getShares, getWritableShares, membersOf } from './lookups';
import { changeMembers, type MemberChange } from './membership';
import { namesBeside } from './screenNames';
import { listNormalScreens } from './screenRecords';

export function listSuperScreens(state: ServiceState, projectId?: string): SuperScreenGroup[] {
  const guids = new Set(listNormalScreens(state, projectId).map(({ guid }) => guid));
  return state.superScreens.filter(({ normalScreenList }) => normalScreenList.some(({ guid }) => guids.has(guid)));
}

export function createSuperScreen(step: Step, name: string, members: string[], key?: CreationKey | null): void {
  const { state } = step;
  state.lastSuperScreenId += 1;
  const guid = `super-${state.lastSuperScreenId}`;
  const ownKey = key?.keyPosition ? { keyPosition: [key.keyPosition] } : {};
  state.superScreens.push({ guid, name, normalScreenList: [], ...ownKey });
  changeSuperScreenMembers(step, guid, [{ operationType: ScreenListOperationType.add, members }]);
  requireFreeSuperName(state, guid, name);
  bindNewObject(state, CommandCategory.screen, guid, key);
}

export function changeSuperScreenMembers(step: Step, guid: string, changes: MemberChange[]): void {
  const { state } = step;
  const group = getSuperScreen(state, guid);
  const members = changeMembers(membersOf(state, guid), changes);
  for (const member of members) {
    getOwnShares(state, member);
    if ((findSuperScreenOf(state, member) ?? group).guid !== guid)
      refuse(`screen ${member} is in another super screen`);
  }
  group.normalScreenList = members.map((member) => ({ guid: member }));
  reportSuperScreen(step, group);
}

export function renameSuperScreen({ state, report }: Step, guid: string, name: string): void {
  getSuperScreen(state, guid).name = name;
  requireFreeSuperName(state, guid, name);
  for (const { device } of getWritableShares(state, [guid])) {
    report(device, DeviceReportTag.updateSuperScreenNameTag, { guid, name });
  }
}

/** Deletes super screens. Their members stay as they are. */
export function deleteSuperScreens({ state, report }: Step, guids: string[]): void {
  const entries = guids.map((guid) => ({ guid: getSuperScreen(state, guid).guid }));
  for (const { device } of getWritableShares(state, guids))
    report(device, DeviceReportTag.deleteSuperScreenTag, entries);
  state.superScreens = state.superScreens.filter(({ guid }) => !guids.includes(guid));
}

/** Takes screens out of super screens, which end with their last member. The console does the same without a report. */
export function dropFromSuperScreens(state: ServiceState, memberGuids: string[]): void {
  for (const group of state.superScreens) {
    group.normalScreenList = group.normalScreenList.filter(({ guid }) => !memberGuids.includes(guid));
  }
  state.superScreens = state.superScreens.filter(({ normalScreenList }) => normalScreenList.length > 0);
}

export function reportSuperScreen({ state, report }: Step, group: SuperScreenGroup): void {
  for (const { device } of getShares(state, [group.guid])) {
    report(device, DeviceReportTag.createSuperScreenTag, { ...group, screenInfo: { enable: OnOff.on } });
  }
}

const getSuperScreen = ({ superScreens }: ServiceState, guid: string) =>
  superScreens.find((group) => group.guid === guid) ?? refuse(`no super screen ${guid}`);

function requireFreeSuperName(state: ServiceState, guid: string, name: string): void {
  for (const { device } of getShares(state, [guid])) {
    requireFreeName(name, namesBeside(guid, listSuperScreens(state, device.baseInfo.projectInfo.identify)));
  }
}
