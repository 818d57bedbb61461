import { FRAME_RATE_SCALE } from '../../device/timing/resolutions';
import { getInterfaceTimingRanges } from '../../device/timing/timingRanges';
import { readDeviceBaseInfo, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useScreenStore } from '../stores/screenStore';

/**
 * Gives the highest frame rate, in hundredths of a hertz, that all outputs and canvases of a screen on one device can
 * have.
 */
export function getHighestFrameRate(screen: ScreenRecord, sn: string): number {
  const workMode = readDeviceBaseInfo(sn)?.mode?.workMode;
  const interfaces = readDeviceInterfaceList(sn);
  const ofOutputs = screen.mosaic.outputs.flatMap((output) => {
    const connector = output.sn === sn && interfaces.find(({ interfaceId }) => interfaceId === output.interfaceId);
    return connector ? getInterfaceTimingRanges(workMode, connector, readDeviceXml(sn)).presetRanges.frame.max : [];
  });
  const ofCanvases = screen.deviceList
    .filter((share) => share.sn === sn)
    .flatMap(({ screenInfo }) => screenInfo.canvasInfoList ?? [])
    .map(({ canvasSize }) => canvasSize.maxFrameRate || Number.POSITIVE_INFINITY);
  return Math.round(Math.min(...ofOutputs, ...ofCanvases) * FRAME_RATE_SCALE);
}

/** Lists the screens of a device that cannot keep up with a frame rate. */
export const listSlowerScreens = (sn: string, rate: number): string[] =>
  useScreenStore
    .getState()
    .allScreen.filter((screen) => screen.snList.includes(sn) && getHighestFrameRate(screen, sn) < rate)
    .map(({ name }) => name);
