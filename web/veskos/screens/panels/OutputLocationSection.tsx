import { SectionRows } from '../../../kit/form/SectionRows';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { outputLocationSection } from '../settings/outputLocation';
import { useMemberShares } from './useMemberShares';

export function OutputLocationSection({ screen }: { screen: ScreenRecord }) {
  return (
    <section>
      <SectionRows section={outputLocationSection} things={useMemberShares(screen)} />
    </section>
  );
}
