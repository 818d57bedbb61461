import { useMemo } from 'react';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares } from '../model/memberShares';
import { SCREEN_COLOUR_SECTIONS } from '../settings/imageQuality';
import { useScreenStore } from '../stores/screenStore';

export function ScreenColourTab({ screen }: { screen: ScreenRecord }) {
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  const superScreenList = useScreenStore((state) => state.superScreenList);
  const shares = useMemo(
    () => listMemberShares({ normalScreenList, superScreenList }, screen),
    [normalScreenList, superScreenList, screen],
  );
  return SCREEN_COLOUR_SECTIONS.map((section) => (
    <SettingSection key={section.titleId} section={section} things={shares} />
  ));
}
