import { ScreenType } from '../../foundation/enums/screen';

interface ScreenGroup {
  deviceList?: readonly { sn: string; screenInfo?: { guid: string; screenIdObj: { type: ScreenType } } }[];
}

/** Of the LED screens that the device has a share in: the guid of every device's share. */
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
