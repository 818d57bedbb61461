import { Alert } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { KitModal } from '../../../kit/controls/modals';
import type { MessageId } from '../../foundation/messages/lookup';
import { toast } from '../../../kit/toast/toast';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { Failure } from '../client/serviceReply';
import { describeRefusal } from './tellRefusal';
import './actionDialog.css';

export interface ActionDialogProps {
  titleId: MessageId;
  okId?: MessageId;
  isDangerous?: boolean;
  widthPx?: number;
  /** Why it cannot be done yet. */
  obstacle?: string;
  act(): Promise<Failure | undefined> | undefined;
  explain?(failure: Failure): string;
  /** The owner then stops drawing it. */
  onClose(): void;
  /** The function is for a field's Enter key. */
  children: ReactNode | ((submit: () => void) => ReactNode);
}

/** Closes when its action has worked. After a refusal it stays, with the reason and with what was entered. */
export function ActionDialog(props: ActionDialogProps) {
  const { okId = 'common-action-confirm', widthPx = 420, obstacle, explain = describeRefusal, children } = props;
  const formatMessage = useFormatMessage();
  const title = formatMessage({ id: props.titleId });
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
    if (isWaiting || obstacle) return;
    setWaiting(true);
    setReason(undefined);
    const failure = await props.act();
    setWaiting(false);
    // The operator need not wait for a silent device, but must still hear how it ended.
    if (!isShown.current) {
      if (failure) toast.error(`${title}: ${explain(failure)}`);
    } else if (failure) setReason(explain(failure));
    else props.onClose();
  }

  return (
    <KitModal
      open
      centered
      className="action-dialog"
      width={widthPx}
      title={title}
      mask={{ closable: false }}
      okText={formatMessage({ id: okId })}
      okButtonProps={{ danger: props.isDangerous, loading: isWaiting, disabled: Boolean(obstacle), title: obstacle }}
      // What was sent cannot be called back.
      cancelText={formatMessage({ id: isWaiting ? 'common-operation-close' : 'common-action-cancel' })}
      onOk={submit}
      onCancel={props.onClose}
    >
      {typeof children === 'function' ? children(submit) : children}
      {reason && <Alert type="error" showIcon title={reason} />}
    </KitModal>
  );
}
