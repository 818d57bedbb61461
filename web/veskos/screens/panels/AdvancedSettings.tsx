import { SettingSection } from '../../../kit/form/SettingSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { physicalSizeSection } from '../settings/physicalSize';
import { screenThreeDSection } from '../settings/screenThreeD';
import { useMemberShares } from './useMemberShares';

export const PhysicalSizeSection = ({ screen }: { screen: ScreenRecord }) => (
  <SettingSection section={physicalSizeSection} things={useMemberShares(screen)} />
);

export const ScreenThreeDSection = ({ screen }: { screen: ScreenRecord }) => (
  <SettingSection section={screenThreeDSection} things={useMemberShares(screen)} />
);
