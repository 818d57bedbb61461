// What a canvas draws for the outputs of a screen.
import { getCanvasRect, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { CanvasInfo } from '../../foundation/types/topology';
import { getSplitSeam } from '../blending/rotateOutputs';

export const toOutputLayoutItems = (outputs: readonly OnDevice<MosaicOutput>[]) =>
  outputs.map((output) => {
    const { sn, name, interfaceId } = output;
    const port = readDeviceInterfaceList(sn).find((record) => record.interfaceId === interfaceId);
    const isSplit = port?.auxiliaryInfo?.connectorInfo?.workMode === ConnectorBackupRole.Split;
    return {
      id: bottomInterfaceKey(output),
      name,
      deviceSn: sn,
      deviceName: readDeviceBaseInfo(sn)?.deviceName ?? '',
      layout: getOutputVisibleRect(output),
      /** The line between the two halves. */
      seam: isSplit ? getSplitSeam(output) : undefined,
    };
  });

export function toLedOutputLayoutItems(canvases: readonly OnDevice<CanvasInfo>[]) {
  return canvases.map((canvas) => {
    const deviceName = readDeviceBaseInfo(canvas.sn)?.deviceName ?? '';
    return {
      id: bottomInterfaceKey({ sn: canvas.sn, interfaceId: canvas.canvasID }),
      name: deviceName,
      deviceSn: canvas.sn,
      deviceName,
      layout: getCanvasRect(canvas),
      seam: undefined,
    };
  });
}
