import * as v from 'valibot';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { RegionUsage } from '../../foundation/enums/keyArea';
import { PresetLoadType, SceneDisplayType } from '../../foundation/enums/presets';
import type { PresetDetail, PresetGroup, PresetRecord } from '../../foundation/types/preset';
import { type EndpointTable, ofDevice, ofService, returns } from './endpoint';
import { filledText, id, listOf } from './fields';
import { PRESET, PRESET_DETAIL } from './records/presetShapes';
import { ID, KEY_TEXT } from './records/shape';
import { guids, keyBinding, looseSwitch, switchEffect } from './screens/fields';

const serial = v.pipe(id, v.minValue(1));
const switched = v.optional(v.object({ enable: looseSwitch }));

/** The part of a list that is wanted. A limit of 0 asks for all of it. */
const paging = v.object({ page: v.optional(id), limit: v.optional(id) });
const groupFields = { name: filledText, presets: guids };

/** What a device is to save as a preset. */
export const presetCreateData = v.object({
  serial,
  name: v.string(),
  loadType: v.enum(PresetLoadType),
  type: v.enum(SceneDisplayType),
  sourceRegion: v.picklist([RegionFlag.PGM, RegionFlag.PVW]),
  switchEffect: v.optional(switchEffect),
  params: v.optional(v.array(v.unknown())),
  screens: listOf({ guid: filledText, layers: listOf({ serial: id, type: id }) }),
  interfaces: v.optional(v.array(id)),
});

export const PRESET_ENDPOINTS = {
  'GET preset': ofDevice({
    timeoutMs: 0,
    query: v.object({}),
    reply: returns<{ list: PresetRecord[] }>({ list: [PRESET] }),
    isInferred: true,
  }),
  'GET preset/list-detail': ofDevice({
    timeoutMs: 0,
    query: v.object({ presetId: v.optional(id) }),
    reply: returns<{ list: PresetDetail[] }>({ list: [PRESET_DETAIL] }),
  }),

  /** Saves presets. If a device has a preset with this `serial` already, that preset is overwritten. */
  'POST vexhub/preset/create': ofService({
    timeoutMs: 5000,
    body: listOf({
      sn: filledText,
      data: presetCreateData,
      keyBinding: v.nullish(keyBinding),
    }),
  }),
  'POST vexhub/preset/update-name': ofService({
    body: listOf({ sn: v.string(), data: listOf({ guid: filledText, name: v.string(), serial: v.optional(id) }) }),
  }),
  'POST vexhub/preset/delete': ofService({
    timeoutMs: 6000,
    body: listOf({ sn: v.string(), data: guids, info: v.optional(listOf({ serials: v.array(id) })) }),
  }),
  'POST vexhub/preset/apply': ofService({
    timeoutMs: 28_000,
    body: listOf({
      sn: filledText,
      data: v.object({
        /** The guid of the device's share of the preset. */
        presetId: v.union([filledText, id]),
        serial: v.optional(id),
        /** The region to load into. `none` is sent to devices that have no preview. */
        targetRegion: v.picklist([RegionUsage.none, RegionFlag.PGM, RegionFlag.PVW]),
        auxiliary: v.optional(
          v.object({
            keyFrame: switched,
            switchEffect: v.optional(switchEffect),
            swapEnable: v.optional(looseSwitch),
            effect: switched,
          }),
        ),
      }),
    }),
  }),

  // The groups are the service's own, and hold presets of all devices.
  'GET preset/group/list-detail': ofService({
    query: paging,
    reply: returns<{ list: PresetGroup[] }>({ list: [{ groupId: ID, name: '', presets: [KEY_TEXT] }] }),
  }),
  'GET preset/group/relation/list': ofService({
    query: paging,
    reply: returns<{ list: { groupId: number; presetGuid: string }[] }>({
      list: [{ groupId: ID, presetGuid: KEY_TEXT }],
    }),
  }),
  'POST preset/group/create': ofService({ body: v.object(groupFields), isInferred: true }),
  'POST preset/group/update': ofService({
    body: v.object({ groupId: id, ...v.partial(v.object(groupFields)).entries }),
    isInferred: true,
  }),
  'POST preset/group/delete': ofService({
    body: v.object({ groupIds: v.array(id) }),
    isInferred: true,
  }),
} satisfies EndpointTable;
