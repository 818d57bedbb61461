/*
 * Lays out a label with an optional icon, a value and further content below, and makes either the
 * label or the whole line a button when labelOnClick is given. Other attributes go to the outer
 * element.
 */
import type { HTMLAttributes, ReactNode } from 'react';
import { joinClasses } from '../../kit/controls/joinClasses';
import './baseDescItem.css';

export interface BaseDescItemProps extends HTMLAttributes<HTMLDivElement> {
  label: ReactNode;
  value?: ReactNode;
  leftIcon?: ReactNode;
  rightIcon?: ReactNode;
  /** What stands below the name and the fact. */
  children?: ReactNode;
  labelOnClick?(): void;
  /** Whether a press beside the label counts as well. */
  isAllClick?: boolean;
}

/** Shows a fact beside its name. */
export function BaseDescItem(props: BaseDescItemProps) {
  const { label, value, leftIcon, rightIcon, children, className, labelOnClick, isAllClick = false, ...outer } = props;
  // This runs once for the line and once for the label, with opposite flags. At most one of them
  // becomes a button, so a button never lies within another.
  const toPart = (isPressed: boolean, partClass: string, content: ReactNode) =>
    labelOnClick && isPressed ? (
      <button type="button" className={partClass} onClick={labelOnClick}>
        {content}
      </button>
    ) : (
      <div className={partClass}>{content}</div>
    );
  const name = (
    <>
      {leftIcon}
      {label}
    </>
  );
  return (
    <div {...outer} className={joinClasses('base-desc-item', className)}>
      {toPart(
        isAllClick,
        'line',
        <>
          {toPart(!isAllClick, 'label', name)}
          <div className="value">
            {value}
            {rightIcon}
          </div>
        </>,
      )}
      {children}
    </div>
  );
}
