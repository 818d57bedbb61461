import { useMemo } from 'react';
import { FieldRows } from '../../../kit/form/FieldRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useSection } from '../../../kit/form/useSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { ledScreenSection } from '../settings/ledScreenSettings';
import { topologyModeSection } from '../settings/topologyMode';
import { useMemberShares } from './useMemberShares';

export function LedScreenSection({ screen }: { screen: ScreenRecord }) {
  const shares = useMemberShares(screen);
  const senders = useMemo(() => [{ sn: screen.sn }], [screen.sn]);
  const { rows } = useSection(topologyModeSection, senders);
  return (
    <SettingSection section={ledScreenSection} things={shares}>
      <FieldRows rows={rows} />
    </SettingSection>
  );
}
