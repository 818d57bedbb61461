import { Dropdown, type DropdownProps, type MenuProps } from 'antd';
import type { ReactElement } from 'react';

interface ButtonMenuProps extends Pick<MenuProps, 'items' | 'selectedKeys' | 'className'> {
  placement?: DropdownProps['placement'];
  /** The button that opens the menu. */
  children: ReactElement;
}

/** Stops the Enter key that chooses an entry, which would also press a button of the dialog that the entry opens. */
const endKeyStroke: MenuProps['onClick'] = ({ domEvent }) => domEvent.preventDefault();

export function ButtonMenu({ placement, children, ...menu }: ButtonMenuProps) {
  return (
    <Dropdown
      trigger={['click']}
      placement={placement}
      autoFocus
      destroyOnHidden
      menu={{ ...menu, onClick: endKeyStroke }}
    >
      {children}
    </Dropdown>
  );
}
