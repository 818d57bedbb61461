import { useEffect } from 'react';
import { MessageModal, type MessageModalProps } from '../../../kit/controls/modals';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type OutputQuestion, outputQuestionAtom } from '../mosaic/outputQuestion';

const MANNERS: Record<OutputQuestion['kind'], MessageModalProps> = {
  inUse: { showIconType: 'infoTips', confirmText: 'common-action-ok' },
  loss: { showIconType: 'infoTips', confirmText: 'common-action-ok' },
  screenType: { showIconType: 'infoTips', className: 'modal-replace-screen-type-tips', closable: false },
  blending: {
    className: 'modal-overlap-tips',
    closable: false,
    confirmText: 'common-action-yes',
    cancelText: 'common-action-no',
  },
};

/**
 * Asks before a change takes a connector from another screen or a picture from the audience, or changes the type or the
 * blending of a screen.
 */
export function OutputReplaceConfirm() {
  const formatMessage = useFormatMessage();
  const question = useAtomValue(outputQuestionAtom);
  // Leaving the page answers the question with no.
  useEffect(() => () => outputQuestionAtom.get()?.answer(false), []);
  if (!question) return null;

  const isAboutType = question.kind === 'screenType';
  return (
    <MessageModal
      key={question.text}
      isModalVisible
      {...MANNERS[question.kind]}
      tips={isAboutType ? formatMessage({ id: 'common-header-tips' }) : question.text}
      content={isAboutType && question.text}
      descColorW="color-w"
      handleOk={() => question.answer(true)}
      handleCancel={() => question.answer(false)}
    />
  );
}
