import { useMemo } from 'react';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares, listShares } from '../model/memberShares';
import type { ScreenShare } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';

/**
 * Gives the things of a section about this screen: what each device with outputs has of it and of its members. Without
 * any outputs it is what each device has, so that the section can say why it is disabled.
 */
export function useMemberShares(screen: ScreenRecord): ScreenShare[] {
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  const superScreenList = useScreenStore((state) => state.superScreenList);
  return useMemo(() => {
    const shares = listMemberShares({ normalScreenList, superScreenList }, screen);
    return shares.length > 0 ? shares : listShares(screen);
  }, [normalScreenList, superScreenList, screen]);
}
