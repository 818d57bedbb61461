import type { PRESET_ENDPOINTS } from '../../../web/veskos/api/contract/presets';
import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { bindNewObject } from '../desk/bindNewObject';
import { listWritable, requireWritable } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import type { DeviceState, ServiceState } from '../state';
import { loadPreset } from './loadPreset';
import { getPreset, toPresetRecord } from './presetRecords';
import { savePreset } from './savePreset';

export const presetHandlers: Handlers<typeof PRESET_ENDPOINTS> = {
  'GET preset': ({ device }) => ({ list: device.presetList.map((preset) => toPresetRecord(device, preset)) }),
  'GET preset/list-detail': ({ device, query: { presetId } }) => ({
    list: device.presetList
      .filter(({ serial }) => (presetId ?? serial) === serial)
      .map(({ settings: _, ...detail }) => detail),
  }),

  'POST vexhub/preset/create'(step) {
    for (const { sn, data, keyBinding } of listWritable(step.body, (share) => step.getDevice(share.sn))) {
      savePreset(step, step.getDevice(sn), data);
      bindNewObject(step.state, CommandCategory.preset, data.serial, keyBinding);
    }
  },
  'POST vexhub/preset/update-name'({ body, getDevice, report }) {
    for (const { sn, data } of body) {
      const device = requireWritable(getDevice(sn));
      const renamed = data.map(({ guid, name }) => Object.assign(getPreset(device, guid), { name }));
      report(
        device,
        DeviceReportTag.sceneRenameTag,
        renamed.map(({ guid, serial, name }) => ({ guid, serial, name })),
      );
    }
  },
  'POST vexhub/preset/delete'({ body, state, getDevice, report }) {
    for (const { sn, data: guids } of body) {
      const device = requireWritable(getDevice(sn));
      requirePresets(device, guids);
      const remains = (guid: string) => !guids.includes(guid);
      device.presetList = device.presetList.filter(({ guid }) => remains(guid));
      for (const group of state.presetGroups) group.presets = group.presets.filter(remains);
      report(device, DeviceReportTag.sceneDeleteTag, guids);
    }
  },
  'POST vexhub/preset/apply'(step) {
    const shares = listWritable(step.body, ({ sn }) => step.getDevice(sn));
    for (const { sn, data } of shares) loadPreset(step, step.getDevice(sn), data);
  },

  'GET preset/group/list-detail': ({ state, query }) => ({ list: pageOf(state.presetGroups, query) }),
  'GET preset/group/relation/list'({ state, query }) {
    const relations = state.presetGroups.flatMap(({ groupId, presets }) =>
      presets.map((presetGuid) => ({ groupId, presetGuid })),
    );
    return { list: pageOf(relations, query) };
  },
  'POST preset/group/create'({ state, body: { name, presets } }) {
    const groupId = Math.max(0, ...state.presetGroups.map((group) => group.groupId)) + 1;
    state.presetGroups.push({ groupId, name, presets: requireKnown(state, presets) });
  },
  'POST preset/group/update'({ state, body: { groupId, name, presets } }) {
    const group = getGroup(state, groupId);
    if (name) group.name = name;
    if (presets) group.presets = requireKnown(state, presets);
  },
  'POST preset/group/delete'({ state, body }) {
    const deleted = body.groupIds.map((groupId) => getGroup(state, groupId));
    state.presetGroups = state.presetGroups.filter((group) => !deleted.includes(group));
  },
};

const requirePresets = (device: DeviceState, guids: string[]) => guids.map((guid) => getPreset(device, guid).guid);

/** Refuses guids that no device knows. A group may hold presets of any device. */
function requireKnown({ devices }: ServiceState, guids: string[]): string[] {
  const known = Object.values(devices).flatMap(({ presetList }) => presetList.map(({ guid }) => guid));
  const missing = guids.find((guid) => !known.includes(guid));
  return missing === undefined ? guids : refuse(`no preset ${missing}`);
}

const getGroup = ({ presetGroups }: ServiceState, id: number) =>
  presetGroups.find(({ groupId }) => groupId === id) ?? refuse(`no preset group ${id}`);

const pageOf = <Item>(items: Item[], { page = 0, limit = 0 }: { page?: number; limit?: number }) =>
  limit === 0 ? items : items.slice(page * limit, (page + 1) * limit);
