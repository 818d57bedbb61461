import { KitButton, type KitButtonProps } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';

interface IconButtonProps extends Omit<KitButtonProps, 'icon'> {
  icon: KitIconName;
  label: string;
}

/** Its tooltip is its label, unless a `title` says why it is disabled. */
export function IconButton({ icon, label, title = label, ...rest }: IconButtonProps) {
  return <KitButton type="text" icon={<KitIcon type={icon} />} aria-label={label} title={title} {...rest} />;
}
