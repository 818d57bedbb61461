import { GripVertical } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { toast } from '../../../kit/toast/toast';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import type { ScreenListItem } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { ScreenMarks } from '../air/ScreenMarks';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { useScreenStore } from '../stores/screenStore';
import { describeScreen } from './describeScreen';
import { Flags } from './Flags';
import { listRowCommands, type RowCommand, type RowPlace } from './rowCommands';
import { ScreenParts } from './ScreenParts';
import { listScreenFlags } from './screenFlags';
import { chooseListedScreen, selectNeighbourScreen } from './selectListedScreen';

interface ScreenRowProps extends RowPlace {
  screen: ScreenListItem;
  /** The part that the row has in a drag: it is dragged, or the dragged row would land before or after it. */
  dragRole?: 'dragged' | 'before' | 'after';
  onPress(event: PointerEvent): void;
  onDelete(): void;
}

const STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 };

export function ScreenRow({ screen, index, count, listed, dragRole, onPress, onDelete }: ScreenRowProps) {
  const { id, name } = screen;
  const formatMessage = useFormatMessage();
  const isSelected = useScreenStore(({ selectedId }) => selectedId === id);
  const record = useScreenStore(({ allScreen }) => findScreenByGuid(id, allScreen));
  const facts = record && describeScreen(record);
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const commands = listRowCommands(screen, { index, count, listed, onDelete });
  const menuLabel = formatMessage({ id: 'device-home-commands' }, { name });
  const partsLabel = formatMessage({ id: 'screen-list-details' }, { name });

  useEffect(() => {
    if (!isSelected) return;
    if (document.activeElement?.matches('.listed-screen .choose')) button.current?.focus();
    button.current?.scrollIntoView({ block: 'nearest' });
  }, [isSelected]);

  function runByShortcut(command: RowCommand | undefined): void {
    if (command?.obstacle) toast.info(command.obstacle);
    else command?.run();
  }

  function onKeyDown(event: KeyboardEvent): void {
    const chord = `${event.altKey ? 'Alt+' : ''}${event.key}`;
    const command = commands.find(({ shortcut }) => shortcut === chord);
    const step = STEPS[chord];
    if (command || step) event.preventDefault();
    if (step) selectNeighbourScreen(id, step, listed);
    runByShortcut(command);
  }

  const items = commands.map(({ key, icon, label, hint, obstacle, run }) => ({
    key,
    icon: <KitIcon type={icon} />,
    label,
    title: obstacle,
    extra: hint,
    danger: key === 'delete',
    disabled: Boolean(obstacle),
    onClick: run,
  }));

  return (
    <li className="listed-screen list-row" data-screen={id} data-drag={dragRole} data-selected={isSelected}>
      <div className="head">
        <button
          ref={button}
          type="button"
          className="choose"
          aria-current={isSelected}
          onClick={() => chooseListedScreen(id)}
          onDoubleClick={() => runByShortcut(commands[0])}
          onKeyDown={onKeyDown}
          onPointerDown={onPress}
        >
          <span className="grip">
            <GripVertical size={14} aria-hidden />
          </span>
          <strong className="name ellipsis" title={name}>
            {name}
          </strong>
          <Flags flags={listScreenFlags(screen)} />
          <span className="facts">
            <span className="quiet ellipsis" title={facts}>
              {facts}
            </span>
            {record && <ScreenMarks screen={record} />}
          </span>
        </button>
        {!isPlaceholderScreen(id) && (
          <button
            type="button"
            className="small"
            aria-expanded={isOpen}
            aria-label={partsLabel}
            title={partsLabel}
            onClick={() => setOpen(!isOpen)}
          >
            <KitIcon type={isOpen ? 'icon-up' : 'icon-down'} />
          </button>
        )}
        <PopupMenu placement="bottomRight" items={items}>
          <button type="button" className="small" aria-haspopup="menu" aria-label={menuLabel} title={menuLabel}>
            <KitIcon type="icon-more" />
          </button>
        </PopupMenu>
      </div>
      {isOpen && <ScreenParts screen={screen} />}
    </li>
  );
}
