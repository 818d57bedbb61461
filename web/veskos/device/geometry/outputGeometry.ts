import { getBoundingRect, isRectIntersecting } from '../../../common/geometry/rectangles';
import type { Point, Rectangle } from '../../../common/geometry/shapes';
import { ScreenType } from '../../foundation/enums/screen';
import type { CanvasInfo } from '../../foundation/types/topology';

export interface PlacedOutput {
  pos: Point;
  crop?: Partial<Rectangle>;
}

/** The name of an output of a screen. On a screen over several devices, `sn` tells whose output it is. */
export interface OutputKey {
  interfaceId: number;
  sn?: string;
}

export interface PlacedCanvas extends Pick<CanvasInfo, 'canvasPosition'> {
  canvasSize: Pick<CanvasInfo['canvasSize'], 'canvasWidth' | 'canvasHeight'>;
}

export interface ScreenOfOutputs {
  screenIdObj?: { type: ScreenType };
  mosaic?: { outputs: readonly (PlacedOutput & OutputKey)[] };
  canvasInfoList?: readonly (PlacedCanvas & { canvasID: number })[];
}

/** Gives the part of the screen that the output shows. */
export const getOutputVisibleRect = ({ pos, crop }: PlacedOutput): Rectangle => ({
  x: pos.x + (crop?.x ?? 0),
  y: pos.y + (crop?.y ?? 0),
  width: crop?.width ?? 0,
  height: crop?.height ?? 0,
});

export const getCanvasRect = ({ canvasPosition, canvasSize }: PlacedCanvas): Rectangle => ({
  x: canvasPosition.x,
  y: canvasPosition.y,
  width: canvasSize.canvasWidth,
  height: canvasSize.canvasHeight,
});

/** Gives the rectangle around the visible parts of the outputs, which is the window of their mosaic. */
export const getLayersBoundingBox = (outputs: readonly PlacedOutput[]) =>
  getBoundingRect(outputs.map(getOutputVisibleRect));

export const getCoveredOutputs = <Output extends PlacedOutput>(window: Rectangle, outputs: readonly Output[] = []) =>
  outputs.filter((output) => isRectIntersecting(window, getOutputVisibleRect(output)));

/** Gives the ids of the outputs on which a window lies. On an LED screen these are the ids of its canvases. */
export function getWindowCoveredOutputIds(window: Rectangle, screen: ScreenOfOutputs): number[] {
  if (screen.screenIdObj?.type === ScreenType.LED && screen.canvasInfoList?.length) {
    return screen.canvasInfoList
      .filter((canvas) => isRectIntersecting(window, getCanvasRect(canvas)))
      .map(({ canvasID }) => canvasID);
  }
  return getCoveredOutputs(window, screen.mosaic?.outputs).map(({ interfaceId }) => interfaceId);
}
