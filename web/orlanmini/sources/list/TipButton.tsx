import { Tooltip } from 'antd';
import type { ReactNode } from 'react';
import type { TesterIdProps } from '../../../kit/controls/testerId';
import { IconToolbarBtn } from './IconToolbarBtn';

interface TipButtonProps extends TesterIdProps {
  /** What a press does. */
  tip: string;
  /** What the button is called. */
  label: string;
  tooltipOverlayClassName: string;
  disabled: boolean;
  /** Whether a button that stays down is down. */
  isPressed?: boolean;
  onClick?(): void;
  children: ReactNode;
}

/** An icon button that says what it does. While it is disabled it says nothing. */
export function TipButton({ tip, label, tooltipOverlayClassName, isPressed, ...button }: TipButtonProps) {
  return (
    <Tooltip title={tip} classNames={{ root: tooltipOverlayClassName }} {...(button.disabled && { open: false })}>
      <IconToolbarBtn {...button} aria-label={label} aria-pressed={isPressed} />
    </Tooltip>
  );
}
