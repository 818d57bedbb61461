/*
 * Brings the values that depend on the canvases up to date, by working them out again from the
 * cabinets' places. `settleTopology` changes the given canvases, screens, sub-screens and ports in
 * place and reports nothing; `reportCabinetRects` is there for telling the console. The order
 * inside matters, since the screens take over the measured canvases and the sub-screens need the
 * new window of their screen. The smaller functions answer which canvases and cabinets belong to a
 * screen or an area.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { PlacedCabinet } from '../../../web/veskos/foundation/types/topology';
import { boundingWindow } from '../screens/mosaicGeometry';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import type { Canvas } from './sections';

/**
 * Only these lists are needed, so a seed can be settled before there is a whole device.
 */
type Wall = Pick<DeviceState, 'screenList' | 'canvasList' | 'cabinetList' | 'netPortList' | 'subScreenList'>;

/**
 * The number of pixels that counts as a load of 100 per cent.
 */
const PIXELS_PER_PORT = 650_000;

/** Works out what follows from the canvases: their extents, the screen records, the sub-screens and the port loads. */
export function settleTopology(device: Wall): void {
  for (const canvas of device.canvasList) measureCabinets(canvas);

  for (const screen of device.screenList) {
    const canvases = canvasesOf(device, screen.screenId);
    // A screen without canvases keeps the window that it has.
    if (canvases.length === 0) continue;
    screen.canvasInfoList = snapshot(canvases);
    // This must be set before the sub-screens are looked at, because their areas are measured from
    // the corner of this window.
    screen.mosaic.window = boundingBox(canvases.map(canvasRectangle));
    for (const subScreen of device.subScreenList) {
      if (subScreen.screenGuid !== screen.guid) continue;
      subScreen.cabinetInfo = cabinetIdsWithin(device, screen, subScreen.window).map((cabinetID) => ({ cabinetID }));
    }
  }

  // A cabinet that is connected but not placed adds nothing to the load of its port.
  const placedIds = new Set(placedCabinetIds(device.canvasList));
  for (const port of device.netPortList) {
    const pixels = device.cabinetList
      .filter(({ netportID, cabinetID }) => netportID === port.netportID && placedIds.has(cabinetID))
      .reduce((sum, { width, height }) => sum + width * height, 0);
    // Three cabinets of 192 by 180 have 103,680 pixels, which gives 16. Nothing caps the value, so
    // an overfull port shows more than 100.
    port.useRatio = Math.round((100 * pixels) / PIXELS_PER_PORT);
  }
}

export function reportCabinetRects({ report }: Step, device: DeviceState, canvases: Canvas[]): void {
  const rects = canvases.map(({ canvasID, realCabinetRect, correctCabinetRect }) => ({
    canvasId: canvasID,
    realCabinetRect,
    correctCabinetRect,
  }));
  if (rects.length > 0) report(device, DeviceReportTag.canvasCabinetRectTag, rects);
}

export const canvasesOf = ({ canvasList }: Pick<Wall, 'canvasList'>, screenId: number) =>
  canvasList.filter((canvas) => canvas.screenId === screenId);

export const placedCabinetIds = (canvases: Canvas[]) =>
  canvases.flatMap(({ topologyList }) => topologyList.map(({ cabinetID }) => cabinetID));

/** The cabinets that an area touches. The area is measured from the corner of the screen. */
export function cabinetIdsWithin(device: Wall, { screenId, mosaic }: DeviceScreenInfo, area: Rectangle): number[] {
  return canvasesOf(device, screenId).flatMap(({ canvasPosition, topologyList }) => {
    // Cabinets are placed relative to their canvas, so the area is moved from screen to canvas
    // coordinates. With the window at 0 and a canvas at 1920, an area at x 2000 is at 80 within
    // that canvas.
    const x = mosaic.window.x + area.x - canvasPosition.x;
    const y = mosaic.window.y + area.y - canvasPosition.y;
    return topologyList
      .filter((placed) => overlap(cabinetRectangle(placed), { ...area, x, y }))
      .map(({ cabinetID }) => cabinetID);
  });
}

function measureCabinets(canvas: Canvas): void {
  const box = boundingBox(canvas.topologyList.map(cabinetRectangle));
  // Gives the far edge of the box, counted from the corner of the canvas: a box at 192 that is 384
  // wide reaches to 576. A box that starts before the corner gives its negative start instead.
  const reach = (start: number, length: number) => (start < 0 ? start : start + length);
  canvas.correctCabinetRect = box;
  canvas.realCabinetRect = { width: reach(box.x, box.width), height: reach(box.y, box.height) };
}

/**
 * The position is passed as `pos`, so the crop starts at 0 and only carries the size.
 */
const boundingBox = (parts: Rectangle[]) => boundingWindow(parts.map((pos) => ({ pos, crop: { ...pos, x: 0, y: 0 } })));

const cabinetRectangle = (placed: PlacedCabinet): Rectangle => ({ ...placed.cabinetPosition, ...placed.cabinetSize });

const canvasRectangle = ({ canvasPosition, canvasSize }: Canvas): Rectangle => ({
  ...canvasPosition,
  width: canvasSize.canvasWidth,
  height: canvasSize.canvasHeight,
});

/**
 * Edges that merely meet do not overlap: a cabinet at x 192 is outside an area that runs from 0 to
 * 192.
 */
const overlap = (a: Rectangle, b: Rectangle) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
