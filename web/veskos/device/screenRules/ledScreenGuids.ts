import { ScreenType } from '../../foundation/enums/screen';

interface ScreenGroup {
  deviceList?: readonly { sn: string; screenInfo?: { guid: string; screenIdObj: { type: ScreenType } } }[];
}

/**
 * Lists the guids of the LED screens in which a device has a share. Each share of a screen has its own guid, and those
 * of the other devices are listed too.
 */
export function getLedScreenGuidsOfDevice(
  sn: string | undefined,
  groups: readonly ScreenGroup[] | undefined,
): string[] {
  return (groups ?? []).flatMap(({ deviceList = [] }) => {
    const hasShare = deviceList.some(
      (share) => share.sn === sn && share.screenInfo?.screenIdObj.type === ScreenType.LED,
    );
    return sn && hasShare ? deviceList.flatMap(({ screenInfo }) => screenInfo?.guid ?? []) : [];
  });
}
