/*
 * Wraps the antd alert so that it can always be closed, with the kit's own icon and a translated
 * label for the close button.
 */
import { Alert, type AlertProps } from 'antd';
import type { ReactNode } from 'react';
import { useKitMessage } from '../../config/useKitMessage';
import { KitIcon } from '../iconFont';
import type { TesterIdProps } from '../testerId';

export interface ClosableAlertProps extends Pick<AlertProps, 'type' | 'showIcon' | 'className'>, TesterIdProps {
  message: ReactNode;
  onClose?: () => void;
}

/** A note inside a panel that the operator can put away. */
export function ClosableAlert({ message, onClose, ...rest }: ClosableAlertProps) {
  const formatMessage = useKitMessage();
  // The spread comes after `showIcon`, so a caller can turn the icon off, but before the title and
  // `closable`.
  return (
    <Alert
      showIcon
      {...rest}
      title={message}
      closable={{
        closeIcon: <KitIcon type="icon-close-line" />,
        onClose,
        'aria-label': formatMessage('control.close'),
      }}
    />
  );
}
