/*
 * Turns the alarms of the devices into rows, narrows them by a search and draws them in a virtual
 * list. The time range is owned by the parent, which hears of a new choice through onHours, while
 * the search text lives here. Rows are filtered on the text the operator sees, so the search
 * follows what is displayed.
 */
import { useContext, useMemo, useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { SelectWithSuffix, StateMark, type Tone } from '../../../kit/controls/smallControls';
import { SearchInput } from '../../../kit/controls/textInputs';
import { AlarmLevel } from '../../foundation/enums/monitoring';
import { LocaleContext } from '../../foundation/instances/localeContext';
import type { AlarmRecord, MonitorAlarm } from '../../foundation/types/monitoring';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { LEVEL_LABELS } from './describeAlarm';
import type { TimeRange } from './monitoringRules';
import { type AlarmRow, useAlarmRows } from './useAlarmRows';
import { useReadingPlace } from './useReadingPlace';

interface AlarmLogProps {
  alarms: readonly MonitorAlarm[];
  /**
   * The rows are built with this range, while hours is what the selector shows as chosen. The
   * parent has to change both together.
   */
  rangeTime: TimeRange;
  hours: number;
  onHours(hours: number): void;
  /**
   * Until this is true an empty list stays without a text, so that loading is not taken for a
   * period without alarms.
   */
  isLoaded: boolean;
  /**
   * Shown above the list without replacing it, so rows already there stay readable.
   */
  failure: string | undefined;
  onLocate(sn: string, record: AlarmRecord): void;
}

/** The choices of the time range, in hours. */
const RANGES = [
  [1, 'monitor-log-forward-by-one-hour'],
  [3, 'monitor-log-forward-by-three-hour'],
  [24, 'monitor-log-forward-by-one-day'],
  [72, 'monitor-log-forward-by-three-day'],
] as const;

/**
 * The Record type makes the compiler ask for a tone as soon as a level is added.
 */
const TONES: Record<AlarmLevel, Tone> = {
  [AlarmLevel.normal]: 'good',
  [AlarmLevel.warning]: 'attention',
  [AlarmLevel.error]: 'error',
};

/**
 * Record 1 of device A becomes A 1. The serial number is part of it because records of two devices
 * may carry the same id, and the list needs distinct keys.
 */
const nameRow = ({ sn, record }: Pick<AlarmRow, 'sn' | 'record'>) => `${sn} ${record.id}`;

/** The list of what has happened to devices and cabinets, the newest first. */
export function AlarmLog({ alarms, rangeTime, hours, onHours, isLoaded, failure, onLocate }: AlarmLogProps) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const [search, setSearch] = useState('');
  // These are the rows before the search. Their number stands beside the title, and it also
  // decides whether an empty list means no hits or no alarms.
  const rows = useAlarmRows(alarms, rangeTime);
  // Case and outer blanks do not count, and a search of blanks alone keeps every row.
  const wanted = search.trim().toLowerCase();
  // Text and place are joined by a blank, so one search may match either of them or run from the
  // end of the text into the place.
  const shown = useMemo(
    () => rows.filter(({ text, place }) => `${text} ${place}`.toLowerCase().includes(wanted)),
    [rows, wanted],
  );
  // Uses the same names for rows as computeItemKey below, so both must keep identifying a row
  // alike.
  const readingPlace = useReadingPlace(shown, nameRow, wanted);

  return (
    <PanelSection
      className="alarm-log"
      title={formatMessage({ id: 'monitor-log-top-title' })}
      note={rows.length || undefined}
      tools={
        <SelectWithSuffix
          size="small"
          aria-label={formatMessage({ id: 'monitor-log-format-time' })}
          value={hours}
          options={RANGES.map(([value, id]) => ({ value, label: formatMessage({ id }) }))}
          onChange={(value: number) => onHours(value)}
        />
      }
    >
      <SearchInput
        placeholder={formatMessage({ id: 'monitor-log-top-search-placeholder' })}
        value={search}
        onChange={setSearch}
      />
      {failure && <p role="alert">{failure}</p>}
      {isLoaded && shown.length === 0 && (
        <p className="quiet">
          {formatMessage({ id: rows.length > 0 ? 'search-data-empty' : 'monitor-log-no-abnormal-records-tip' })}
        </p>
      )}
      <Virtuoso
        data={shown}
        {...readingPlace}
        computeItemKey={(_, row) => nameRow(row)}
        itemContent={(_, { sn, record, text, place }) => (
          <div className="alarm" data-alarm={`${record.kind} ${record.level}`}>
            <StateMark tone={TONES[record.level]} title={formatMessage({ id: LEVEL_LABELS[record.level] })}>
              {text}
            </StateMark>
            <span className="quiet">
              {new Date(record.time).toLocaleString(locale)} · {place}
            </span>
            {record.cabinetID !== undefined && (
              <IconButton
                icon="deviceList-location"
                label={formatMessage({ id: 'cabinet-position' })}
                onClick={() => onLocate(sn, record)}
              />
            )}
          </div>
        )}
      />
    </PanelSection>
  );
}
