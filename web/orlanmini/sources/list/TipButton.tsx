import { Tooltip } from 'antd';
import type { ReactNode } from 'react';
import type { TesterIdProps } from '../../../kit/controls/testerId';
import { IconToolbarBtn } from './IconToolbarBtn';

interface TipButtonProps extends TesterIdProps {
  /** What a press on the button does. */
  tip: string;
  /** The name of the button. */
  label: string;
  tooltipOverlayClassName: string;
  disabled: boolean;
  /** Whether the button is down, if it is one that stays down. */
  isPressed?: boolean;
  onClick?(): void;
  children: ReactNode;
}

/** A button with an icon, and a tooltip that says what it does. While it is disabled the tooltip does not open. */
export function TipButton({ tip, label, tooltipOverlayClassName, isPressed, ...button }: TipButtonProps) {
  return (
    <Tooltip title={tip} classNames={{ root: tooltipOverlayClassName }} {...(button.disabled && { open: false })}>
      <IconToolbarBtn {...button} aria-label={label} aria-pressed={isPressed} />
    </Tooltip>
  );
}
