import { QuickTopologyType } from '../../../web/veskos/foundation/enums/cabinets';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { PlacedCabinet } from '../../../web/veskos/foundation/types/topology';
import { refuse } from '../Refusal';
import { findScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { type CabinetShare, idsOf } from './lookups';
import type { Canvas } from './sections';
import { reportCabinetRects, settleTopology } from './settleTopology';

type Point = PlacedCabinet['cabinetPosition'];

interface Winding {
  /** The axis along which the cable runs, from row to row or from column to column. */
  along: keyof Point;
  /** Where the cable starts: 1 is the left or the top, -1 the right or the bottom. */
  from: Point;
}

const HALF_TURN_DEGREES = 180;

const WINDINGS: Record<number, Winding> = {
  [QuickTopologyType.topLeftByRows]: { along: 'x', from: { x: 1, y: 1 } },
  [QuickTopologyType.topRightByRows]: { along: 'x', from: { x: -1, y: 1 } },
  [QuickTopologyType.bottomLeftByRows]: { along: 'x', from: { x: 1, y: -1 } },
  [QuickTopologyType.bottomRightByRows]: { along: 'x', from: { x: -1, y: -1 } },
  [QuickTopologyType.topLeftByColumns]: { along: 'y', from: { x: 1, y: 1 } },
  [QuickTopologyType.topRightByColumns]: { along: 'y', from: { x: -1, y: 1 } },
  [QuickTopologyType.bottomLeftByColumns]: { along: 'y', from: { x: 1, y: -1 } },
  [QuickTopologyType.bottomRightByColumns]: { along: 'y', from: { x: -1, y: -1 } },
};

export function requireUnlocked(device: DeviceState, canvas: Canvas): Canvas {
  return findScreen(device, canvas.screenId)?.lock ? refuse('the screen is locked') : canvas;
}

/** The canvases that hold any of the cabinets. Refuses when one of them is locked. */
export function canvasesToChange({ device, cabinets }: CabinetShare): Canvas[] {
  const ids = idsOf(cabinets);
  return device.canvasList
    .filter(({ topologyList }) => topologyList.some(({ cabinetID }) => ids.includes(cabinetID)))
    .map((canvas) => requireUnlocked(device, canvas));
}

export const findPlace = ({ canvasList }: DeviceState, id: number) =>
  canvasList.flatMap(({ topologyList }) => topologyList).find(({ cabinetID }) => cabinetID === id);

/** The places of all cabinets by id. To search a large wall for each of many cabinets would take minutes. */
export const mapPlaces = ({ canvasList }: Pick<DeviceState, 'canvasList'>) =>
  new Map(canvasList.flatMap(({ topologyList }) => topologyList).map((place) => [place.cabinetID, place]));

export const getPlace = (device: DeviceState, id: number) =>
  findPlace(device, id) ?? refuse(`cabinet ${id} is on no canvas`);

export function finishChange(step: Step, device: DeviceState, canvases: Canvas[]): void {
  settleTopology(device);
  reportCabinetRects(step, device, [...new Set(canvases)]);
}

/** Takes cabinets off their canvases, and gives these. */
export function takeOff(share: CabinetShare): Canvas[] {
  const ids = idsOf(share.cabinets);
  const canvases = canvasesToChange(share);
  for (const canvas of canvases) {
    canvas.topologyList = canvas.topologyList.filter(({ cabinetID }) => !ids.includes(cabinetID));
  }
  return canvases;
}

/** Puts a cabinet on a canvas and takes it off any other. Gives the canvases that changed. */
export function putOn(device: DeviceState, canvas: Canvas, cabinet: CabinetRecord, { x, y }: Point): Canvas[] {
  const { cabinetID } = cabinet;
  const angle = findPlace(device, cabinetID)?.angle ?? 0;
  const left = takeOff({ device, cabinets: [cabinet] });
  requireUnlocked(device, canvas).topologyList.push({
    cabinetID,
    cabinetPosition: { x, y },
    cabinetSize: sizeAsHung(cabinet, angle),
    angle,
  });
  return [...left, canvas];
}

/** Notes the new size or angle of a cabinet at its place on the wall. */
export function rehang(device: DeviceState, cabinet: CabinetRecord, angle?: number): void {
  const placed = findPlace(device, cabinet.cabinetID);
  if (!placed) return;
  placed.angle = angle ?? placed.angle;
  placed.cabinetSize = sizeAsHung(cabinet, placed.angle);
}

/** Lays cabinets out row by row, in the order of their cables. Gives the canvases that changed. */
export function layOut({ device, cabinets }: CabinetShare, canvas: Canvas, grid: { row: number; column: number }) {
  if (cabinets.length > grid.row * grid.column) refuse('more cabinets than places');
  const { width, height } = commonSize(
    cabinets.map((cabinet) => findPlace(device, cabinet.cabinetID)?.cabinetSize ?? cabinet),
  );
  return inCableOrder(cabinets).flatMap((cabinet, index) =>
    putOn(device, canvas, cabinet, { x: (index % grid.column) * width, y: Math.floor(index / grid.column) * height }),
  );
}

/** Connects cabinets along another way. They exchange their places, so that the cable winds through all of them. */
export function connectQuickly(share: CabinetShare, type: number): Canvas[] {
  const winding = WINDINGS[type] ?? refuse(`no quick topology ${type}`);
  const canvases = canvasesToChange(share);
  if (canvases.length > 1) refuse('the cabinets are on several canvases');
  const chain = inCableOrder(share.cabinets).map(({ cabinetID }) => getPlace(share.device, cabinetID));
  commonSize(chain.map(({ cabinetSize }) => cabinetSize));

  const route = wind(
    chain.map(({ cabinetPosition }) => ({ ...cabinetPosition })),
    winding,
  );
  for (const [index, placed] of chain.entries()) Object.assign(placed.cabinetPosition, route[index]);
  return canvases;
}

function wind(points: Point[], { along, from }: Winding): Point[] {
  const across = along === 'x' ? 'y' : 'x';
  const lines = [...new Set(points.map((point) => point[across]))].sort((a, b) => (a - b) * from[across]);
  return lines.flatMap((line, index) => {
    const direction = index % 2 === 0 ? from[along] : -from[along];
    return points.filter((point) => point[across] === line).sort((a, b) => (a[along] - b[along]) * direction);
  });
}

function commonSize([first, ...others]: PlacedCabinet['cabinetSize'][]) {
  const isCommon = first && others.every(({ width, height }) => width === first.width && height === first.height);
  return isCommon ? first : refuse('the cabinets differ in size');
}

const inCableOrder = (cabinets: CabinetRecord[]) =>
  cabinets.toSorted((a, b) => a.netportID - b.netportID || a.cabinetIndex - b.cabinetIndex);

const sizeAsHung = ({ width, height }: CabinetRecord, angle: number) =>
  angle % HALF_TURN_DEGREES === 0 ? { width, height } : { width: height, height: width };
