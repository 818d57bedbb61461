import { Alert } from 'antd';
import { useKitMessage } from '../config/useKitMessage';
import { KitButton } from '../controls/buttonAndCollapse';
import { KitIcon } from '../controls/iconFont';
import { CALIBRATION_LAST_STEP_INDEX } from './createCalibration';

const STEPS = Array.from({ length: CALIBRATION_LAST_STEP_INDEX + 1 }, (_, step) => step);

interface CalibrationStepsProps {
  currentCheckType: number;
  /** The name of the lever, where that is another one than on the desk. */
  currentCheckText?: string;
  /** The step that is due. Before the start there is none. */
  currentStep: number | undefined;
  TbarCheckFinish: boolean;
  /** Why the last check is not good. */
  fault?: string;
  checkBtnDisabled: boolean;
  handleStartCheck(): void;
  handleTbarPushCheck(): void;
}

/** The six steps in which the operator holds the lever at one end and the other, and says so. */
export function CalibrationSteps(props: CalibrationStepsProps) {
  const { currentCheckType, currentStep, TbarCheckFinish, fault, checkBtnDisabled } = props;
  const message = useKitMessage();
  const type = props.currentCheckText || message(`common-check-Sider-${currentCheckType}`);
  return (
    <div className="calibration-steps">
      <header>
        <KitButton type="primary" disabled={checkBtnDisabled} onClick={props.handleStartCheck}>
          {message('ect-start-check')}
        </KitButton>
        {fault && <Alert type="error" showIcon title={fault} />}
        {TbarCheckFinish && <Alert type="success" showIcon title={message('ect-finish-check')} />}
      </header>
      <ol>
        {STEPS.map((step) => {
          const isTop = step % 2 === 0;
          const isDone = currentStep !== undefined && step < currentStep;
          const isCurrent = step === currentStep;
          return (
            <li key={step} aria-current={isCurrent ? 'step' : undefined} data-done={isDone}>
              <KitIcon type={isTop ? 'icon-arrow-up-s-line' : 'icon-arrow-down-s-line'} />
              <span>
                {step + 1}. {message(isTop ? 'ect-tbar-push-top' : 'ect-tbar-push-bottom', { type })}
              </span>
              {isCurrent && (
                <KitButton type="primary" autoFocus onClick={props.handleTbarPushCheck}>
                  {message('ect-next-step')}
                </KitButton>
              )}
              {isDone && <KitButton disabled>{message('ect-finish')}</KitButton>}
            </li>
          );
        })}
      </ol>
    </div>
  );
}
