import type { LucideIcon } from 'lucide-react';
import { KitButton, type KitButtonProps } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';

interface IconButtonProps extends Omit<KitButtonProps, 'icon'> {
  icon: KitIconName | LucideIcon;
  label: string;
}

/** A button with an icon. Its tooltip is its label, unless a `title` gives the reason why it is disabled. */
export function IconButton({ icon: Icon, label, title = label, ...rest }: IconButtonProps) {
  const icon = typeof Icon === 'string' ? <KitIcon type={Icon} /> : <Icon size={16} aria-hidden />;
  return <KitButton type="text" icon={icon} aria-label={label} title={title} {...rest} />;
}
