import type { ComponentProps } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';

interface MaintainOperateItemProps extends Omit<ComponentProps<typeof KitButton>, 'icon' | 'type'> {
  disabled?: boolean;
  active?: boolean;
  /** Also called while the item looks disabled: a finger gets no tooltip, so the owner says why. */
  cb?(): void;
  text: string;
  icon: KitIconName;
}

/** One thing that can be done with the ticked rows. */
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
