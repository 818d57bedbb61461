import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput, NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { getLayersBoundingBox } from '../geometry/outputGeometry';

type Outputs = readonly OnDevice<MosaicOutput>[];

const outputsOf = (sn: string, outputs: Outputs): MosaicOutput[] =>
  outputs.filter((output) => output.sn === sn).map(({ sn: _sn, ...output }) => output);

/**
 * Gives a screen exactly these outputs. A device that has none among them keeps its share of the screen without
 * outputs.
 */
export const withScreenOutputs = (
  screen: NormalScreenGroup,
  outputs: Outputs,
  template?: { row: number; col: number },
): NormalScreenGroup => ({
  ...screen,
  deviceList: screen.deviceList.map(({ sn, screenInfo }) => {
    const own = outputsOf(sn, outputs);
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

/**
 * Gives the rectangle of one device's share of a screen. The device knows only its share, so its layouts and scale
 * modes end there, and a layer beyond it is never seen.
 */
export const getShareWindow = ({ deviceList, mosaic }: ScreenRecord, sn: string) =>
  (deviceList.find((share) => share.sn === sn)?.screenInfo.mosaic ?? mosaic).window;
