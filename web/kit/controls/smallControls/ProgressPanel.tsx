/*
 * Shows a running job as a text, a percentage and a bar, and turns into a failure notice once
 * either failure text is given. The panel keeps no state: the caller passes progress and failure
 * in, and hears of the button through one callback.
 */
import { Progress } from 'antd';
import type { ReactNode } from 'react';
import { useKitMessage } from '../../config/useKitMessage';
import { KitButton } from '../buttonAndCollapse';
import { KitIcon } from '../iconFont';
import type { TesterIdProps } from '../testerId';
import './progressPanel.css';

export interface ProgressPanelProps extends TesterIdProps {
  /** What is being done. */
  tipTxt?: string;
  /**
   * Missing and NaN count as 0, and the rest is held within 0 to 100: 99.9 shows as 99, 120 as
   * 100.
   */
  percent?: number;
  /** What failed, and why. */
  failText?: ReactNode;
  errorMessage?: ReactNode;
  /**
   * This hides the button after a failure too.
   */
  isHideCloseBtn?: boolean;
  /**
   * Called without arguments both to cancel a running job and to close a failed one, so the caller
   * must know which state it passed in.
   */
  onCancel?: () => void;
}

const COMPLETE_PERCENT = 100;

export function ProgressPanel({
  tipTxt,
  percent,
  failText,
  errorMessage,
  isHideCloseBtn,
  onCancel,
  ...rest
}: ProgressPanelProps) {
  const formatMessage = useKitMessage();
  // One of the two texts is enough. This also switches the button's label from cancel to close.
  const hasFailed = Boolean(failText || errorMessage);
  // The progress is rounded down: 100 stands only for a job that is complete.
  const shownPercent = Math.min(Math.max(Math.floor(percent || 0), 0), COMPLETE_PERCENT);
  return (
    <div className="fenn-progress-panel" data-tester-id={rest['data-tester-id']}>
      <div className="fenn-progress-state">
        <span role="status" title={tipTxt}>
          {tipTxt}
        </span>
        <span>{shownPercent} %</span>
        {!isHideCloseBtn && (
          <KitButton
            type="text"
            size="small"
            icon={<KitIcon type="icon-close-line" />}
            aria-label={formatMessage(hasFailed ? 'control.close' : 'common-action-cancel')}
            onClick={() => onCancel?.()}
          />
        )}
      </div>
      <Progress
        percent={shownPercent}
        status={hasFailed ? 'exception' : undefined}
        showInfo={false}
        size="small"
        aria-label={tipTxt}
      />
      {hasFailed && (
        <div role="alert" className="fenn-progress-failure">
          <KitIcon type="icon-close-circle-fill" />
          <div>
            <div>{failText}</div>
            <div>{errorMessage}</div>
          </div>
        </div>
      )}
    </div>
  );
}
