import * as v from 'valibot';
import { PlayerAction } from '../../../foundation/enums/player';
import { LiveBkgType } from '../../../foundation/enums/source';
import type { InterfaceRecord, PhysicalGroup, PlayerEntry } from '../../../foundation/types/interface';
import type { IpcDecodeInfo } from '../../../foundation/types/ipCamera';
import type { IpCameraInput, LiveBkgItem, SourceGroup } from '../../../foundation/types/source';
import { type EndpointTable, ofDevice, returns } from '../endpoint';
import { id, integer, listOf, onOff, ratio, rectangle } from '../fields';
import { INTERFACE, LIVE_BKG, PHYSICAL_GROUP, PLAYER, SOURCE_GROUP } from '../records/interfaceShapes';
import { IP_CAMERA, IPC_DECODE_INFO } from '../records/ipCameraShapes';
import { ID } from '../records/shape';

const anyQuery = v.object({ nodeId: v.optional(id) });

const crop = v.object({ xRatio: ratio, yRatio: ratio, widthRatio: ratio, heightRatio: ratio });

const group = v.object({
  groupName: v.string(),
  parentId: v.optional(integer),
  order: v.optional(integer),
  sourceList: v.optional(listOf({ sourceId: id, sourceType: v.optional(id), zorder: v.optional(integer) })),
});
const changedGroup = v.object({ ...v.partial(group).entries, groupId: id });
const groupKey = v.object({ groupId: id });

const liveBkg = {
  serial: v.pipe(id, v.minValue(1)),
  screenGuid: v.string(),
  type: v.enum(LiveBkgType),
  name: v.string(),
  isUsed: onOff,
  sourceList: listOf({ id, type: id, outputId: id, primary: v.object({ sourceId: id, sourceType: id }) }),
};
/** The reply has all live backgrounds of the screen, as they are after the change. */
const liveBkgsOfScreen = returns<{ list: LiveBkgItem[] }>({ list: [LIVE_BKG] });

export const SOURCE_ENDPOINTS = {
  'GET interface/source/list': ofDevice({
    query: anyQuery,
    reply: returns<{ list: InterfaceRecord[] }>({ list: [INTERFACE] }),
    isInferred: true,
  }),
  'GET interface/internal-source/info': ofDevice({
    reply: returns<{ list: PlayerEntry[] }>({ list: [PLAYER] }),
  }),
  /** Plays the file with this index. The report of the file's state is the answer. */
  'PUT interface/player': ofDevice({
    body: v.object({ interfaceId: id, action: v.enum(PlayerAction), index: id }),
    isInferred: true,
  }),
  /** Joins inputs into one source, or changes that. Without inputs the merged source is dissolved. */
  'PUT interface/mosaic-source': ofDevice({
    body: v.object({ mosaicId: id, name: v.string(), sources: listOf({ interfaceId: id, position: rectangle }) }),
    isInferred: true,
  }),

  'POST interface/crop-source': ofDevice({
    body: v.object({ name: v.string(), crop, cropIdObj: v.object({ sourceId: id }) }),
  }),
  'PUT interface/crop-source': ofDevice({ body: v.object({ cropId: id, name: v.string(), crop: v.optional(crop) }) }),
  'DELETE interface/crop-source': ofDevice({ body: v.object({ cropId: id }), isInferred: true }),

  /** Reads groups: `list` has those of connectors, and `sourceGroupList` the operator's own groups of sources. */
  'GET interface/group': ofDevice({
    query: anyQuery,
    reply: returns<{ list: PhysicalGroup[]; sourceGroupList: SourceGroup[] }>({
      list: [PHYSICAL_GROUP],
      sourceGroupList: [SOURCE_GROUP],
    }),
  }),
  'POST interface/group': ofDevice({ body: group, isInferred: true }),
  'PUT interface/group': ofDevice({ body: v.union([changedGroup, v.array(changedGroup)]), isInferred: true }),
  'DELETE interface/group': ofDevice({
    body: v.union([groupKey, v.array(groupKey)]),
    isInferred: true,
  }),

  'GET interface/live-bkg/list-detail': ofDevice({
    reply: returns<{ list: LiveBkgItem[] }>({ list: [LIVE_BKG] }),
    isInferred: true,
  }),
  'POST interface/live-bkg/create': ofDevice({ body: v.object(liveBkg), reply: liveBkgsOfScreen }),
  'POST interface/live-bkg/update': ofDevice({ body: listOf({ id, ...liveBkg }), reply: liveBkgsOfScreen }),
  'POST interface/live-bkg/general': ofDevice({ body: listOf({ id, general: v.object({ name: v.string() }) }) }),
  'DELETE interface/live-bkg': ofDevice({ body: listOf({ id }) }),

  /**
   * Shares inputs with other devices. The request goes to the device that has the inputs. `sn` is the device that gets
   * them; without it, all others of its group do.
   */
  'PUT interface/link-share': ofDevice({
    body: listOf({ interfaceId: id, sn: v.optional(v.string()) }),
    isInferred: true,
  }),
  /**
   * Ends the sharing of inputs. The body names the shared inputs, or the linked interfaces that stand for them on other
   * devices.
   */
  'DELETE interface/link-share': ofDevice({ body: listOf({ interfaceId: id }), isInferred: true }),

  'GET interface/ipc/list': ofDevice({
    query: anyQuery,
    reply: returns<{ list: { interfaceId: number; general: { name: string }; state: number }[] }>({
      list: [{ interfaceId: ID, general: { name: '' }, state: 0 }],
    }),
    isInferred: true,
  }),
  'GET ipc/input/list': ofDevice({
    query: anyQuery,
    reply: returns<{ list: IpCameraInput[] }>({ list: [IP_CAMERA] }),
    isInferred: true,
  }),
  /** How the device gets on with the camera that one of its layers shows. */
  'GET ipc/stream/detail': ofDevice({
    query: v.object({ sourceId: id, layerId: id }),
    reply: returns<IpcDecodeInfo>(IPC_DECODE_INFO),
  }),
} satisfies EndpointTable;
