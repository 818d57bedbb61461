import { Alert } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { colon } from '../../locale/colon';
import { toast } from '../../toast/toast';
import { KitModal } from './KitModal';
import { TipIcon, type TipKind } from './TipIcon';
import './actionDialog.css';

export interface KitActionDialogProps {
  title: string;
  okText: string;
  cancelText: string;
  /** The text that replaces `cancelText` while the action runs, since what was sent cannot be called back. */
  closeText: string;
  isDangerous?: boolean;
  /** A mark before the title. The dialog then has no close mark, and is left by its buttons alone. */
  tip?: TipKind;
  widthPx?: number;
  /** Why the action cannot be done yet. */
  obstacle?: string;
  /** Looks at what was entered and marks what is wrong. While it gives false, nothing is done. */
  review?(): boolean;
  /** Whether Escape does nothing, for a form that took some typing. */
  ignoresEscape?: boolean;
  /** Does what the dialog is for. Gives the reason when that did not work. */
  act(): Promise<string | undefined>;
  /** Called when the dialog is over. The owner then stops drawing it. */
  onClose(): void;
  /** The content, or a function that draws it. The function gets `submit`, for the Enter key of a field. */
  children: ReactNode | ((submit: () => void) => ReactNode);
}

/** Gives the reason of an action that has broken off, such as one whose result could not be stored on a full disk. */
function describeError(error: unknown): string {
  console.error('[KitActionDialog] the action has broken off', error);
  return error instanceof Error ? error.message : String(error);
}

/** A dialog that closes when its action has worked. After a refusal it keeps what was entered, and shows the reason. */
export function KitActionDialog(props: KitActionDialogProps) {
  const { title, widthPx = 420, obstacle, tip, children } = props;
  const [isWaiting, setWaiting] = useState(false);
  const [reason, setReason] = useState<string>();
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  async function submit(): Promise<void> {
    if (isWaiting || obstacle || props.review?.() === false) return;
    setWaiting(true);
    setReason(undefined);
    const refusal = await props.act().catch(describeError);
    setWaiting(false);
    // The operator may have closed the dialog of a silent device, but must still hear how it ended.
    if (!isShown.current) {
      if (refusal !== undefined) toast.error(`${title}${colon()}${refusal}`);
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
