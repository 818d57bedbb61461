import { KitActionDialog, type KitActionDialogProps } from '../../../kit/controls/modals';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { Failure } from '../client/serviceReply';
import { lasting } from '../stores/terms';
import { describeRefusal } from './tellRefusal';

type KitProps = Omit<KitActionDialogProps, 'title' | 'okText' | 'cancelText' | 'closeText' | 'act'>;

export interface ActionDialogProps extends KitProps {
  titleId: MessageId;
  okId?: MessageId;
  /** The text of the button that cancels. A question has Yes and No. */
  cancelId?: MessageId;
  /** Gives what has failed, or the reason in the operator's words. */
  act(): Promise<Failure | string | undefined> | undefined;
  explain?(failure: Failure): string;
}

/** The kit's action dialog in the words of the console, for an action that a device may refuse. */
export function ActionDialog(props: ActionDialogProps) {
  const { titleId, okId = 'common-action-confirm', cancelId = 'common-action-cancel', ...rest } = props;
  const { act, explain = describeRefusal, ...others } = rest;
  const formatMessage = useFormatMessage();
  async function actAndExplain(): Promise<string | undefined> {
    const isOpen = lasting();
    const failure = await act();
    if (typeof failure !== 'object') return failure;
    // After the end of its project even a change that was made counts as cancelled, and concerns nobody any more.
    return failure.code === ReplyCode.cancelled && !isOpen() ? undefined : explain(failure);
  }
  return (
    <KitActionDialog
      {...others}
      title={formatMessage({ id: titleId })}
      okText={formatMessage({ id: okId })}
      cancelText={formatMessage({ id: cancelId })}
      closeText={formatMessage({ id: 'common-operation-close' })}
      act={actAndExplain}
    />
  );
}
