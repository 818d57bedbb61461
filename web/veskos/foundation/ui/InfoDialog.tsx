/*
 * Draws a modal with one focused button, so that Enter dismisses it at once.
 */
import type { ReactNode } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitModal } from '../../../kit/controls/modals';
import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';

interface InfoDialogProps {
  titleId: MessageId;
  widthPx?: number;
  /**
   * Called by the button and by the modal's own cancel alike. The modal is fixed to `open`, so it
   * stays in view until the owner stops rendering it.
   */
  onClose(): void;
  children: ReactNode;
}

/** A dialog that only informs, without a question. */
export function InfoDialog({ titleId, widthPx = 420, onClose, children }: InfoDialogProps) {
  const formatMessage = useFormatMessage();
  return (
    <KitModal
      open
      centered
      className="action-dialog"
      width={widthPx}
      title={formatMessage({ id: titleId })}
      footer={
        <KitButton type="primary" autoFocus onClick={onClose}>
          {formatMessage({ id: 'common-action-ok' })}
        </KitButton>
      }
      onCancel={onClose}
    >
      {children}
    </KitModal>
  );
}
