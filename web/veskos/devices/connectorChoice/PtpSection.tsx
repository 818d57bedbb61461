import { KitInputNumber } from '../../../kit/controls/numberInput';
import { CustomSwitch, StateMark, type Tone } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { OnOff } from '../../foundation/enums/screen';
import { PtpSyncStatus } from '../../foundation/enums/synchronisation';
import type { MessageId } from '../../foundation/messages/lookup';
import type { PtpGroup } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import './connectorChoice.css';

const STATUS: Readonly<Record<PtpSyncStatus, { tone: Tone; textId: MessageId }>> = {
  [PtpSyncStatus.closed]: { tone: 'quiet', textId: 'device-subcard-PTP-closed' },
  [PtpSyncStatus.Unlocked]: { tone: 'attention', textId: 'top-toolbar-unlocked' },
  [PtpSyncStatus.locked]: { tone: 'good', textId: 'top-toolbar-locked' },
};

/** Gives the status of a clock. A status that nobody knows is no lock, even while the clock is off. */
export function getPtpStatus(info: Pick<PtpGroup, 'syncEnable' | 'syncStatus'> | undefined): PtpSyncStatus {
  if (!info || !(info.syncStatus in STATUS)) return PtpSyncStatus.Unlocked;
  return info.syncEnable === OnOff.on ? info.syncStatus : PtpSyncStatus.closed;
}

interface PtpSectionProps {
  info: PtpGroup | undefined;
  /** The lowest and the highest domain. */
  limits: { min: number; max: number };
  /** The title that tells sections apart which stand together. */
  title?: string;
  /** The numbers of the OPT ports that the clock belongs to. */
  notes?: string;
  obstacle?: string;
  /** The warning that says what the state of the clock means for the picture. */
  warning?: string;
  /** Is given only what the operator has changed, since another console may have changed the rest unseen. */
  onChange(change: Partial<Pick<PtpGroup, 'syncEnable' | 'region'>>): void;
}

/** The section that says how a card follows the clock of the network. */
export function PtpSection({ info, limits, title = '', notes, obstacle, warning, onChange }: PtpSectionProps) {
  const formatMessage = useFormatMessage();
  const status = getPtpStatus(info);
  const isLocked = status === PtpSyncStatus.locked;
  const { syncEnable = OnOff.off, region = 0, masterClockId, timeDiff = 0 } = info ?? {};
  const isDisabled = obstacle !== undefined;
  const [switchLabel, domainLabel] = [
    formatMessage({ id: 'device-subcard-PTP-genlock' }),
    formatMessage({ id: 'device-subcard-PTP-area-set' }),
  ];
  const note = `${title} ${notes ? formatMessage({ id: 'device-subcard-PTP-opt' }, { notes }) : ''}`.trim();
  const toFact = (labelId: MessageId, text: string) => (
    <div className="fenn-field-row ptp-fact">
      <span className="fenn-field-label" title={formatMessage({ id: labelId })}>
        {formatMessage({ id: labelId })}
      </span>
      <span>{text}</span>
    </div>
  );
  return (
    <FoldingSection titleId="device-subcard-PTP-config" note={note}>
      <div className="fenn-field-row" title={obstacle}>
        <span className="fenn-field-label">{switchLabel}</span>
        <CustomSwitch
          size="small"
          aria-label={switchLabel}
          checked={syncEnable === OnOff.on}
          disabled={isDisabled}
          onChange={(isOn) => onChange({ syncEnable: isOn ? OnOff.on : OnOff.off })}
        />
      </div>
      {toFact('device-subcard-PTP-set', formatMessage({ id: 'device-subcard-PTP-slave-clock' }))}
      <div className="fenn-field-row" title={obstacle}>
        <span className="fenn-field-label">{domainLabel}</span>
        <KitInputNumber
          {...limits}
          aria-label={domainLabel}
          value={region}
          disabled={isDisabled}
          onComplete={(next) => {
            if (Number(next) !== region) onChange({ region: Number(next) });
          }}
        />
      </div>
      {toFact('device-subcard-PTP-major-id', (isLocked && masterClockId) || EMPTY_VALUE_TEXT)}
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'device-subcard-PTP-genlock-status' })}</span>
        <StateMark tone={STATUS[status].tone}>{formatMessage({ id: STATUS[status].textId })}</StateMark>
      </div>
      {toFact('device-subcard-PTP-time', isLocked ? `${timeDiff} ns` : EMPTY_VALUE_TEXT)}
      {warning && (
        <p className="timing-error" role="alert">
          {warning}
        </p>
      )}
    </FoldingSection>
  );
}
