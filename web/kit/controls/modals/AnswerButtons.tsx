/*
 * Draws the footer of a dialog, with an optional cancel button before the primary one. The fixed
 * props follow the spread ones, so a caller's button props cannot replace the click handlers, and
 * these call `handleOk` and `handleCancel` without the mouse event.
 */
import { useKitMessage } from '../../config/useKitMessage';
import { KitButton, type KitButtonProps } from '../buttonAndCollapse';
import { joinClasses } from '../joinClasses';

export interface AnswerProps {
  /** The text of the button, as a message id or translated already. */
  confirmText?: string;
  cancelText?: string;
  isHideCancel?: boolean;
  /**
   * Marks only the confirming button as busy. The cancel button can still be pressed.
   */
  loading?: boolean;
  handleOk?: () => void;
  handleCancel?: () => void;
}

/**
 * The button props carry what differs between dialogs, such as the tester ids and second-tap
 * handlers of `ConfirmModalContent`.
 */
interface AnswerButtonsProps extends AnswerProps {
  okButton: KitButtonProps;
  cancelButton: KitButtonProps;
}

export function AnswerButtons(props: AnswerButtonsProps) {
  const { confirmText = 'common-action-confirm', cancelText = 'common-action-cancel', okButton, cancelButton } = props;
  const formatMessage = useKitMessage();
  return (
    <div className="ant-modal-footer">
      {!props.isHideCancel && (
        <KitButton
          {...cancelButton}
          className={joinClasses('ant-modal-cancel-btn', cancelButton.className)}
          onClick={() => props.handleCancel?.()}
        >
          {formatMessage(cancelText)}
        </KitButton>
      )}
      <KitButton
        {...okButton}
        type="primary"
        className="ant-modal-ok-btn"
        loading={props.loading}
        onClick={() => props.handleOk?.()}
      >
        {formatMessage(confirmText)}
      </KitButton>
    </div>
  );
}
