import type { HTMLAttributes, KeyboardEvent, Ref } from 'react';
import { joinClasses } from '../../../kit/controls/joinClasses';
import './iconToolbarBtn.css';

export interface IconToolbarBtnProps extends Omit<HTMLAttributes<HTMLButtonElement>, 'onClick' | 'onKeyDown'> {
  ref?: Ref<HTMLButtonElement>;
  disabled?: boolean;
  onClick?(): void;
  /** Called for keys, also while the button is disabled. */
  onKeyDown?(event: KeyboardEvent<HTMLButtonElement>): void;
}

/** A button that shows only an icon, in the tool bars of the source list. Disabled it keeps its tooltip. */
export function IconToolbarBtn(props: IconToolbarBtnProps) {
  const { className, disabled = false, onClick, onKeyDown, children, ...others } = props;
  return (
    <button
      type="button"
      tabIndex={disabled ? -1 : 0}
      aria-disabled={disabled || undefined}
      className={joinClasses(
        'input-source-group-list__icon-btn',
        className,
        disabled && 'input-source-group-list__icon-btn--disabled',
      )}
      {...others}
      onClick={() => {
        if (!disabled) onClick?.();
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event);
        if (disabled || (event.key !== 'Enter' && event.key !== ' ')) return;
        // The key stops here, or the browser would click as well.
        event.preventDefault();
        onClick?.();
      }}
    >
      {children}
    </button>
  );
}
