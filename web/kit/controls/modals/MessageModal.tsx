import { Modal } from 'antd';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { AnswerButtons, type AnswerProps } from './AnswerButtons';
import { DIALOG_MANNERS } from './dialogManners';
import { MessageBody, type MessageProps } from './MessageBody';
import { getMacLook } from './macLook';
import { useSecondTapIgnored } from './secondTap';
import type { TipKind } from './TipIcon';

export interface MessageModalProps extends MessageProps, AnswerProps, TesterIdProps {
  isModalVisible?: boolean;
  width?: number | string;
  /** Called by the close icon and the mask. By default these cancel. */
  handleClose?: () => void;
  isHideFooter?: boolean;
  showIconType?: TipKind;
  className?: string;
  isMaskClosable?: boolean;
  /** Whether the dialog can be closed without an answer. With a title it always can. */
  closable?: boolean;
  isConfirmDisabled?: boolean;
  destroyOnClose?: boolean;
}

/** A question or a notice, which is shown for as long as the page draws it. */
export function MessageModal(props: MessageModalProps) {
  const { title, width = DIALOG_MANNERS.width, className = 'modal-component', closable = true } = props;
  const isClosable = Boolean(title) || closable;
  const secondTapIgnored = useSecondTapIgnored(props.isModalVisible);
  return (
    <Modal
      wrapProps={secondTapIgnored}
      {...DIALOG_MANNERS}
      {...(isClosable && getMacLook())}
      open={props.isModalVisible}
      title={title}
      width={width}
      closable={isClosable}
      destroyOnHidden={props.destroyOnClose}
      mask={{ closable: props.isMaskClosable ?? false }}
      // The mask has no width, so that the show stays in full view behind the question.
      styles={{ mask: { width: 0 } }}
      wrapClassName={joinClasses('modal-component fenn-modal-content', className)}
      onCancel={() => (props.handleClose ?? props.handleCancel)?.()}
      data-tester-id={props['data-tester-id']}
    >
      <MessageBody icon={props.showIconType} tips={props.tips} descColorW={props.descColorW} content={props.content} />
      {!props.isHideFooter && (
        <AnswerButtons
          {...props}
          cancelButton={{ id: 'deleteModal-cancel', className: 'sub-btn' }}
          okButton={{ id: 'deleteModal-ok', disabled: props.isConfirmDisabled }}
        />
      )}
    </Modal>
  );
}
