import type { ReactNode } from 'react';
import { joinClasses } from '../../../../kit/controls/joinClasses';

export interface LogoFile {
  file: { name: string };
  /** The address or the data of the picture. */
  base64: string;
  checked: boolean;
}

interface LogoFileItemProps<Item extends LogoFile> {
  item: Item;
  className?: string;
  onClick(item: Item): void;
  /** Further remarks about the file. */
  children?: ReactNode;
}

/** A picture file in a list of files. */
export const LogoFileItem = <Item extends LogoFile>({
  item,
  className,
  onClick,
  children,
}: LogoFileItemProps<Item>) => (
  <button
    type="button"
    className={joinClasses('logo-item', item.checked && 'logo-item-selected', className)}
    aria-pressed={item.checked}
    onClick={() => onClick(item)}
  >
    <img className="logo-item-img" src={item.base64} alt="" width={104} height={64} />
    <span className="logo-item-txt ellipsis" title={item.file.name}>
      {item.file.name}
    </span>
    {children}
  </button>
);
