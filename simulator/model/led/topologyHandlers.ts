/*
 * Answers the requests about how cabinets lie on the canvases of LED screens, and joins them with
 * those for groups and sub-screens. A change mostly follows one path: the selection is split into
 * a share for each device, the cabinets are placed or taken off, and the canvases concerned go to
 * a common finishing step. Moves also report the topology itself before that step. Rotation and
 * sending keep the device busy for a while instead of finishing at once.
 */
import type { TOPOLOGY_ENDPOINTS } from '../../../web/veskos/api/contract/led/topology';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { LedScreenShare } from '../../../web/veskos/foundation/types/topology';
import { workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { findScreen, getScreen, getShares } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { groupHandlers, leaveGroups } from './groupHandlers';
import { getCabinet, getCanvas, getLedScreen, getWritable, idsOf, selectCabinets } from './lookups';
import {
  canvasesToChange,
  connectQuickly,
  finishChange,
  layOut,
  mapPlaces,
  putOn,
  rehang,
  requireUnlocked,
  takeOff,
} from './placement';
import type { Canvas } from './sections';
import { canvasesOf, settleTopology } from './settleTopology';
import { subScreenHandlers } from './subScreenHandlers';
import { CABINET_WORK_MS, reshapeCabinets } from './workOnCabinets';

/** The guid that asks for the canvases without a screen. */
const NO_SCREEN = '';

export const topologyHandlers: Handlers<typeof TOPOLOGY_ENDPOINTS> = {
  ...groupHandlers,
  ...subScreenHandlers,

  'GET vexhub/screen/topology': ({ state, query: { guids } }) => {
    // The guid for canvases without a screen is taken out first, because it names no screen that
    // could be looked up. Without any guids, the screens of all devices are given.
    const shares = guids
      ? getShares(
          state,
          guids.filter((guid) => guid !== NO_SCREEN),
        )
      : Object.values(state.devices).map((device) => ({ device, screens: device.screenList }));
    // Free canvases are given when asked for by their guid, so a request without guids leaves them
    // out.
    const free = guids?.includes(NO_SCREEN) ? Object.values(state.devices).flatMap(listFreeCanvases) : [];
    // Canvases and sub-screens are narrowed down to the screen, but the ports are those of the
    // whole device. Two LED screens on one device therefore show the same port list.
    return shares
      .flatMap(({ device, screens }): LedScreenShare[] =>
        screens
          .filter(({ type }) => type === ScreenType.LED)
          .map(({ guid, screenId }) => ({
            guid,
            screenId,
            sn: device.baseInfo.sn,
            canvasInfoList: canvasesOf(device, screenId).map((canvas) => ({
              ...canvas,
              isOnline: Boolean(device.baseInfo.online),
            })),
            subScreenList: device.subScreenList.filter(({ screenGuid }) => screenGuid === guid),
            netPortList: device.netPortList,
          })),
      )
      .concat(free);
  },

  'POST vexhub/screen/update-topology': (step) => {
    for (const { relativePosition, ...selection } of step.body) {
      for (const share of selectCabinets(step, selection)) {
        // The map must lead to the stored positions and not to copies, since the additions below
        // are the sole place where the move is written.
        const places = mapPlaces(share.device);
        for (const { cabinetID } of share.cabinets) {
          const { cabinetPosition } = places.get(cabinetID) ?? refuse(`cabinet ${cabinetID} is on no canvas`);
          cabinetPosition.x += relativePosition.x;
          cabinetPosition.y += relativePosition.y;
        }
        // Runs once for each share of each entry, so a body with two entries for one device
        // reports that device twice.
        finishMove(step, share.device, canvasesToChange(share));
      }
    }
  },

  'POST vexhub/screen/quick-topology': (step) => {
    for (const share of selectCabinets(step, step.body)) {
      finishChange(step, share.device, connectQuickly(share, step.body.quickTopologyType));
    }
  },

  'POST vexhub/screen/topology-layout': (step) => {
    for (const share of selectCabinets(step, step.body)) {
      const { device } = share;
      const namedId = step.body.list.find(({ sn }) => sn === device.baseInfo.sn)?.canvasIDs[0];
      // A canvas named for this device comes first, then the first canvas that the selection
      // touches, then the first of the device. The last choice lets cabinets without a place be
      // laid out on a cleared wall.
      const canvas =
        namedId === undefined ? (canvasesToChange(share)[0] ?? device.canvasList[0]) : getCanvas(device, namedId);
      finishChange(step, device, layOut(share, canvas ?? refuse('no canvas'), step.body.layout));
    }
  },

  'POST vexhub/screen/delete-topology': (step) => {
    for (const share of selectCabinets(step, step.body)) {
      // Cabinets that leave the wall leave their groups as well, and a group that loses its last
      // cabinet ends.
      leaveGroups(share.device, idsOf(share.cabinets));
      finishChange(step, share.device, takeOff(share));
    }
  },

  'POST vexhub/screen/cabinet-rotation': (step) => {
    const { angle } = step.body;
    for (const share of selectCabinets(step, step.body)) {
      // The callback uses the device and cabinet it is handed, not those of `share`, because it
      // runs when the work ends and the records are looked up anew by then.
      reshapeCabinets(step, share, DeviceBusinessState.isCabinetRotate, (device, cabinet) =>
        rehang(device, cabinet, angle),
      );
    }
  },

  'POST screen/cabinets/topology': (step) => {
    const { device, body } = step;
    const canvases = body.flatMap(({ sn, canvasIDs, topologyList = [] }) => {
      // This request is addressed to one device, so an entry for another one is refused rather
      // than passed on.
      if (sn !== device.baseInfo.sn) refuse(`this is not device ${sn}`);
      const named = canvasIDs.map((id) => getCanvas(device, id));
      // Cabinets go onto the first canvas named in the entry. An entry without a canvas is refused
      // only if it places cabinets.
      const changed = topologyList.flatMap(({ cabinetID, cabinetPosition }) =>
        putOn(device, named[0] ?? refuse('no canvas'), getCabinet(device, cabinetID), cabinetPosition),
      );
      // `putOn` adds the canvases it changed to the named ones. The named ones are reported even
      // if no cabinet was placed, and repeats are dropped in `reportTopology`.
      return [...named, ...changed];
    });
    finishMove(step, device, canvases);
  },

  'POST vexhub/screen/canvas/topology': (step) => {
    // Grouping comes first so that a device named in several entries sends one report with all its
    // canvases.
    for (const [sn, entries] of groupBySn(step.body)) {
      const device = getWritable(step, sn);
      reportTopology(
        step,
        device,
        entries.flatMap(({ canvasIDs }) => canvasIDs.map((id) => getCanvas(device, id))),
      );
    }
  },

  'PUT vexhub/screen/canvas/mapping': (step) => {
    for (const { sn, data } of step.body) {
      const device = getWritable(step, sn);
      const canvases = data.map(({ canvasId }) => requireUnlocked(device, getCanvas(device, canvasId)));
      // A canvas named twice would take two of the places below, and the second would overwrite
      // the first.
      if (new Set(canvases).size < canvases.length) refuse('a canvas is named twice');
      // The present places are copied before any canvas is written, then sorted by index. The
      // canvases receive them in the order of the request: if canvases with the indexes 2 and 0
      // are named in that order, the first gets 0 and the second gets 2. Canvases that are not
      // named keep their place.
      const places = canvases
        .map(({ canvasIndex, canvasPosition }) => ({ canvasIndex, canvasPosition: { ...canvasPosition } }))
        .sort((a, b) => a.canvasIndex - b.canvasIndex);
      for (const [index, canvas] of canvases.entries()) Object.assign(canvas, places[index]);
      settleTopology(device);
    }
  },

  'POST screen/topology/send': (step) =>
    workFor(step, step.device, DeviceBusinessState.isCabinetConnection, CABINET_WORK_MS),

  'PUT screen/topology/import-confirm': ({ device, body }) => {
    device.kept.topologyImportConfirm = { guid: getLedScreen(device, body.guid).guid, confirm: body.confirm };
  },

  'PUT screen/lock': ({ device, body, headers }) => {
    const screen = getScreen(device, body.screenId);
    // Screen ids repeat across devices, so the guid shows whether a request has reached the right one.
    if (headers.guid && headers.guid !== screen.guid) refuse(`no screen ${headers.guid}`);
    screen.lock = body.lock;
  },
};

/** The canvases of a device that belong to no screen, in the form of a share. */
function listFreeCanvases(device: DeviceState): LedScreenShare[] {
  const { baseInfo, canvasList, netPortList } = device;
  const canvasInfoList = canvasList.filter(({ screenId }) => !findScreen(device, screenId));
  // A device without free canvases gives no share at all, rather than one with an empty list.
  if (canvasInfoList.length === 0) return [];
  return [{ guid: NO_SCREEN, screenId: 0, sn: baseInfo.sn, canvasInfoList, subScreenList: [], netPortList }];
}

/**
 * The move is reported before the change is finished, so its report precedes the one about the new
 * rectangle of the canvas.
 */
function finishMove(step: Step, device: DeviceState, canvases: Canvas[]): void {
  reportTopology(step, device, canvases);
  finishChange(step, device, canvases);
}

function reportTopology({ report }: Step, device: DeviceState, canvases: Canvas[]): void {
  const { sn } = device.baseInfo;
  // The set drops a canvas that was collected more than once. It compares by identity, so the
  // callers must pass the stored canvases.
  const entries = [...new Set(canvases)].map(({ canvasID, topologyList }) => ({ sn, canvasID, topologyList }));
  if (entries.length > 0) report(device, DeviceReportTag.cabinetMoveTag, entries);
}

function groupBySn<Entry extends { sn: string }>(entries: Entry[]): Map<string, Entry[]> {
  // Entries for A, B and A give A with two entries and B with one. A repeated number sets the same
  // full list again and keeps its first position in the map.
  return new Map(entries.map(({ sn }) => [sn, entries.filter((entry) => entry.sn === sn)]));
}
