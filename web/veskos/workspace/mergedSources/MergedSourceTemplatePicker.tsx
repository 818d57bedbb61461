import { joinClasses } from '../../../kit/controls/joinClasses';
import type { MergedSourceSlot } from '../../inputs/mergedSources/mergedCells';

interface MergedSourceTemplateProps {
  layoutSpec: Pick<MergedSourceSlot, 'point'>;
  active?: boolean;
  onClick(): void;
}

/** One layout of merged sources, drawn as it divides the picture. */
export function MergedSourceTemplatePicker({ layoutSpec, active = false, onClick }: MergedSourceTemplateProps) {
  const { row, col } = layoutSpec.point;
  return (
    <button
      type="button"
      className={joinClasses('merged-source-temp--item', active && 'active')}
      aria-pressed={active}
      aria-label={`${row}×${col}`}
      title={`${row}×${col}`}
      style={{ gridTemplate: `repeat(${row}, 1fr) / repeat(${col}, 1fr)` }}
      onClick={onClick}
    >
      {Array.from({ length: row * col }, (_, at) => (
        <i key={at} />
      ))}
    </button>
  );
}
