import type { MenuProps } from 'antd';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { PopupMenu } from '../../../foundation/ui/PopupMenu';
import { useProductionText } from '../runner/productionText';

interface ProductionSettingsMenuProps {
  /** Whether the header allows settings now. */
  isAllowed: boolean;
  items: NonNullable<MenuProps['items']>;
}

/** The drop-down with what can be set. Without an entry nothing is drawn in its place. */
export function ProductionSettingsMenu({ isAllowed, items }: ProductionSettingsMenuProps) {
  const format = useProductionText();
  if (!isAllowed || items.length === 0) return null;
  return (
    <PopupMenu items={items}>
      <KitButton type="link" data-command="settings">
        {format({ id: 'production.layout.settings' })}
      </KitButton>
    </PopupMenu>
  );
}
