import { FieldRows } from '../../../kit/form/FieldRows';
import { useSection } from '../../../kit/form/useSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { outputLocationSection } from '../settings/outputLocation';
import { useMemberShares } from './useMemberShares';

export function OutputLocationSection({ screen }: { screen: ScreenRecord }) {
  const { rows } = useSection(outputLocationSection, useMemberShares(screen));
  return (
    <section>
      <FieldRows rows={rows} />
    </section>
  );
}
