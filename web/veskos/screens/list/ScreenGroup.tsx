import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { ScreenRow } from './ScreenRow';
import { useRowDrag } from './useRowDrag';

interface ScreenGroupProps {
  label: string;
  screens: readonly ScreenListItem[];
  /** The rows of all groups, by guid. */
  listed: readonly string[];
  onDelete(guid: string): void;
}

/** A group of the screen list, whose rows can be put in order among themselves. */
export function ScreenGroup({ label, screens, listed, onDelete }: ScreenGroupProps) {
  const { listRef, drag, startDrag } = useRowDrag(listed);
  if (screens.length === 0) return null;
  const from = screens.findIndex(({ id }) => id === drag?.id);

  function dragRoleOf(index: number) {
    if (index === from) return 'dragged';
    if (from < 0 || index !== drag?.atIndex) return undefined;
    return index < from ? 'before' : 'after';
  }

  return (
    <ul ref={listRef} aria-label={label}>
      {screens.map((screen, index) => (
        <ScreenRow
          key={screen.id}
          screen={screen}
          index={index}
          count={screens.length}
          listed={listed}
          dragRole={dragRoleOf(index)}
          onPress={(event) => startDrag(event, screen.id)}
          onDelete={() => onDelete(screen.id)}
        />
      ))}
    </ul>
  );
}
