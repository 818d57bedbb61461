/*
 * Turns the state of a device task into a short line: a marked outcome, or a spinning icon with a
 * percentage while it runs. The lookup gives a message id for a kind of task and its result. The
 * component does not call it but draws the text it is given, so its caller has to join the two.
 */
import { KitIcon } from '../../../../kit/controls/iconFont';
import { StateMark } from '../../../../kit/controls/smallControls';
import type { SubcardUpgradeProgress } from '../../../api/stores/deviceMaintain';
import { DeviceOperateResult, DeviceOperateType } from '../../../foundation/enums/tasks';
import type { MessageId } from '../../../foundation/messages/lookup';

type ResultTexts = Readonly<Partial<Record<number, MessageId>>>;

const { UPGRADING, SUCCESS, ERROR } = DeviceOperateResult;

/**
 * Also serves as the fallback for a kind of task without texts of its own, so it stands apart from
 * the table below.
 */
const RESTORE_TEXTS: ResultTexts = {
  [UPGRADING]: 'device-restoring',
  [SUCCESS]: 'device-restore-success',
  [ERROR]: 'device-restore-fail',
};

const TEXTS: Readonly<Partial<Record<DeviceOperateType, ResultTexts>>> = {
  [DeviceOperateType.RESTORE]: RESTORE_TEXTS,
  [DeviceOperateType.RESET]: {
    [UPGRADING]: 'device-resetting',
    [SUCCESS]: 'device-reset-success',
    [ERROR]: 'device-reset-fail',
  },
  [DeviceOperateType.UPGRADE]: {
    [UPGRADING]: 'device-upgrading',
    [SUCCESS]: 'device-upgrade-success',
    [ERROR]: 'device-upgrade-fail',
  },
  [DeviceOperateType.LOGEXPORT]: {
    [UPGRADING]: 'log-exporting',
    [SUCCESS]: 'log-export-success',
    [ERROR]: 'log-export-fail',
  },
};

/** Gives the text for the outcome of an operation, or for one that still runs. */
export const getOperateResultMessage = (type: DeviceOperateType, result: number): MessageId | undefined =>
  (TEXTS[type] ?? RESTORE_TEXTS)[result];

interface UpgradeProgressTextProps {
  upgradeInfo: Partial<Pick<SubcardUpgradeProgress, 'result' | 'rate'>>;
  resultDescription: string;
}

/** The text for the progress of an operation. */
export function UpgradeProgressText({ upgradeInfo, resultDescription }: UpgradeProgressTextProps) {
  // A task that has not told its rate yet is shown at 0%.
  const { result, rate = 0 } = upgradeInfo;
  if (result === SUCCESS) return <StateMark tone="good">{resultDescription}</StateMark>;
  if (result === ERROR) return <StateMark tone="error">{resultDescription}</StateMark>;
  // No result, or one outside the three known here, draws nothing.
  if (result !== UPGRADING) return null;
  return (
    <span className="running" role="status">
      <KitIcon type="icon-loader-4-line" className="spinning" />
      {resultDescription}({rate}%)
    </span>
  );
}
