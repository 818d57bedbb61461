import { Progress } from 'antd';
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { joinClasses } from '../../../kit/controls/joinClasses';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SvgIcon } from '../../foundation/ui/SvgIcon';
import './loading.css';

const DETAILS_ROUTE = '/device-upgrade';
const BAR_WIDTH_PX = 480;
/** The least percentage that is drawn, since the bar's round end alone is as wide as this. */
const LEAST_PERCENT = 7;

interface LogExportProgress {
  progress?: number;
  /** Whether this is the desk's own panel, which has no page with details. */
  isPanelLogexport?: boolean;
  tips?: MessageId | '';
  onClickDetail?(): void;
}

/** Covers the page while the logs are exported. */
export function LogExportProgressOverlay({
  progress = 0,
  isPanelLogexport = false,
  tips = 'log-exporting-tips',
  onClickDetail,
}: LogExportProgress) {
  const formatMessage = useFormatMessage();
  return (
    <ProgressPane
      percent={progress}
      tip={tips}
      picture={<SvgIcon src="udisk-model-logexport" width={120} height={120} />}
      text={formatMessage({ id: tips || 'log-exporting-tips' })}
      hasDetails={!isPanelLogexport}
      onClickDetail={onClickDetail}
    />
  );
}

interface LongOperation {
  percent?: number;
  imgSrc?: string;
  /** What is going on, in the operator's language. */
  progressTips?: string;
  detailBtn?: boolean;
}

/** Covers the page during any other long operation, such as an upgrade. */
export const ProgressOverlay = ({ percent = 0, imgSrc = '', progressTips = '', detailBtn = false }: LongOperation) => (
  <ProgressPane
    percent={percent}
    tip={progressTips}
    picture={imgSrc && <img src={imgSrc} alt="" />}
    text={progressTips}
    hasDetails={detailBtn}
  />
);

interface ProgressPaneProps {
  percent: number;
  tip: string;
  picture: ReactNode;
  text: string;
  hasDetails: boolean;
  onClickDetail?(): void;
}

function ProgressPane({ percent, tip, picture, text, hasDetails, onClickDetail }: ProgressPaneProps) {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  // The number follows the end of the filled part.
  const shiftPx = (BAR_WIDTH_PX * (percent - LEAST_PERCENT)) / (100 - LEAST_PERCENT) + 8;
  return (
    <div className={joinClasses('progress-overlay', tip === 'log-exporting' && 'at-bottom')} role="status">
      {picture}
      <div className="progress-line" style={{ width: BAR_WIDTH_PX }}>
        <Progress percent={percent} showInfo={false} size={{ height: 20 }} status="normal" aria-label={text} />
        <span style={{ transform: `translateX(${shiftPx}px)` }}>{percent}%</span>
      </div>
      {text && <p>{text}</p>}
      {hasDetails && (
        <KitButton onClick={onClickDetail ?? (() => void navigate(DETAILS_ROUTE))}>
          {formatMessage({ id: 'device-detail' })}
        </KitButton>
      )}
    </div>
  );
}
