import type { ReactNode } from 'react';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import './noSelection.css';

interface NoSelectionViewProps {
  message: string;
  icon?: KitIconName;
  /** The actions that the operator can take to change this. */
  children?: ReactNode;
}

/** A picture and a line of text, shown when nothing is selected or the content is missing. */
export function NoSelectionView({ message, icon = 'icon-shebeiicon', children }: NoSelectionViewProps) {
  return (
    <div className="no-selection">
      <KitIcon type={icon} strokeWidth={1.25} />
      <p>{message}</p>
      {children && <div className="ways-out">{children}</div>}
    </div>
  );
}
