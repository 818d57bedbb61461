import { useRef } from 'react';
import { AnswerButtons, type AnswerProps } from './AnswerButtons';
import { MessageBody, type MessageProps } from './MessageBody';
import { useSecondTapIgnored } from './secondTap';

export interface ConfirmModalContentProps extends MessageProps, AnswerProps {
  showInfoIcon?: boolean;
  /** Closes the dialog. */
  resolve: () => void;
}

export function ConfirmModalContent({ showInfoIcon, resolve, ...props }: ConfirmModalContentProps) {
  // Whether a button was pressed. They can still be reached while the dialog fades out, and must not answer twice.
  const isAnswered = useRef(false);

  const secondTapIgnored = useSecondTapIgnored(true);

  function answer(handler?: () => void): void {
    if (isAnswered.current) return;
    handler?.();
    isAnswered.current = true;
    resolve();
  }

  return (
    <>
      <MessageBody {...props} icon={showInfoIcon ? 'infoTips' : undefined} className="base-modal-content" />
      <AnswerButtons
        {...props}
        handleOk={() => answer(props.handleOk)}
        handleCancel={() => answer(props.handleCancel)}
        cancelButton={{ ...secondTapIgnored, 'data-tester-id': 'KWWmR4T' }}
        okButton={{ ...secondTapIgnored, 'data-tester-id': 'QyRlGKY' }}
      />
    </>
  );
}
