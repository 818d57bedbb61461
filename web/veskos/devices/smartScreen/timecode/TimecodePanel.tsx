/*
 * Draws the timecode panel from the settings store, after asking the service for a reading. The
 * source buttons do not keep a choice of their own: a click goes to changeSource, and the pressed
 * button follows the stored source. The running time and the signal state are read in child views,
 * so the panel itself does not subscribe to the live store.
 */
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { keptTimecode } from '../../../device/reports/serviceData';
import { TimecodeSourceKind, TimecodeSourceStatus } from '../../../foundation/enums/consoleSettings';
import { colon } from '../../../foundation/messages/colon';
import { timecodeLiveState, timecodeSettingsState } from '../../../foundation/stores/timecodeAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { LiveTimecode } from './LiveTimecode';
import { TimecodeSettingsForm } from './TimecodeSettingsForm';
import { TIMECODE_FPS_TABLE, TIMECODE_SOURCE_OPTIONS } from './timecodeOptions';
import { changeSource } from './timecodeSettings';
import './timecode.css';

/** The panel of the console's timecode: what it shows now, where it comes from, and its settings. */
export function TimecodePanel() {
  const formatMessage = useFormatMessage();
  const { isRead, failure, readAgain } = useServiceReading(keptTimecode.read);
  const { selectedSource, userBit, fps } = useAtomValue(timecodeSettingsState);
  // A failure takes over the panel only while nothing has been read. Once a reading has succeeded,
  // a later failure leaves the panel in place.
  if (failure && !isRead) return <ReadingFailure failure={failure} onRetry={readAgain} />;
  // The preview is drawn from the stored values even before the first reading is done, while the
  // form waits for it.
  return (
    <section className="timecode" aria-label={formatMessage({ id: 'dorazi-timecode-info' })}>
      <div className="timecode-preview">
        <h2>{formatMessage({ id: 'dorazi-timecode-info' })}</h2>
        <p className="quiet">
          {`Userbit${colon()}${userBit}`}
          {selectedSource === TimecodeSourceKind.GEN && <FrameRate rate={TIMECODE_FPS_TABLE[fps]} />}
        </p>
        <LiveTimecode />
        <ul className="timecode-sources">
          {TIMECODE_SOURCE_OPTIONS.map(({ label, value, color }) => (
            <li key={value}>
              <button
                type="button"
                data-source={label}
                aria-pressed={value === selectedSource}
                style={{ background: color }}
                onClick={() => changeSource({ selectedSource: value })}
              >
                {label}
              </button>
            </li>
          ))}
        </ul>
      </div>
      {/* One request takes several settings, so one that is not known yet would be overwritten. */}
      {isRead && <TimecodeSettingsForm />}
    </section>
  );
}

/**
 * Subscribes to the live state by itself, which spares the panel a redraw at each report. Without
 * a normal signal it yields false, which React draws as nothing.
 */
function FrameRate({ rate }: { rate: number }) {
  const { sourceStatus } = useAtomValue(timecodeLiveState);
  return sourceStatus === TimecodeSourceStatus.normal && <span>{`FPS${colon()}${rate}`}</span>;
}
