import { Alert } from 'antd';
import { type ReactNode, useState } from 'react';
import { KitModal } from '../../../../kit/controls/modals';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import type { MessageId } from '../../../foundation/messages/lookup';
import { toast } from '../../../foundation/stores/toast';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { closeDialog, openDialogAtom } from './openDialog';
import './dialogs.css';

interface ActionDialogProps {
  titleId: MessageId;
  okId?: MessageId;
  isDangerous?: boolean;
  widthPx?: number;
  /** Why it cannot be done yet. */
  obstacle?: string;
  act(): Promise<Failure | undefined> | undefined;
  explain?(failure: Failure): string;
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

  async function submit(): Promise<void> {
    if (isWaiting || obstacle) return;
    const own = openDialogAtom.get();
    setWaiting(true);
    setReason(undefined);
    const failure = await props.act();
    setWaiting(false);
    // The operator need not wait for a silent device, but must still hear how it ended.
    if (openDialogAtom.get() !== own) {
      if (failure) toast.error(`${title}: ${explain(failure)}`);
    } else if (failure) setReason(explain(failure));
    else closeDialog();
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
      onCancel={closeDialog}
    >
      {typeof children === 'function' ? children(submit) : children}
      {reason && <Alert type="error" showIcon title={reason} />}
    </KitModal>
  );
}
