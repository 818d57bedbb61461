// What a canvas draws for the outputs of a screen.
import { deviceManager } from '../../device/core/DeviceManager';
import { getCanvasRect, getOutputVisibleRect } from '../../device/geometry/outputGeometry';
import { toPhysicalRect } from '../../device/geometry/physicalRect';
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { MosaicOutput } from '../../foundation/types/screen';
import type { PhysicalSize } from '../../foundation/types/screenRecord';
import type { CanvasInfo } from '../../foundation/types/topology';
import { getSplitSeam } from '../blending/rotateOutputs';

/**
 * Turns outputs into drawable items. The layout is in physical measure if a physical size is
 * given, and otherwise in the pixels of the mosaic. Device names and ports are read from the
 * stores during the call, so a caller has to call again to see a change there.
 */
export const toOutputLayoutItems = (outputs: readonly OnDevice<MosaicOutput>[], physicalSize?: PhysicalSize) =>
  outputs.map((output) => {
    const { sn, name, interfaceId } = output;
    const device = readDeviceBaseInfo(sn);
    // The port may not be in the list. The output is then still drawn, but as an unsplit one
    // without a line or seam.
    const port = readDeviceInterfaceList(sn).find((record) => record.interfaceId === interfaceId);
    const isSplit = port?.auxiliaryInfo?.connectorInfo?.workMode === ConnectorBackupRole.Split;
    return {
      id: bottomInterfaceKey(output),
      name,
      deviceSn: sn,
      deviceName: device?.deviceName ?? '',
      deviceIP: device?.ip ?? '',
      layout: physicalSize ? toPhysicalRect(getOutputVisibleRect(output), physicalSize) : getOutputVisibleRect(output),
      showLine: isSplit,
      /** The line between the two halves. */
      seam: isSplit ? getSplitSeam(output) : undefined,
    };
  });

/**
 * Gives one item for each canvas, with the canvas id in the place of the interface id. The item
 * bears the name of the device, and showLine and seam are set so that both kinds of item can be
 * drawn alike.
 */
export function toLedOutputLayoutItems(canvases: readonly OnDevice<CanvasInfo>[]) {
  return canvases.map((canvas) => {
    const deviceName = readDeviceBaseInfo(canvas.sn)?.deviceName ?? '';
    // The sub-screens are listed by device, so two canvases of one device carry the same list.
    const subScreens = deviceManager.getDeviceStoreByKey(canvas.sn, DeviceStoreKey.subScreenList) ?? [];
    return {
      id: bottomInterfaceKey({ sn: canvas.sn, interfaceId: canvas.canvasID }),
      name: deviceName,
      deviceSn: canvas.sn,
      deviceName,
      layout: getCanvasRect(canvas),
      showLine: false,
      seam: undefined,
      isLED: true,
      emptyTopology: canvas.topologyList.length === 0,
      subScreenAreaList: subScreens.map(({ id, window, general }) => ({ id, window, name: general.name })),
    };
  });
}
