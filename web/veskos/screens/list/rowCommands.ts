import type { KitIconName } from '../../../kit/controls/iconFont';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { startEditScreen } from '../lifecycle/saveScreen';
import { findDeleteObstacle, findEditObstacle } from '../lifecycle/screenObstacles';
import { moveScreenInList } from './screenOrder';

export interface RowCommand {
  key: string;
  icon: KitIconName;
  label: string;
  shortcut: string;
  /** The shortcut as it is shown. */
  hint: string;
  obstacle?: string;
  run(): void;
}

export interface RowPlace {
  /** The place of the row within its group. */
  index: number;
  count: number;
  /** All rows that the page shows, by guid. */
  listed: readonly string[];
}

/** Lists what can be done with a screen in the list. Editing comes first: it is what a double click does. */
export function listRowCommands(
  screen: ScreenListItem,
  { index, count, listed, onDelete }: RowPlace & { onDelete(): void },
): RowCommand[] {
  const { id } = screen;
  return [
    {
      key: 'edit',
      icon: 'icon-bianji',
      label: formatMessage({ id: 'common-action-edit' }),
      shortcut: 'F2',
      hint: 'F2',
      obstacle: findEditObstacle(screen),
      run: () => startEditScreen(id),
    },
    {
      key: 'up',
      icon: 'icon-up',
      label: formatMessage({ id: 'screen-list-move-up' }),
      shortcut: 'Alt+ArrowUp',
      hint: 'Alt+↑',
      obstacle: index === 0 ? formatMessage({ id: 'screen-list-is-first' }) : undefined,
      run: () => moveScreenInList({ id, atIndex: index - 1, listed }),
    },
    {
      key: 'down',
      icon: 'icon-down',
      label: formatMessage({ id: 'screen-list-move-down' }),
      shortcut: 'Alt+ArrowDown',
      hint: 'Alt+↓',
      obstacle: index === count - 1 ? formatMessage({ id: 'screen-list-is-last' }) : undefined,
      run: () => moveScreenInList({ id, atIndex: index + 1, listed }),
    },
    {
      key: 'delete',
      icon: 'icon-shanchu',
      label: formatMessage({ id: 'common-delete' }),
      shortcut: 'Delete',
      hint: 'Del',
      obstacle: findDeleteObstacle(screen),
      run: onDelete,
    },
  ];
}
