import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Point, Size } from '../../../common/geometry/shapes';
import type { PlacedCabinet } from '../../foundation/types/topology';

export interface CanvasTopology {
  canvasID: number;
  /** The place on the wall. Those of the cabinets count from it. */
  canvasPosition?: Point;
  topologyList: readonly Pick<PlacedCabinet, 'cabinetID' | 'cabinetPosition' | 'cabinetSize'>[];
}

export interface DeviceCanvases {
  sn: string;
  canvasInfoList: readonly CanvasTopology[];
}

/** Gives the devices' shares of a screen, narrowed to the chosen canvases. An empty choice means all canvases. */
export function screenCanvasInfo(
  shares: readonly (DeviceCanvases & { guid: string })[],
  canvasIdsBySn: ReadonlyMap<string, readonly number[]>,
  screen: { guid: string; snList: readonly string[] },
): DeviceCanvases[] {
  const ofScreen = shares.filter(({ guid, sn }) => guid === screen.guid && screen.snList.includes(sn));
  if (canvasIdsBySn.size === 0) return ofScreen;
  return [...canvasIdsBySn].flatMap(([sn, canvasIds]) =>
    ofScreen
      .filter((share) => share.sn === sn)
      .map(({ canvasInfoList }) => ({ sn, canvasInfoList: canvasIds.map((id) => canvasOrEmpty(canvasInfoList, id)) })),
  );
}

const canvasOrEmpty = (canvases: readonly CanvasTopology[], canvasID: number) =>
  canvases.find((canvas) => canvas.canvasID === canvasID) ?? { canvasID, topologyList: [] };

/** Gives the size of the rectangle around all cabinets. */
export function topologySize(shares: readonly Pick<DeviceCanvases, 'canvasInfoList'>[]): Size {
  const { width, height } = getBoundingRect(
    shares
      .flatMap(({ canvasInfoList }) => canvasInfoList)
      .flatMap(({ topologyList, canvasPosition: { x, y } = { x: 0, y: 0 } }) =>
        topologyList.map(({ cabinetPosition: place, cabinetSize }) => ({
          x: x + place.x,
          y: y + place.y,
          ...cabinetSize,
        })),
      ),
  );
  return { width, height };
}
