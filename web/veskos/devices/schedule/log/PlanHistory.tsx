/*
 * Shows what the plans did on the given devices and lets the operator clear that record. The
 * loaded records are joined with each device's name, address and time zone into rows, which the
 * chosen time then narrows for both views. The search text and the length limit apply to the list
 * alone. Clearing runs through a dialog and loads the records again afterwards, whether it
 * succeeded or not.
 */
import { useMemo, useState } from 'react';
import { TableVirtuoso } from 'react-virtuoso';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitDatePicker, StateMark } from '../../../../kit/controls/smallControls';
import { SearchInput } from '../../../../kit/controls/textInputs';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { useDeviceStoresByKey } from '../../../device/hooks/useDeviceStoresByKey';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { usePlanDatePickerLocale } from '../editor/planPickers';
import { PlanHistoryCharts } from './PlanHistoryCharts';
import { fromPicked, toPicked } from './pickedTime';
import { type PlanLogRow, toLogRows } from './planLogRows';
import { clearHistory, usePlanHistory } from './usePlanHistory';
import './planHistory.css';

/**
 * The obstacle is a text that says why clearing is not possible now. It disables that button and
 * shows as its tooltip, while the record itself stays readable.
 */
interface PlanHistoryProps {
  snList: readonly string[];
  /** The time by the clock of the main device. */
  now: Date;
  view: 'list' | 'chart';
  obstacle?: string;
}

/**
 * The cut comes after the search, so a record beyond it can still be found with a narrower time or
 * text. The charts get all rows of the chosen time.
 */
const LONGEST_LIST = 10_000;
/**
 * Header and cells both walk this list, so a column is added or moved here alone. Every field is
 * written as text except the status, which is drawn as a coloured mark.
 */
const COLUMNS: readonly [keyof PlanLogRow & string, MessageId][] = [
  ['timeText', 'plan-log-col-time'],
  ['status', 'plan-log-col-status'],
  ['screenName', 'plan-log-col-screenName'],
  ['strategyName', 'plan-log-col-strategyName'],
  ['description', 'plan-log-col-description'],
  ['failureReason', 'plan-log-col-failureReason'],
];

/**
 * Works on the UTC fields because the times here hold the device's clock written as UTC.
 * 2024-05-07T14:30Z gives 2024-05-07T00:00Z, whatever zone the browser is in.
 */
const startOfDay = (time: Date) => new Date(`${time.toISOString().slice(0, 10)}T00:00:00Z`);

/** The record of what ran, with the results, as a list or as charts. */
export function PlanHistory({ snList, now, view, obstacle }: PlanHistoryProps) {
  const formatMessage = useFormatMessage();
  const locale = usePlanDatePickerLocale();
  const { histories, failure, isLoaded, load } = usePlanHistory(snList);
  const [devices] = useDeviceStoresByKey(snList, Key.baseInfo);
  const [clocks] = useDeviceStoresByKey(snList, Key.clockInfo);
  // Stays undefined until the operator picks a start. Until then the list begins with the device's
  // current day and moves on to the next one at its midnight.
  const [chosen, setStart] = useState<Date>();
  /** The end of the chosen time. Without one the list goes up to the present. */
  const [end, setEnd] = useState<Date>();
  const [search, setSearch] = useState('');
  const [isClearing, setClearing] = useState(false);
  const start = chosen ?? startOfDay(now);

  // Kept between renders, since a new time, search text or clock tick does not change the rows. A
  // device whose data has not arrived still gets its rows, with its sn as the name and empty texts
  // for address and zone.
  const rows = useMemo(
    () =>
      toLogRows(
        devices.map(({ sn, data }) => ({
          sn,
          name: data?.deviceName ?? sn,
          ip: data?.ip ?? '',
          zone: clocks.find((clock) => clock.sn === sn)?.data?.time.zone ?? '',
          records: histories.get(sn) ?? [],
        })),
      ),
    // The rows are made anew in another language, as their texts are in it.
    [devices, clocks, histories, formatMessage],
  );
  // Both limits are included. Without an end nothing is cut off at the top, not even a record
  // later than now.
  const within = rows.filter(({ time }) => time >= start && (!end || time <= end));
  // An empty search finds every row, as each text contains the empty one. Only this side is put in
  // lower case here, so the searched text of a row must already be so.
  const wanted = search.trim().toLowerCase();
  const shown = within.filter(({ searched }) => searched.includes(wanted)).slice(0, LONGEST_LIST);

  // The note for an empty view waits until loading has ended without a failure, and it tells a
  // search without matches from a time without records. The button for clearing looks at all rows,
  // and clearing takes the whole devices, not just what the chosen time and search show.
  return (
    <div className="plan-history">
      <div className="tools">
        <KitDatePicker
          showTime
          allowClear={false}
          locale={locale}
          aria-label={formatMessage({ id: 'plan-log-startTime' })}
          placeholder={formatMessage({ id: 'plan-log-startTime' })}
          value={toPicked(start)}
          onChange={(time) => time && setStart(fromPicked(time))}
        />
        <span>–</span>
        <KitDatePicker
          showTime
          locale={locale}
          aria-label={formatMessage({ id: 'plan-log-endTime' })}
          placeholder={formatMessage({ id: 'plan-log-now' })}
          value={end && toPicked(end)}
          onChange={(time) => setEnd(time ? fromPicked(time) : undefined)}
        />
        <KitButton
          onClick={() => {
            // Opens the list up to the present again and fetches what has been recorded since the
            // last load. The chosen start stays.
            setEnd(undefined);
            void load();
          }}
        >
          {formatMessage({ id: 'plan-log-now' })}
        </KitButton>
        {view === 'list' && (
          <>
            <SearchInput
              placeholder={formatMessage({ id: 'plan-log-searchPlaceholder' })}
              value={search}
              onChange={setSearch}
            />
            <KitButton
              disabled={rows.length === 0 || obstacle !== undefined}
              title={obstacle}
              onClick={() => setClearing(true)}
            >
              {formatMessage({ id: 'delete-all' })}
            </KitButton>
          </>
        )}
      </div>
      {failure && <p role="alert">{failure}</p>}
      {isLoaded && !failure && (view === 'list' ? shown : within).length === 0 && (
        <p className="quiet">{formatMessage({ id: within.length > 0 ? 'search-data-empty' : 'plan-log-empty' })}</p>
      )}
      {view === 'chart' ? (
        <PlanHistoryCharts rows={within} start={start} end={end ?? now} />
      ) : (
        <TableVirtuoso
          className="records"
          aria-label={formatMessage({ id: 'plan-log-list' })}
          data={shown}
          computeItemKey={(_, { key }) => key}
          fixedHeaderContent={() => (
            <tr>
              {COLUMNS.map(([field, id]) => (
                <th key={field}>{formatMessage({ id })}</th>
              ))}
            </tr>
          )}
          itemContent={(_, row) =>
            COLUMNS.map(([field]) => (
              <td key={field} title={String(row[field])}>
                {field === 'status' ? <StateMark tone={row.tone}>{row.status}</StateMark> : String(row[field])}
              </td>
            ))
          }
        />
      )}
      {isClearing && (
        <ActionDialog
          titleId="delete-all"
          isDangerous
          act={() => clearHistory(snList).finally(load)}
          onClose={() => setClearing(false)}
        >
          <p>{formatMessage({ id: 'plan-log-delete-tip' })}</p>
        </ActionDialog>
      )}
    </div>
  );
}
