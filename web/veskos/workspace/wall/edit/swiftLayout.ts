// Swift Layout: the operator drags rectangles, and the cabinets fill them port by port. Until it is finished the change
// lives in the diagram alone.

import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import type { Failure } from '../../../api/client/serviceReply';
import { putCabinetDeviceMapping } from '../../../api/endpoints/cabinets';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { atEnd, ownedBy } from '../../../api/stores/owners';
import { lastingOn } from '../../../api/stores/terms';
import { rereadSection } from '../../../device/reread/rereadSection';
import { valueSetting } from '../../../device/settings/valueSetting';
import { QuickTopologyType } from '../../../foundation/enums/cabinets';
import { OnOff } from '../../../foundation/enums/screen';
import { createAtom } from '../../../foundation/stores/atom';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import type { LedScreenShare, PlacedCabinet } from '../../../foundation/types/topology';
import { findCabinet } from '../../../screens/led/cabinetSettings';
import { mayTakeOff } from './mayChangeWall';
import { placeCabinets, rotateCabinets, takeOffCabinets } from './wallEdits';
import { windRectangle } from './windRectangle';

export interface SwiftLayout {
  sn: string;
  /** The canvases that are laid out anew. They are emptied at the start. */
  canvasIds: readonly number[];
  type: QuickTopologyType;
  placed: readonly (PlacedCabinet & { canvasID: number })[];
}

export const swiftLayoutAtom = createAtom<SwiftLayout | undefined>('swift-layout', undefined);

/** The canvases on which the operator has switched the numbers on, by serial number. */
export const mappedCanvasesAtom = createAtom<ReadonlyMap<string, readonly number[]>>('mapped-canvases', new Map());

/** Whether a canvas is to show its numbers: because they are switched on, or for the layout that is open. */
function isMapped(sn: string, canvasId: number): boolean {
  const layout = swiftLayoutAtom.get();
  const isLaidOut = layout?.sn === sn && layout.canvasIds.includes(canvasId);
  return isLaidOut || (mappedCanvasesAtom.get().get(sn)?.includes(canvasId) ?? false);
}

/** The canvases that were asked last to show their numbers, by serial number and id. No device tells of these. */
const numbered = ownedBy('device', new Set<string>());

const showNumbers = valueSetting<boolean>({
  source: () => undefined,
  read: ({ sn, id }) => numbered.has(`${sn} ${id}`),
  draw(edits) {
    for (const { sn, id, value } of edits) numbered[value ? 'add' : 'delete'](`${sn} ${id}`);
  },
  takesOff: (isOn) => !isOn,
  isSentAlone: true,
  send: ([{ id, value }], { sn }) =>
    putCabinetDeviceMapping({ enable: value ? OnOff.on : OnOff.off, canvasIDs: [id] }, { sn }),
});

/**
 * Has cabinets show their port and their place on it, so that the operator can see which comes next. A refusal is told:
 * the numbers might stay on the wall.
 */
export function setCabinetMappingDisplay(
  sn: string,
  isOn: boolean,
  canvasIDs: readonly number[],
): Promise<Failure | undefined> {
  if (isOn) globalThis.window?.addEventListener('pagehide', hideCabinetMapping);
  return showNumbers(
    canvasIDs.map((id) => ({ sn, id })),
    () => isOn,
  );
}

const withMapping = (sn: string, canvasIds: readonly number[] | undefined) => {
  const others = [...mappedCanvasesAtom.get()].filter(([owner]) => owner !== sn);
  return new Map(canvasIds ? [...others, [sn, canvasIds]] : others);
};

/** Switches the numbers on the wall. Off means off everywhere, also on canvases that are no longer chosen. */
export async function switchCabinetMapping(sn: string, isOn: boolean, canvasIds: readonly number[]): Promise<void> {
  const before = mappedCanvasesAtom.get().get(sn);
  const wanted = isOn ? canvasIds : undefined;
  mappedCanvasesAtom.set(withMapping(sn, wanted));
  const failure = await setCabinetMappingDisplay(sn, isOn, wanted ?? before ?? canvasIds);
  // Without an answer the numbers may be on the wall, and need a switch that takes them off. What was switched since stays.
  const isLeft = !failure || (isOn && failure.isInDoubt);
  if (!isLeft && mappedCanvasesAtom.get().get(sn) === wanted) mappedCanvasesAtom.set(withMapping(sn, before));
}

/** Takes all numbers off the walls when the page closes. The next page would not know of them. */
function hideCabinetMapping(): void {
  closeSwiftLayout();
  for (const sn of mappedCanvasesAtom.get().keys()) hideNumbersOf(sn);
}

function hideNumbersOf(sn: string): void {
  if (swiftLayoutAtom.get()?.sn === sn) closeSwiftLayout();
  const canvasIds = mappedCanvasesAtom.get().get(sn);
  if (canvasIds) void switchCabinetMapping(sn, false, canvasIds);
}

// Once its device has left the project, no switch is left for the numbers on a wall.
atEnd('device', hideNumbersOf);

export function startSwiftLayout(sn: string, canvasIds: readonly number[], type = QuickTopologyType.topLeftByColumns) {
  swiftLayoutAtom.set({ sn, canvasIds, type, placed: [] });
  void setCabinetMappingDisplay(sn, true, canvasIds);
}

/** Ends the layout, and shows everything as it was. */
export function closeSwiftLayout(): void {
  const layout = swiftLayoutAtom.get();
  swiftLayoutAtom.set(undefined);
  if (!layout) return;
  const others = layout.canvasIds.filter((id) => !isMapped(layout.sn, id));
  if (others.length > 0) void setCabinetMappingDisplay(layout.sn, false, others);
}

/** Lists the places on the device's other canvases. What hangs there stays there, as it may be on air. */
const listElsewhere = ({ sn, canvasIds }: SwiftLayout): PlacedCabinet[] =>
  useLedScreenStore
    .getState()
    .ledScreenList.flatMap((share) => (share.sn === sn ? share.canvasInfoList : []))
    .flatMap(({ canvasID, topologyList }) => (canvasIds.includes(canvasID) ? [] : topologyList));

/**
 * Lists the cabinets that are still to be placed, as their cables reach them. Those that have not told their size yet
 * cannot be laid out.
 */
export function listWaiting(layout: SwiftLayout, cabinets: readonly CabinetRecord[]) {
  const taken = new Set([...layout.placed, ...listElsewhere(layout)].map(({ cabinetID }) => cabinetID));
  return cabinets
    .filter(({ cabinetID, width, height }) => !taken.has(cabinetID) && width > 0 && height > 0)
    .toSorted((a, b) => a.netportID - b.netportID || a.cabinetIndex - b.cabinetIndex);
}

/** Fills a rectangle, which is relative to the canvas, with the next cabinets of one size. */
export function fillRectangle(
  layout: SwiftLayout,
  canvasID: number,
  area: Rectangle,
  waiting: readonly CabinetRecord[],
): SwiftLayout {
  const [first] = waiting;
  if (!first) return layout;
  const { width, height } = first;
  const other = waiting.findIndex((one) => one.width !== width || one.height !== height);
  const alike = other < 0 ? waiting : waiting.slice(0, other);
  const places = windRectangle(area, first, layout.type).slice(0, alike.length);
  const added = places.flatMap((cabinetPosition: Point, at) => {
    const cabinet = alike[at];
    if (!cabinet) return [];
    return { cabinetID: cabinet.cabinetID, cabinetPosition, cabinetSize: { width, height }, angle: 0, canvasID };
  });
  return { ...layout, placed: [...layout.placed, ...added] };
}

/** Gives a share as it looks while the layout runs. */
export const withSwiftLayout = (share: LedScreenShare, layout: SwiftLayout | undefined): LedScreenShare =>
  layout?.sn === share.sn
    ? {
        ...share,
        canvasInfoList: share.canvasInfoList.map((canvas) =>
          layout.canvasIds.includes(canvas.canvasID)
            ? { ...canvas, topologyList: layout.placed.filter(({ canvasID }) => canvasID === canvas.canvasID) }
            : canvas,
        ),
      }
    : share;

let layoutBeingSent: SwiftLayout | undefined; // @owner request

/**
 * Sends the new layout, and takes off the wall what has no place in it. A refused layout stays open, with all that was
 * drawn.
 */
export async function finishSwiftLayout({ guid }: LedScreenShare): Promise<boolean> {
  const layout = swiftLayoutAtom.get();
  if (!layout || layout === layoutBeingSent) return false;
  layoutBeingSent = layout;
  const { sn, canvasIds } = layout;
  const kept = new Set(layout.placed.map(({ cabinetID }) => cabinetID));
  // The device refuses a whole request for one cabinet that has lost its power or cable.
  const isPresent = ({ cabinetID }: PlacedCabinet) => findCabinet(sn, cabinetID) !== undefined;
  const listGone = () => listPlaces(layout, guid).filter((place) => !kept.has(place.cabinetID) && isPresent(place));
  const isWanted = (await mayTakeOff({ guid, sn }, listGone().length)) && swiftLayoutAtom.get() === layout;

  const toIds = (places: readonly PlacedCabinet[]) => new Map([[sn, places.map(({ cabinetID }) => cabinetID)]]);
  const gone = toIds(listGone());
  // Since they were drawn, another console may have hung some on another wall.
  const elsewhere = new Set(listElsewhere(layout).map(({ cabinetID }) => cabinetID));
  const here = layout.placed.filter(({ cabinetID }) => !elsewhere.has(cabinetID));
  const present = here.filter(isPresent);
  // If none is there any more, the device is to say so.
  const placed = present.length > 0 ? present : here;
  const placedIds = new Set(placed.map(({ cabinetID }) => cabinetID));
  // A cabinet that gets another place keeps its angle, but the layout has shown all of them upright.
  const turned = toIds(
    listPlaces(layout, guid).filter(({ cabinetID, angle }) => placedIds.has(cabinetID) && angle !== 0),
  );
  const lists = canvasIds.map((canvasId) => ({
    canvasId,
    places: placed.filter(({ canvasID }) => canvasID === canvasId).map(({ canvasID: _, ...place }) => place),
  }));
  const isSame = lastingOn([sn]);
  const isPlaced = isWanted && (await placeCabinets(sn, lists));
  layoutBeingSent = undefined;
  if (!isSame()) return false;
  if (!isPlaced) {
    // No report tells that cabinets are gone, and the next try is to do without them.
    void rereadSection(sn, DeviceStoreKey.cabinetList);
    return false;
  }
  // Another layout may have been opened meanwhile.
  if (swiftLayoutAtom.get() === layout) closeSwiftLayout();
  return (await takeOffCabinets(guid, gone)) && isSame() && rotateCabinets(guid, turned, 0);
}

/** Lists the places that cabinets have now on the canvases of a layout. */
const listPlaces = ({ sn, canvasIds }: SwiftLayout, guid: string): PlacedCabinet[] =>
  useLedScreenStore
    .getState()
    .ledScreenList.filter((share) => share.sn === sn && share.guid === guid)
    .flatMap(({ canvasInfoList }) => canvasInfoList)
    .filter(({ canvasID }) => canvasIds.includes(canvasID))
    .flatMap(({ topologyList }) => topologyList);
