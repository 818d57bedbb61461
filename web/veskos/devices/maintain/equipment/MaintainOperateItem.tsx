import type { ComponentProps } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';

interface MaintainOperateItemProps extends Omit<ComponentProps<typeof KitButton>, 'icon' | 'type'> {
  disabled?: boolean;
  active?: boolean;
  /**
   * Is called for a click, also while the item looks disabled. The owner then says why it is, since a finger gets no
   * tooltip.
   */
  cb?(): void;
  text: string;
  icon: KitIconName;
}

/** The button for one thing that can be done with the ticked rows. */
export function MaintainOperateItem(props: MaintainOperateItemProps) {
  const { disabled = false, active = false, cb, text, icon, onClick, ...rest } = props;
  return (
    <KitButton
      {...rest}
      type={active ? 'primary' : 'default'}
      className={disabled ? 'looks-disabled' : undefined}
      aria-disabled={disabled}
      icon={<KitIcon type={icon} />}
      onClick={(event) => {
        onClick?.(event);
        cb?.();
      }}
    >
      {text}
    </KitButton>
  );
}
