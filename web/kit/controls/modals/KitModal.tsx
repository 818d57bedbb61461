import { Modal, type ModalProps } from 'antd';
import { type MouseEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { useKitSize } from '../../config/componentConfig';
import { KitIcon } from '../iconFont';
import type { TesterIdProps } from '../testerId';
import { useSecondTapIgnored } from './secondTap';
import './modals.css';

export interface KitModalProps extends Omit<ModalProps, 'onOk'>, TesterIdProps {
  /** Called by the OK button. While a promise that it has returned is pending, further clicks do nothing. */
  onOk?: (event: MouseEvent<HTMLButtonElement>) => unknown;
}

const FIRST_FIELD = '.ant-modal-body :is(input, textarea):not([type=file], [type=radio]:not(:checked), :disabled)';

/**
 * Puts the focus into the first field when a dialog opens, unless another part of it has asked for the focus. The
 * framework would put it on the close mark, where Enter closes the dialog.
 */
function FirstFocus({ panel }: { panel: RefObject<HTMLElement | null> }) {
  useEffect(() => {
    if (panel.current?.contains(document.activeElement)) return;
    panel.current?.querySelector<HTMLElement>(FIRST_FIELD)?.focus();
  }, [panel]);
  return null;
}

export function KitModal({
  children,
  onOk,
  okButtonProps,
  cancelButtonProps,
  closeIcon = <KitIcon type="icon-close-line1" />,
  ...rest
}: KitModalProps) {
  const size = useKitSize(okButtonProps?.size ?? cancelButtonProps?.size);
  // The guard against a second click. Each opening has its own, so that a call left over from the last has no effect.
  const guardRef = useRef({ open: rest.open, isBusy: false });
  useEffect(() => {
    guardRef.current = { open: rest.open, isBusy: false };
  }, [rest.open]);

  const [opener] = useState(() => document.activeElement);
  useEffect(
    () => () => {
      // The focus goes back to where the dialog was opened, for those who work by keyboard. The framework sees to that
      // only when a dialog fades out, not when its owner stops drawing it.
      const isLost = guardRef.current.open && document.activeElement === document.body;
      if (isLost && opener instanceof HTMLElement) opener.focus();
    },
    [opener],
  );

  async function confirmOnce(event: MouseEvent<HTMLButtonElement>): Promise<void> {
    const guard = guardRef.current;
    // The buttons of a dialog that fades out are still there.
    if (guard.isBusy || !guard.open) return;
    guard.isBusy = true;
    try {
      await onOk?.(event);
    } finally {
      guard.isBusy = false;
    }
  }

  const secondTapIgnored = useSecondTapIgnored(rest.open);
  const panel = useRef<HTMLDivElement>(null);
  return (
    <Modal
      {...rest}
      panelRef={panel}
      wrapProps={secondTapIgnored}
      closeIcon={closeIcon}
      okButtonProps={{ ...okButtonProps, size }}
      cancelButtonProps={{ ...cancelButtonProps, size }}
      onOk={confirmOnce}
    >
      {children}
      <FirstFocus panel={panel} />
    </Modal>
  );
}
