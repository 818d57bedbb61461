import type { ReactNode } from 'react';
import { KitIcon } from '../iconFont';

type AllowClear = boolean | { clearIcon?: ReactNode };

export const REMOVE_ICON = <KitIcon type="icon-close-line" />;
export const ARROW_ICON = <KitIcon type="icon-arrow-down-s-line" className="select-suffix-icon" />;

/** The `allowClear` property of a ready-made control, with the kit's icon unless the caller has one. */
export function withClearIcon(
  allowClear: AllowClear | undefined,
  clearIcon: ReactNode = <KitIcon type="icon-close-circle-fill" />,
) {
  return allowClear === true ? { clearIcon } : allowClear && { clearIcon, ...allowClear };
}
