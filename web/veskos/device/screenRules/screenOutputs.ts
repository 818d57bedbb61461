import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput, NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getCanvasRect, getLayersBoundingBox } from '../geometry/outputGeometry';

/**
 * Gives a screen exactly these outputs. A device that has none among them keeps its share of the screen without
 * outputs.
 */
export const withScreenOutputs = (
  screen: NormalScreenGroup,
  outputs: readonly OnDevice<MosaicOutput>[],
  template?: { row: number; col: number },
): NormalScreenGroup => ({
  ...screen,
  deviceList: screen.deviceList.map(({ sn, screenInfo }) => {
    const own = outputs.filter((output) => output.sn === sn).map(({ sn: _sn, ...output }) => output);
    const mosaic = {
      ...screenInfo.mosaic,
      ...(template && { splice: { row: template.row, column: template.col } }),
      outputs: own,
      interfaceId: own[0]?.interfaceId ?? 0,
      window: getLayersBoundingBox(own),
    };
    return { sn, screenInfo: { ...screenInfo, mosaic } };
  }),
});

/**
 * Gives a screen with the outputs and canvases of one device only. Their ids are unique within a device, so each id
 * then names a single one.
 */
export const withOutputsOf = (sn: string, screen: ScreenRecord): ScreenRecord => ({
  ...screen,
  mosaic: { ...screen.mosaic, outputs: screen.mosaic.outputs.filter((output) => output.sn === sn) },
  canvasInfoList: screen.canvasInfoList?.filter((canvas) => canvas.sn === sn),
});

/** Gives the part of a screen on which this device shows its layers. Beyond it a layer is drawn but never seen. */
export function getShownArea(sn: string, screen: ScreenRecord): Rectangle {
  const { mosaic, canvasInfoList = [] } = withOutputsOf(sn, screen);
  if (canvasInfoList.length > 0) return getBoundingRect(canvasInfoList.map(getCanvasRect));
  return mosaic.outputs.length > 0 ? getLayersBoundingBox(mosaic.outputs) : mosaic.window;
}
