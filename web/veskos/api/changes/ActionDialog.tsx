import { Alert } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { KitModal } from '../../../kit/controls/modals';
import type { MessageId } from '../../foundation/messages/lookup';
import { toast } from '../../foundation/stores/toast';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { Failure } from '../client/serviceReply';
import { describeRefusal } from './tellRefusal';
import './actionDialog.css';

export interface ActionDialogProps {
  titleId: MessageId;
  okId?: MessageId;
  isDangerous?: boolean;
  widthPx?: number;
  /** Why the action cannot be carried out yet. The button is disabled while there is an obstacle. */
  obstacle?: string;
  /** Carries out the action. Gives the failure, or nothing when the action has worked. */
  act(): Promise<Failure | undefined> | undefined;
  explain?(failure: Failure): string;
  /** The dialog wants to close. Its owner then stops drawing it. */
  onClose(): void;
  /** The content. Given as a function it gets `submit`, for a field's Enter key. */
  children: ReactNode | ((submit: () => void) => ReactNode);
}

/**
 * A dialog for one action. It closes when the action has worked. After a refusal it stays open, with the reason and
 * with what was entered.
 */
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
      // The focus returns to where the dialog was opened, so that an operator can go on by keyboard.
      if (opener instanceof HTMLElement && document.activeElement === document.body) opener.focus();
    };
  }, [opener]);

  async function submit(): Promise<void> {
    if (isWaiting || obstacle) return;
    setWaiting(true);
    setReason(undefined);
    const failure = await props.act();
    setWaiting(false);
    // The operator may close the dialog without waiting for a silent device, but must still hear of a failure.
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
      // A request that was sent cannot be called back, so the button then closes the dialog and cancels nothing.
      cancelText={formatMessage({ id: isWaiting ? 'common-operation-close' : 'common-action-cancel' })}
      onOk={submit}
      onCancel={props.onClose}
    >
      {typeof children === 'function' ? children(submit) : children}
      {reason && <Alert type="error" showIcon title={reason} />}
    </KitModal>
  );
}
