import { SettingSection } from '../../../kit/form/SettingSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { SCREEN_COLOUR_SECTIONS } from '../settings/imageQuality';
import { useMemberShares } from './useMemberShares';

export function ImageQualitySection({ screen }: { screen: ScreenRecord }) {
  const shares = useMemberShares(screen);
  return SCREEN_COLOUR_SECTIONS.map((section) => (
    <SettingSection key={section.titleId} section={section} things={shares} />
  ));
}
