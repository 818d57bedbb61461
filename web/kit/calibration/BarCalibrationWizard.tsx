import { type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { useStore } from 'zustand';
import { useKitMessage } from '../config/useKitMessage';
import { MessageModal } from '../controls/modals';
import { FoldingSection } from '../form/SettingSection';
import { colon } from '../locale/colon';
import { CalibrationSteps } from './CalibrationSteps';
import { type CalibratedDesk, type CalibrationNotice, type CheckedLever, createCalibration } from './createCalibration';
import { LeverView } from './LeverView';
import { SensitivitySlider } from './SensitivitySlider';
import './calibration.css';

export interface CalibrationHandle {
  /** Tells the operator that something has to wait because a check runs. */
  showConfirmModal(): void;
}

interface BarCalibrationWizardProps {
  desk: CalibratedDesk;
  levers: readonly CheckedLever[];
  onCheckStateChange?(isChecking: boolean): void;
  ref?: Ref<CalibrationHandle>;
}

/** Shows how a desk reads its levers, sets how sensitive they are, and calibrates them. It serves one desk only. */
export function BarCalibrationWizard({ desk, levers, onCheckStateChange, ref }: BarCalibrationWizardProps) {
  const message = useKitMessage();
  const [calibration] = useState(() => createCalibration(desk, onCheckStateChange, levers[0]?.key));
  const { store, choose, setSensitivity, start, takeStep, tell } = calibration;
  const { lever, sensitivity, step, isChecking, isFinished, notice, fault, ...picture } = useStore(store);
  useEffect(() => {
    const close = calibration.open();
    // The levers work again when the window closes in the middle of a check.
    window.addEventListener('pagehide', close);
    return () => {
      window.removeEventListener('pagehide', close);
      close();
    };
  }, [calibration]);
  useImperativeHandle(ref, () => ({ showConfirmModal: () => tell('inProgress') }), [tell]);

  const describe = (told: CalibrationNotice) =>
    typeof told === 'object'
      ? `${message('common-check-management')}${colon()}${told.failure}`
      : message(told === 'abnormal' ? 'tbar-calibration-abnormal' : 'ect-start-check-isEnd');
  const hide = () => tell(undefined);

  return (
    <div className="bar-calibration">
      <FoldingSection titleId="common-check-type">
        <LeverView
          {...picture}
          isSupportTypeSelect={levers.length > 1}
          dropDownItems={levers}
          currentCheckType={lever}
          onChangeCheckType={choose}
        />
      </FoldingSection>
      <FoldingSection titleId="common-check-sensitivity">
        <SensitivitySlider
          title={message(`common-check-Sider-${lever}`)}
          level={sensitivity}
          disabled={isChecking}
          onChange={setSensitivity}
        />
      </FoldingSection>
      <FoldingSection titleId="common-check-management">
        <CalibrationSteps
          currentCheckType={lever}
          currentStep={step}
          TbarCheckFinish={isFinished}
          fault={fault && describe(fault)}
          checkBtnDisabled={isChecking}
          handleStartCheck={start}
          handleTbarPushCheck={takeStep}
        />
      </FoldingSection>
      {notice && (
        <MessageModal
          isModalVisible
          isHideCancel
          showIconType={notice === 'inProgress' ? 'warningTips' : 'failTips'}
          tips={describe(notice)}
          confirmText={notice === 'inProgress' ? 'common-action-confirm' : 'common-action-got-it'}
          handleOk={hide}
          handleClose={hide}
        />
      )}
    </div>
  );
}
