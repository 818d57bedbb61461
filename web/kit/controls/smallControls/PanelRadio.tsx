import { type ComponentProps, type KeyboardEvent, useState } from 'react';
import { useKitMessage } from '../../config/useKitMessage';
import { isKitIconName, KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import './panelRadio.css';

export interface PanelRadioItem {
  /** The message id of the label. */
  val: string;
  /** The address of a picture or, with `isIconFont`, the name of an icon. */
  icon?: string;
  selectedIcon?: string;
  isIconFont?: boolean;
}

export interface PanelRadioProps extends Omit<ComponentProps<'div'>, 'onClick'> {
  tabArray: readonly (string | PanelRadioItem)[];
  clickedIndex?: number;
  /** The first selection of a row that keeps its own, because it gets no `clickedIndex`. */
  defaultIndex?: number;
  onClick?: (index: number, val: string) => void;
  /** The tabs that get a mark, because something behind them is in use. */
  isShowUsedArray?: readonly number[];
  disabled?: boolean;
}

export function PanelRadio({
  tabArray,
  clickedIndex,
  defaultIndex,
  onClick,
  isShowUsedArray,
  disabled,
  className,
  ...rowProps
}: PanelRadioProps) {
  const formatMessage = useKitMessage();
  const [ownIndex, setOwnIndex] = useState(defaultIndex);
  const selectedIndex = clickedIndex ?? ownIndex;
  const tabStop = selectedIndex !== undefined && selectedIndex in tabArray ? selectedIndex : 0;

  return (
    <div
      role="tablist"
      onKeyDown={moveFocus}
      {...rowProps}
      className={joinClasses('panel-radio', disabled && 'panel-radio-disabled', className)}
    >
      {tabArray.map((tab, index) => {
        const item = typeof tab === 'string' ? { val: tab } : tab;
        const isSelected = index === selectedIndex;
        const isUsed = isShowUsedArray?.includes(index);
        const label = formatMessage(item.val);
        return (
          <button
            key={item.val}
            type="button"
            role="tab"
            aria-selected={isSelected}
            aria-description={isUsed ? formatMessage('control.inUse') : undefined}
            tabIndex={index === tabStop ? 0 : -1}
            disabled={disabled}
            title={label}
            data-tester--id={item.val}
            className={joinClasses(
              'panel-radio-item',
              isSelected && 'panel-radio-item-selected',
              isUsed && 'panel-radio-item-used',
            )}
            // One handler serves mouse, finger and keyboard, since a tap ends in a click too.
            onClick={() => {
              if (defaultIndex !== undefined) setOwnIndex(index);
              onClick?.(index, item.val);
            }}
          >
            <TabIcon item={item} isSelected={isSelected} />
            <span>{label}</span>
          </button>
        );
      })}
    </div>
  );
}

function TabIcon({
  item: { icon, selectedIcon = icon, isIconFont },
  isSelected,
}: {
  item: PanelRadioItem;
  isSelected: boolean;
}) {
  if (!icon) return null;
  if (isIconFont) return isKitIconName(icon) && <KitIcon type={icon} />;
  return <img src={isSelected ? selectedIcon : icon} alt="" />;
}

/** Moves the focus by the arrow keys. To choose a tab takes Enter or the space bar, since that may change a device. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const tabs = [...event.currentTarget.querySelectorAll('button')];
  const at = tabs.findIndex((tab) => tab.matches(':focus'));
  const [before, after] = [at - 1, (at + 1) % tabs.length];
  // All four arrows count, because the tabs may stand one below the other.
  const places = { ArrowLeft: before, ArrowUp: before, ArrowRight: after, ArrowDown: after, Home: 0, End: -1 };
  const next = places[event.key as keyof typeof places];
  if (next === undefined) return;
  event.preventDefault();
  // The event stops here, or the page's shortcuts would move the selected layer with the same key.
  event.stopPropagation();
  tabs.at(next)?.focus();
}
