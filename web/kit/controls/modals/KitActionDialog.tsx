import { Alert } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { toast } from '../../toast/toast';
import { KitModal } from './KitModal';
import { TipIcon, type TipKind } from './TipIcon';
import './actionDialog.css';

export interface KitActionDialogProps {
  title: string;
  okText: string;
  cancelText: string;
  /** In place of `cancelText` while the action runs: what was sent cannot be called back. */
  closeText: string;
  isDangerous?: boolean;
  /** A mark before the title. The dialog then has no close mark, and is left by its buttons alone. */
  tip?: TipKind;
  widthPx?: number;
  /** Why it cannot be done yet. */
  obstacle?: string;
  /** Looks at what was entered and marks what is wrong. While it gives false, nothing is done. */
  review?(): boolean;
  /** For a form that took some typing. */
  ignoresEscape?: boolean;
  /** Gives the reason when it did not work. */
  act(): Promise<string | undefined>;
  /** The owner then stops drawing it. */
  onClose(): void;
  /** The function is for a field's Enter key. */
  children: ReactNode | ((submit: () => void) => ReactNode);
}

/** Closes when its action has worked. After a refusal it stays, with the reason and with what was entered. */
export function KitActionDialog(props: KitActionDialogProps) {
  const { title, widthPx = 420, obstacle, tip, children } = props;
  const [isWaiting, setWaiting] = useState(false);
  const [reason, setReason] = useState<string>();
  const isShown = useRef(false);
  const [opener] = useState(() => document.activeElement);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
      // Who works by keyboard goes on where the dialog was opened.
      if (opener instanceof HTMLElement && document.activeElement === document.body) opener.focus();
    };
  }, [opener]);

  async function submit(): Promise<void> {
    if (isWaiting || obstacle || props.review?.() === false) return;
    setWaiting(true);
    setReason(undefined);
    const refusal = await props.act();
    setWaiting(false);
    // The operator need not wait for a silent device, but must still hear how it ended.
    if (!isShown.current) {
      if (refusal !== undefined) toast.error(`${title}: ${refusal}`);
    } else if (refusal !== undefined) setReason(refusal);
    else props.onClose();
  }

  return (
    <KitModal
      open
      centered
      className="action-dialog"
      width={widthPx}
      title={
        tip ? (
          <>
            <TipIcon kind={tip} /> {title}
          </>
        ) : (
          title
        )
      }
      closable={!tip}
      mask={{ closable: false }}
      keyboard={!tip && !props.ignoresEscape}
      okText={props.okText}
      okButtonProps={{ danger: props.isDangerous, loading: isWaiting, disabled: Boolean(obstacle), title: obstacle }}
      cancelText={isWaiting ? props.closeText : props.cancelText}
      onOk={submit}
      onCancel={props.onClose}
    >
      {typeof children === 'function' ? children(submit) : children}
      {reason && <Alert type="error" showIcon title={reason} />}
    </KitModal>
  );
}
