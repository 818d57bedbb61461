import { KitModal } from '../../../../kit/controls/modals';
import { colon } from '../../../foundation/messages/colon';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';

export interface TestVerdict {
  test: ProductionTest;
  isPassed: boolean;
  reason?: string;
}

interface ResultQuestionProps extends TestVerdict {
  onContinue(): void;
  onAgain(): void;
}

/** Asks what comes after a result: the next test, or the same one again. Only its two buttons answer it. */
export function ResultQuestion({ test, isPassed, reason, onContinue, onAgain }: ResultQuestionProps) {
  const format = useProductionText();
  const { titleId = 'production-modal-title-result-abnormal', againId } = (!isPassed && test.failure) || {};
  return (
    <KitModal
      open
      centered
      className="action-dialog"
      width={420}
      closable={false}
      keyboard={false}
      mask={{ closable: false }}
      title={format({ id: isPassed ? 'production-modal-title-result-normal' : titleId })}
      okText={format({ id: 'production-modal-confirm-continue' })}
      cancelText={format({ id: againId ?? 'production-operation-restart' })}
      onOk={onContinue}
      onCancel={onAgain}
    >
      {isPassed ? (
        <p>
          {format({ id: test.titleId })}:{' '}
          {format({ id: test.tips?.passId ?? test.passId ?? 'production-test-result-pass' })}
        </p>
      ) : (
        <>
          <p>
            {format({ id: 'production-modal-tips-unusual' })}
            {colon()}
            {format({ id: test.titleId })}
          </p>
          {reason && <p>{reason}</p>}
          {test.failure && <p>{format({ id: 'production-device-check-confirm-continue' })}</p>}
        </>
      )}
    </KitModal>
  );
}
