import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses';
import { TipIcon, type TipKind } from './TipIcon';
import './modals.css';

export interface MessageProps {
  title?: ReactNode;
  tips?: ReactNode;
  /** The class of the tips. */
  descColorW?: string;
  content?: ReactNode;
}

export function MessageBody({
  title,
  tips,
  descColorW,
  content,
  icon,
  className,
}: MessageProps & { icon?: TipKind; className?: string }) {
  return (
    <div className={joinClasses('modal-content', className)}>
      {title && <div className="modal-content-title">{title}</div>}
      {icon && <TipIcon kind={icon} />}
      {tips && (
        // The text is an alert, because most of these dialogs have no title that a screen reader could announce.
        <span role="alert" className={joinClasses('modal-content-desc', descColorW)}>
          {tips}
        </span>
      )}
      {content && <div className="modal-content-content">{content}</div>}
    </div>
  );
}
