import type { ReactNode } from 'react';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import './noSelection.css';

interface NoSelectionViewProps {
  message: string;
  icon?: KitIconName;
  /** What the operator can do about it. */
  children?: ReactNode;
}

/** A picture and one line of text in the place of what is not there. */
export function NoSelectionView({ message, icon = 'icon-shebeiicon', children }: NoSelectionViewProps) {
  return (
    <div className="no-selection">
      <KitIcon type={icon} strokeWidth={1.25} />
      <p>{message}</p>
      {children && <div className="ways-out">{children}</div>}
    </div>
  );
}
