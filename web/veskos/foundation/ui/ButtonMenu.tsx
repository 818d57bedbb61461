import { Dropdown, type DropdownProps, type MenuProps } from 'antd';
import { type ReactElement, useRef } from 'react';

interface ButtonMenuProps extends Pick<MenuProps, 'items' | 'selectedKeys' | 'className'> {
  placement?: DropdownProps['placement'];
  /** The button that opens the menu. */
  children: ReactElement;
}

/** Stops the Enter key that chooses an entry, which would also press a button of the dialog that the entry opens. */
const endKeyStroke: MenuProps['onClick'] = ({ domEvent }) => domEvent.preventDefault();

/** A button with a menu. The focus goes back to the button with the menu that had it, for those who work by keyboard. */
export function ButtonMenu({ placement, children, ...menu }: ButtonMenuProps) {
  const opener = useRef<Element>(null);

  function onOpenChange(opens: boolean): void {
    const { activeElement } = document;
    if (opens) opener.current = activeElement;
    else if (activeElement?.closest('[role=menu]') && opener.current instanceof HTMLElement) opener.current.focus();
  }

  return (
    <Dropdown
      trigger={['click']}
      placement={placement}
      autoFocus
      destroyOnHidden
      onOpenChange={onOpenChange}
      menu={{ ...menu, onClick: endKeyStroke }}
    >
      {children}
    </Dropdown>
  );
}
