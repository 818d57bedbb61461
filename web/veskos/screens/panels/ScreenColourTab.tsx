import { useMemo } from 'react';
import { SettingSection } from '../../../kit/form/SettingSection';
import { KnobScope } from '../../device/settings/KnobScope';
import { ConsoleFunctionType, UiContextArea } from '../../foundation/enums/desk';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { listMemberShares } from '../model/memberShares';
import { SCREEN_COLOUR_SECTIONS } from '../settings/imageQuality';
import { useScreenStore } from '../stores/screenStore';

const PLACE = [UiContextArea.screen, UiContextArea.selectedScreen, UiContextArea.screenAttrEffect];

export function ScreenColourTab({ screen }: { screen: ScreenRecord }) {
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  const superScreenList = useScreenStore((state) => state.superScreenList);
  const shares = useMemo(
    () => listMemberShares({ normalScreenList, superScreenList }, screen),
    [normalScreenList, superScreenList, screen],
  );
  return (
    <KnobScope type={ConsoleFunctionType.screenParamAdjustment} preConditions={PLACE}>
      {SCREEN_COLOUR_SECTIONS.map((section) => (
        <SettingSection key={section.titleId} section={section} things={shares} />
      ))}
    </KnobScope>
  );
}
