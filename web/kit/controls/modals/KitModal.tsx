import { Modal, type ModalProps } from 'antd';
import { type MouseEvent, useEffect, useRef } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import type { TesterIdProps } from '../testerId';
import './modals.css';

export interface KitModalProps extends Omit<ModalProps, 'onOk'>, TesterIdProps {
  /** While the promise that it returns is pending, further clicks on OK do nothing. */
  onOk?: (event: MouseEvent<HTMLButtonElement>) => unknown;
}

export function KitModal({
  onOk,
  okButtonProps,
  cancelButtonProps,
  closeIcon = <KitIcon type="icon-close-line1" />,
  ...rest
}: KitModalProps) {
  const size = useKitSize(okButtonProps?.size ?? cancelButtonProps?.size);
  // Each opening has a guard of its own, so that a call left over from the last one neither holds nor releases it.
  const guardRef = useRef({ open: rest.open, isBusy: false });
  useEffect(() => {
    guardRef.current = { open: rest.open, isBusy: false };
  }, [rest.open]);

  async function confirmOnce(event: MouseEvent<HTMLButtonElement>): Promise<void> {
    const guard = guardRef.current;
    // A dialog that fades out still has its buttons.
    if (guard.isBusy || !guard.open) return;
    guard.isBusy = true;
    try {
      await onOk?.(event);
    } finally {
      guard.isBusy = false;
    }
  }

  return (
    <Modal
      {...rest}
      closeIcon={closeIcon}
      okButtonProps={{ ...okButtonProps, size }}
      cancelButtonProps={{ ...cancelButtonProps, size }}
      onOk={confirmOnce}
    />
  );
}
