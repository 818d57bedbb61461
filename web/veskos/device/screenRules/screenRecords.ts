// Joins the devices' shares of a screen into the one record that views and editors work on. Each device knows only its
// own share.

import { getBoundingRect } from '../../../common/geometry/rectangles';
import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceRecord } from '../../foundation/types/device';
import type { NormalScreenGroup, SuperScreenGroup, SwitchedSize } from '../../foundation/types/screen';
import type {
  DeviceBaseInfos,
  PhysicalSize,
  ScreenRecord,
  ScreenStatusEntry,
} from '../../foundation/types/screenRecord';
import { getDeviceStateTip, isDeviceLoading } from '../capabilities/deviceState';
import { getCanvasRect, getLayersBoundingBox, type PlacedCanvas, type PlacedOutput } from '../geometry/outputGeometry';
import { readCommon } from './commonState';

const SCALE_DECIMALS = 8;
const NO_GRID = { row: 1, column: 1 };

/** Compares texts by the numbers in them, so that an address that ends in 9 comes before one that ends in 10. */
const { compare } = new Intl.Collator('en', { numeric: true });

export const findBaseInfo = (baseInfos: DeviceBaseInfos, sn: string) => baseInfos.find((one) => one.sn === sn)?.data;

/**
 * Chooses the main device of a screen, which gets the requests about the whole screen. Devices that are online come
 * first, then those with outputs, and among equals the one with the lowest address.
 */
export function getScreenMainDeviceSn({ deviceList }: NormalScreenGroup, baseInfos: DeviceBaseInfos) {
  const known = deviceList.flatMap(({ sn, screenInfo }) => {
    const device = findBaseInfo(baseInfos, sn);
    return device ? [{ sn, device, hasOutputs: screenInfo.mosaic.outputs.length > 0 }] : [];
  });
  const isOffline = (device: DeviceRecord) => Number(device.online === DeviceOnlineState.offline);
  return known.sort(
    (a, b) =>
      isOffline(a.device) - isOffline(b.device) ||
      Number(b.hasOutputs) - Number(a.hasOutputs) ||
      compare(a.device.ip, b.device.ip),
  )[0]?.sn;
}

export function getEarliestScreenCreateTime({ deviceList }: Pick<NormalScreenGroup, 'deviceList'>) {
  const times = deviceList.flatMap(({ screenInfo }) => screenInfo.createTime || []);
  return times.length > 0 ? Math.min(...times) : undefined;
}

/** Joins the devices' shares of a screen into one record. Gives nothing when none of the devices is known. */
export function mergeDeviceScreens(screen: NormalScreenGroup, baseInfos: DeviceBaseInfos): ScreenRecord | undefined {
  const { guid, name, deviceList: shares } = screen;
  const sn = getScreenMainDeviceSn(screen, baseInfos);
  const main = shares.find((share) => share.sn === sn)?.screenInfo;
  if (!sn || !main) return undefined;

  const snList = shares.map((share) => share.sn).sort(compare);
  const outputs = shares.flatMap((share) =>
    share.screenInfo.mosaic.outputs.map((output) => ({ ...output, sn: share.sn })),
  );
  const canvasInfoList = shares.flatMap((share) =>
    (share.screenInfo.canvasInfoList ?? []).map((canvas) => ({ ...canvas, sn: share.sn })),
  );
  const mainMode = findBaseInfo(baseInfos, sn)?.mode?.workMode;
  const window = findWindow(outputs, shares.length > 1 ? canvasInfoList : []) ?? main.mosaic.window;
  const deviceList = shares.map((share) => {
    const device = findBaseInfo(baseInfos, share.sn);
    // A device that is offline may still have the mode of an earlier time. The others of the screen tell the present
    // one.
    const isThere = device !== undefined && device.online !== DeviceOnlineState.offline;
    return {
      ...share,
      deviceStatus: device?.status,
      isOffline: !isThere,
      workMode: isThere ? device.mode?.workMode : mainMode,
    };
  });
  const splice = readCommon({ deviceList }, ({ mosaic }) => mosaic.splice) ?? NO_GRID;
  const size = readCommon({ deviceList }, ({ physicalSize }) => physicalSize);
  return {
    sn,
    guid,
    name,
    snList,
    screenId: main.screenId,
    type: main.screenIdObj.type,
    keyPosition: main.keyPosition,
    enable: shares.some(({ screenInfo }) => screenInfo.enable) ? OnOff.on : OnOff.off,
    isSuperScreen: false,
    createTime: getEarliestScreenCreateTime(screen) ?? 0,
    deviceList,
    screenStatus: listBusyDevices(snList, baseInfos),
    mosaic: { ...main.mosaic, splice, outputs, window },
    canvasInfoList: canvasInfoList.length > 0 ? canvasInfoList : undefined,
    physicalSize: size && toPhysicalSize(size, window),
  };
}

/** Gives the rectangle around all that a screen is made of. The window of one device's share is only its own part. */
function findWindow(outputs: readonly PlacedOutput[], canvases: readonly PlacedCanvas[]): Rectangle | undefined {
  if (outputs.length > 0) return getLayersBoundingBox(outputs);
  return canvases.length > 0 ? getBoundingRect(canvases.map(getCanvasRect)) : undefined;
}

/** Joins the screens of a super screen into one record. Gives nothing when the first of them has no record. */
export function mergeSuperScreens(
  { guid, name, normalScreenList }: SuperScreenGroup,
  records: readonly ScreenRecord[],
  baseInfos: DeviceBaseInfos,
): ScreenRecord | undefined {
  const found = normalScreenList.map((member) => records.find((record) => record.guid === member.guid));
  const [first] = found;
  if (!first) return undefined;

  const members = found.filter((member) => member !== undefined);
  const snList = [...new Set(members.flatMap((member) => member.snList))];
  return {
    ...first,
    guid,
    name,
    snList,
    isSuperScreen: true,
    normalScreenList: members,
    deviceList: members.flatMap(({ deviceList }) => deviceList),
    screenStatus: listBusyDevices(snList, baseInfos),
    mosaic: { ...first.mosaic, outputs: members.flatMap(({ mosaic }) => mosaic.outputs) },
  };
}

/** Whether two devices differ so much that their outputs cannot be joined in one screen. */
export function hasOutputDeviceModeMismatch(
  { sn = '', outputList }: { sn: string | undefined; outputList: readonly { sn: string }[] },
  baseInfos: DeviceBaseInfos,
): boolean {
  const [a, b] = [sn, outputList[0]?.sn ?? ''].map((one) => findBaseInfo(baseInfos, one));
  if (!a || !b) return false;
  return (
    a.mode?.workMode !== b.mode?.workMode ||
    a.layerMode !== b.layerMode ||
    a.seriesType !== b.seriesType ||
    a.version !== b.version
  );
}

function listBusyDevices(snList: readonly string[], baseInfos: DeviceBaseInfos): ScreenStatusEntry[] {
  return snList.flatMap((deviceSn) => {
    const device = findBaseInfo(baseInfos, deviceSn);
    if (!device || !isDeviceLoading(device)) return [];
    const { deviceName, status } = device;
    return [{ deviceName, deviceSn, deviceStatus: status, tips: getDeviceStateTip(status) ?? '' }];
  });
}

/** Gives the physical size of a screen with the units that a pixel measures. */
export function toPhysicalSize(size: SwitchedSize, window: Size): PhysicalSize {
  // The scale is 1 while the physical size is switched off or was never set. That size is 0 then, and other code
  // divides by the scale.
  const ratio = (side: keyof Size) =>
    (size.enable && Number((size[side] / (window[side] || 1)).toFixed(SCALE_DECIMALS))) || 1;
  return {
    ...size,
    scale: { width: ratio('width'), height: ratio('height') },
  };
}
