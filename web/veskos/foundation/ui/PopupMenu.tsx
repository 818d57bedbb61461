import { Dropdown, type DropdownProps, type MenuProps } from 'antd';
import { type ReactElement, useRef } from 'react';

interface PopupMenuProps
  extends Pick<MenuProps, 'items' | 'selectedKeys' | 'className'>,
    Pick<DropdownProps, 'placement' | 'disabled'> {
  /** What opens the menu: a click, if nothing is said. */
  trigger?: 'click' | 'contextMenu';
  /** The button that opens the menu, or the area that has it as its context menu. */
  children: ReactElement;
}

/** Stops the Enter key that chooses an entry, which would also press a button of the dialog that the entry opens. */
const endKeyStroke: MenuProps['onClick'] = ({ domEvent }) => domEvent.preventDefault();

/**
 * A button or area with a menu. When the menu closes, the focus goes back to where it was, for those who work by
 * keyboard.
 */
export function PopupMenu({ placement, disabled, trigger = 'click', children, ...menu }: PopupMenuProps) {
  const opener = useRef<Element>(null);

  function onOpenChange(opens: boolean): void {
    const { activeElement } = document;
    if (opens) opener.current = activeElement;
    else if (activeElement?.closest('[role=menu]') && opener.current instanceof HTMLElement) opener.current.focus();
  }

  return (
    <Dropdown
      trigger={[trigger]}
      placement={placement}
      disabled={disabled}
      autoFocus
      destroyOnHidden
      onOpenChange={onOpenChange}
      menu={{ ...menu, onClick: endKeyStroke }}
    >
      {children}
    </Dropdown>
  );
}
