import { useMemo } from 'react';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares } from '../model/memberShares';
import type { ScreenShare } from '../model/screenSetting';
import { useScreenStore } from '../stores/screenStore';

/** Gives the things of a section about this screen: what each device with outputs has of it and of its members. */
export function useMemberShares(screen: ScreenRecord): ScreenShare[] {
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  const superScreenList = useScreenStore((state) => state.superScreenList);
  return useMemo(
    () => listMemberShares({ normalScreenList, superScreenList }, screen),
    [normalScreenList, superScreenList, screen],
  );
}
