import { compareScreens } from '../../device/screenRules/screenOrder';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { EmptyScreenEntry } from '../../foundation/types/screenRecord';

export type ScreenShares = NormalScreenGroup['deviceList'];

/** The shares of each screen by its guid. A screen that is being set up counts until a device reports it. */
export function groupScreenShares(
  snList: readonly string[],
  emptyScreens: readonly EmptyScreenEntry[],
): Map<string, ScreenShares> {
  const groups = new Map<string, ScreenShares>();
  for (const sn of snList) {
    for (const screenInfo of readDeviceScreenList(sn)) {
      const shares = groups.get(screenInfo.guid);
      if (shares) shares.push({ sn, screenInfo });
      else groups.set(screenInfo.guid, [{ sn, screenInfo }]);
    }
  }
  for (const { guid, minIpSn, screenInfo } of emptyScreens) {
    if (!groups.has(guid)) groups.set(guid, [{ sn: minIpSn, screenInfo }]);
  }
  return groups;
}

/** Makes one screen of its shares. Its devices come in the order that the screen itself gives. */
export function toNormalScreen(guid: string, shares: ScreenShares, superScreenGuid: string): NormalScreenGroup {
  const order = shares[0]?.screenInfo.snList ?? [];
  const placeOf = (sn: string) => (order.includes(sn) ? order.indexOf(sn) : order.length);
  const deviceList = shares.toSorted((a, b) => placeOf(a.sn) - placeOf(b.sn));
  const first = deviceList[0]?.screenInfo;
  const name = first?.general?.name || first?.name || `${formatMessage({ id: 'screen-name' })}1`;
  return { guid, name, deviceList, superScreenGuid };
}

export const compareNormalScreens = (a: NormalScreenGroup, b: NormalScreenGroup) =>
  compareScreens(a.deviceList[0]?.screenInfo ?? {}, b.deviceList[0]?.screenInfo ?? {});
