import type { ScreenRecord } from '../../foundation/types/screenRecord';

/** The failover state of a screen that a second device can take over. Only such a screen has the record. */
interface TakeoverState {
  brixs?: { status?: unknown };
}

type Share = ScreenRecord['deviceList'][number];

/** The key of one device's share of a screen. */
export const screenStatusKey = (sn: string, screenId: number | string) => `${sn}__${screenId}`;

/** Writes the failover states into the shares of the screens. Shares without such a state stay as they are. */
export function applyScreenStatusMap(
  screens: readonly ScreenRecord[],
  statuses: ReadonlyMap<string, unknown>,
): readonly ScreenRecord[] {
  if (statuses.size === 0) return screens;
  function withStatus(share: Share): Share {
    const info: Share['screenInfo'] & TakeoverState = share.screenInfo;
    const key = screenStatusKey(share.sn, info.screenId);
    if (!info.brixs || !statuses.has(key)) return share;
    const screenInfo: typeof info = { ...info, brixs: { ...info.brixs, status: statuses.get(key) } };
    return { ...share, screenInfo };
  }
  return screens.map((screen) => ({ ...screen, deviceList: screen.deviceList.map(withStatus) }));
}
