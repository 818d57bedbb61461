import { useMemo } from 'react';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares, listShares } from '../model/memberShares';
import type { ScreenShare } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';

/**
 * Gives the shares that a section of this screen changes: those of each device with outputs, also of the screen's
 * members. If there are no outputs, it gives the shares of all devices, so that the section can say why it is disabled.
 */
export function useMemberShares(screen: ScreenRecord): ScreenShare[] {
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  const superScreenList = useScreenStore((state) => state.superScreenList);
  return useMemo(() => {
    const shares = listMemberShares({ normalScreenList, superScreenList }, screen);
    return shares.length > 0 ? shares : listShares(screen);
  }, [normalScreenList, superScreenList, screen]);
}
