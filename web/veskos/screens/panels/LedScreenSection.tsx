import { useMemo } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { ledScreenSection } from '../settings/ledScreenSettings';
import { topologyModeSection } from '../settings/topologyMode';
import { useMemberShares } from './useMemberShares';

export function LedScreenSection({ screen }: { screen: ScreenRecord }) {
  const shares = useMemberShares(screen);
  const { isSuperScreen, snList, sn } = screen;
  const senders = useMemo(
    () => (isSuperScreen ? [...new Set(snList)] : [sn]).map((one) => ({ sn: one })),
    [isSuperScreen, snList, sn],
  );
  return (
    <SettingSection section={ledScreenSection} things={shares}>
      <SectionRows section={topologyModeSection} things={senders} />
    </SettingSection>
  );
}
