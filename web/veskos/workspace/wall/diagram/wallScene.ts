import {
  bottomOf,
  getBoundingRect,
  isRectContained,
  isRectIntersecting,
  rightOf,
} from '../../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../../common/geometry/shapes';
import { getPortPlace } from '../../../device/cabinets/portPlace';
import { getCanvasRect } from '../../../device/geometry/outputGeometry';
import type { CabinetRecord } from '../../../foundation/types/cabinet';
import type { CabinetGroupRecord, LedScreenShare } from '../../../foundation/types/topology';
import { type CabinetIndex, indexCabinets } from './cabinetIndex';

/** A cabinet on the wall, or an empty place for one. Its rectangle is measured in the pixels of the screen. */
export interface WallCabinet extends Rectangle {
  /** A key that is unique on the wall: `toCabinetKey`, or the key of the empty place. */
  key: string;
  sn: string;
  canvasKey: string;
  /** The id of the cabinet. An empty place has none. */
  cabinetID?: number;
  angle: number;
  /**
   * The record of the cabinet. It is missing while the device does not list the cabinet, which has then lost its cable
   * or its power.
   */
  record?: CabinetRecord;
  /** The port and the place on it. "3-1" is the first cabinet on port 3. */
  portPlace?: string;
  /** A CSS colour. */
  groupColour?: string;
}

/** The area of one sending card. */
export interface WallCanvas extends Rectangle {
  key: string;
  sn: string;
  guid: string;
  canvasID: number;
  canvasIndex: number;
  /** The slot of the card. Only its own cabinets can hang here. */
  slotID: number;
  isOnline: boolean;
  /** The area around the cabinets that reach out of the canvas. */
  exceeding?: Rectangle;
}

/** A named area: a group of cabinets, or a sub-screen. */
export interface WallArea extends Rectangle {
  key: string;
  kind: 'group' | 'subScreen';
  name: string;
  /** A CSS colour. */
  colour?: string;
}

/** The cabinets of one port, in the order in which its cable runs through them. */
export interface WallChain {
  /** The key of the port, by `toPortKey`. */
  portKey: string;
  cabinets: readonly WallCabinet[];
}

export interface WallScene {
  canvases: readonly WallCanvas[];
  /** All cabinets. Empty places come first, and so lie behind them. */
  cabinets: readonly WallCabinet[];
  chains: readonly WallChain[];
  areas: readonly WallArea[];
  /** Finds cabinets by their place. */
  index: CabinetIndex;
  find(key: string): WallCabinet | undefined;
}

export interface EmptyPlace extends Rectangle {
  key: string;
  canvasKey: string;
}

export interface WallSources {
  /** The records of the LED screens, or those of some devices and canvases only. */
  shares: readonly LedScreenShare[];
  /** The cabinets of each device, by serial number. */
  cabinets: ReadonlyMap<string, readonly CabinetRecord[]>;
  groups?: readonly CabinetGroupRecord[];
  /** The empty places, relative to their canvas. */
  emptyPlaces?: readonly EmptyPlace[];
}

// Gives the key of a cabinet. Cabinets, canvases and ports are numbered per device, so it holds the serial number.
export const toCabinetKey = (sn: string, cabinetID: number) => `${sn}_${cabinetID}`;
export const toCanvasKey = (sn: string, canvasID: number | '') => `screen${sn}&${canvasID}`;
export const toPortKey = (sn: string, netportID: number) => `${sn}:${netportID}`;

/** Names the place of a cabinet on the ports of its device, as in "9-1". */
export const describePortPlace = (...cabinetAndPorts: Parameters<typeof getPortPlace>) =>
  getPortPlace(...cabinetAndPorts).join('-');

/** Puts the records of canvases and cabinets together to what the diagram draws. */
export function buildWallScene({ shares, cabinets, groups = [], emptyPlaces = [] }: WallSources): WallScene {
  const records = new Map<string, CabinetRecord>();
  for (const [sn, list] of cabinets) for (const one of list) records.set(toCabinetKey(sn, one.cabinetID), one);

  const groupColours = new Map(
    groups.flatMap(({ deviceSn, cabinetIDs, color }) =>
      cabinetIDs.map((id): [string, string] => [toCabinetKey(deviceSn, id), color]),
    ),
  );
  const byKey = new Map<string, WallCabinet>();
  const canvases = shares.flatMap(({ sn, guid, canvasInfoList, netPortList }) =>
    canvasInfoList.map((canvas): WallCanvas => {
      const { canvasID, canvasIndex, slotID, isOnline, topologyList } = canvas;
      const [key, rect] = [toCanvasKey(sn, canvasID), getCanvasRect(canvas)];
      for (const place of emptyPlaces) {
        if (place.canvasKey === key) byKey.set(place.key, { ...shift(place, rect), sn, angle: 0 });
      }
      for (const { cabinetID, cabinetPosition, cabinetSize, angle } of topologyList) {
        const cabinetKey = toCabinetKey(sn, cabinetID);
        const record = records.get(cabinetKey);
        // Each field is named here: spreading thousands of records takes several times as long.
        byKey.set(cabinetKey, {
          key: cabinetKey,
          canvasKey: key,
          sn,
          cabinetID,
          x: cabinetPosition.x + rect.x,
          y: cabinetPosition.y + rect.y,
          width: cabinetSize.width,
          height: cabinetSize.height,
          angle,
          record,
          portPlace: record && describePortPlace(record, netPortList),
          groupColour: groupColours.get(cabinetKey),
        });
      }
      return { ...rect, key, sn, guid, canvasID, canvasIndex, slotID, isOnline };
    }),
  );
  const all = [...byKey.values()];
  const inOrder = [...all.filter(isEmptyPlace), ...all.filter((one) => !isEmptyPlace(one))];
  const index = indexCabinets(inOrder);
  return {
    canvases: canvases.map((canvas) => ({ ...canvas, exceeding: boundsOfExceedingBoxes(all, canvas) })),
    cabinets: inOrder,
    chains: listChains(inOrder),
    areas: [...listSubScreens(shares), ...listGroups(groups, byKey)],
    index,
    find: (key) => byKey.get(key),
  };
}

export const isEmptyPlace = ({ cabinetID }: Pick<WallCabinet, 'cabinetID'>) => cabinetID === undefined;

const shift = <Placed extends Point>(placed: Placed, { x, y }: Point): Placed => ({
  ...placed,
  x: placed.x + x,
  y: placed.y + y,
});

/** Gives the rectangle around a canvas's cabinets that reach out of it, or nothing when all lie inside. */
export function boundsOfExceedingBoxes(cabinets: readonly WallCabinet[], canvas: WallCanvas): Rectangle | undefined {
  const outside = cabinets.filter((one) => one.canvasKey === canvas.key && !isRectContained(one, canvas));
  return outside.length > 0 ? getBoundingRect(outside) : undefined;
}

function listChains(cabinets: readonly WallCabinet[]): WallChain[] {
  const byPort = new Map<string, WallCabinet[]>();
  for (const cabinet of cabinets) {
    if (!cabinet.record) continue;
    const key = toPortKey(cabinet.sn, cabinet.record.netportID);
    const chain = byPort.get(key);
    if (chain) chain.push(cabinet);
    else byPort.set(key, [cabinet]);
  }
  const indexOf = ({ record }: WallCabinet) => record?.cabinetIndex ?? 0;
  return [...byPort].map(([portKey, chain]) => ({
    portKey,
    cabinets: chain.sort((a, b) => indexOf(a) - indexOf(b)),
  }));
}

/** Lists the sub-screens. Each is measured from the corner of its screen. */
const listSubScreens = (shares: readonly LedScreenShare[]): WallArea[] =>
  shares.flatMap(({ sn, canvasInfoList, subScreenList }) => {
    const corner = getBoundingRect(canvasInfoList.map(getCanvasRect));
    return subScreenList.map(({ id, general, window }) => ({
      ...shift(window, corner),
      key: `${sn}&${id}`,
      kind: 'subScreen' as const,
      name: general.name,
    }));
  });

/**
 * Finds the sub-screen that a click means. Of those that lie over one another that is the smallest, since the others can
 * be clicked beside it.
 */
export const findSubScreen = ({ areas }: Pick<WallScene, 'areas'>, point: Point): WallArea | undefined =>
  areas
    .filter((area) => area.kind === 'subScreen' && isInside(point, area))
    .toSorted((a, b) => a.width * a.height - b.width * b.height)[0];

const listGroups = (groups: readonly CabinetGroupRecord[], cabinets: ReadonlyMap<string, WallCabinet>): WallArea[] =>
  groups.flatMap(({ deviceSn, groupId, name, color, cabinetIDs }) => {
    const members = cabinetIDs.flatMap((id) => cabinets.get(toCabinetKey(deviceSn, id)) ?? []);
    if (members.length === 0) return [];
    return { ...getBoundingRect(members), key: `${deviceSn}/${groupId}`, kind: 'group', name, colour: color };
  });

/** Finds the cabinets that lie on another one. */
export function findOverlapping({ cabinets, index }: WallScene): Set<string> {
  const placed = cabinets.filter((one) => !isEmptyPlace(one));
  const overlapping = placed.filter((one) =>
    index.search(one).some((other) => other !== one && !isEmptyPlace(other) && isRectIntersecting(one, other)),
  );
  return new Set(overlapping.map(({ key }) => key));
}

/** Whether a place belongs to a canvas, cabinet or module. An edge between two belongs to the right or lower one. */
export const isInside = ({ x, y }: Point, rect: Rectangle) =>
  x >= rect.x && y >= rect.y && x < rightOf(rect) && y < bottomOf(rect);
