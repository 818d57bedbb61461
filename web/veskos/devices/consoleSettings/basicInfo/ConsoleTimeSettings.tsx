/*
 * Shows the running clock of the console and lets the operator set its date, time and zone. The
 * reading yields a lead over the clock of this page, and useNow moves the shown time on from there
 * without asking the console again. Each change is sent by itself through setConsoleClock and
 * followed by a new reading. While the console takes its time from the network, date and time are
 * locked but the zone is not. The choice between twelve and twenty-four hours concerns only the
 * display and is kept in pageStorage.
 */
import { Radio, Select } from 'antd';
import dayjs from 'dayjs';
import { useContext, useEffect, useState } from 'react';
import { findLanguage, SHARED_LANGUAGES } from '../../../../kit/config/sharedDictionaries/languages';
import { KitDatePicker, KitTimePicker } from '../../../../kit/controls/smallControls';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { OnOff } from '../../../foundation/enums/screen';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { LocaleId } from '../../../foundation/messages/localeId';
import { pageStorage } from '../../../foundation/storage/pageStorage';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { TIME_ZONE_NAMES } from '../../../foundation/tables/timeZoneNames';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useNow } from '../../../foundation/ui/useNow';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { consoleClockAtom, readConsoleClock, readTimeZones, setConsoleClock, toWallTime } from './consoleClock';

const TICK_MS = 1000;
/** A day on which the clock is changed in no time zone. */
const STEADY_DAY = '2024-01-10';
/**
 * Holds '12' or '24'. Anything else, or nothing at all, counts as twenty-four hours.
 */
const HOURS_KEY = 'console-clock-hours';

/** The section for the date and time of the console, its zone, and whether a day has twice twelve hours. */
export function ConsoleTimeSettings() {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const pickerLocale = findLanguage(SHARED_LANGUAGES, locale).frameworkLocale.DatePicker;
  const { failure, readAgain } = useServiceReading(readConsoleClock);
  const clock = useAtomValue(consoleClockAtom);
  const nowMs = useNow(TICK_MS);
  const [zones, setZones] = useState<readonly string[]>([]);
  const [hasHalfDays, setHalfDays] = useState(() => pageStorage.getItem(HOURS_KEY) === '12');
  /** The time of the moment at which a field was opened. The clock stands still while it is being set. */
  const [heldMs, holdAt] = useState<number>();
  // Until the zones are read, or if the list is empty, the names in TIME_ZONE_NAMES are offered
  // instead.
  useEffect(() => void readTimeZones().then(setZones), []);
  // With aheadMs at 90000 and this page at 10:00:00, the console stands at 10:01:30, which is then
  // put in its own zone. A held time has the lead in it already, so it is not added a second time.
  const wall = clock && toWallTime(heldMs ?? nowMs + clock.aheadMs, clock.timeZone);
  // An earlier reading says nothing of a clock that cannot be read now.
  if (failure) return <ReadingFailure failure={failure} onRetry={readAgain} />;
  // Nothing is shown until the first reading has arrived. Below this line the clock is known, and
  // so is wall.
  if (!clock) return null;

  const { timeZone, aheadMs, ntp } = clock;
  // A clock without ntp settings counts as one that is set by hand.
  const isFollowing = ntp?.enable === OnOff.on;
  const obstacle = isFollowing ? formatMessage({ id: 'console-time-from-network' }) : undefined;
  // Opening a picker freezes the console's time of that moment, and closing it lets the clock run
  // again. Otherwise the value would change every second under the operator's hand.
  const hold = (isOpen: boolean) => holdAt(isOpen ? Date.now() + aheadMs : undefined);
  // The pickers have no "Now", which would be the time of this page's zone.
  const picker = { locale: pickerLocale, allowClear: false, showNow: false, disabled: isFollowing, onOpenChange: hold };
  // The clock is read again after each change, so the fields show what the console has now and not
  // what was asked for. Only the values given are passed on: a new date goes without a time.
  const change = (values: Parameters<typeof setConsoleClock>[0]) => void setConsoleClock(values).then(readAgain);
  function chooseHours(isHalf: boolean): void {
    setHalfDays(isHalf);
    pageStorage.setItem(HOURS_KEY, isHalf ? '12' : '24');
  }

  const isChinese = locale === LocaleId.zhCN || locale === LocaleId.zhTW;
  // The current zone comes first, so that it can be shown even if the list lacks it, and the Set
  // drops its second appearance. With the zone Asia/Tokyo and the list Europe/Paris, Asia/Tokyo,
  // the offer is Asia/Tokyo, Europe/Paris. An empty zone is filtered out where the options are
  // made.
  const offeredZones = [...new Set([timeZone, ...(zones.length > 0 ? zones : Object.keys(TIME_ZONE_NAMES))])];
  const labels = {
    date: formatMessage({ id: 'panel-time-date' }),
    time: formatMessage({ id: 'panel-time' }),
    basis: formatMessage({ id: 'panel-time-basis' }),
    zone: formatMessage({ id: 'panel-time-zone' }),
  };
  return (
    <div className="console-time">
      <div className="fenn-field-row" data-field="date" title={obstacle}>
        <span className="fenn-field-label">{labels.date}</span>
        <KitDatePicker
          aria-label={labels.date}
          {...picker}
          value={dayjs(wall?.date)}
          onChange={(chosen) => chosen && change({ date: chosen.format('YYYY-MM-DD') })}
        />
      </div>
      <div className="fenn-field-row" data-field="time" title={obstacle}>
        <span className="fenn-field-label">{labels.time}</span>
        <KitTimePicker
          aria-label={labels.time}
          {...picker}
          use12Hours={hasHalfDays}
          // No picker reads the half of the day in all languages.
          inputReadOnly={hasHalfDays}
          format={
            hasHalfDays
              ? (shown) =>
                  `${shown.format('hh:mm:ss')} ${formatMessage({ id: shown.hour() < 12 ? 'panel-time-forenoon' : 'panel-time-afternoon' })}`
              : 'HH:mm:ss'
          }
          value={dayjs(`${STEADY_DAY}T${wall?.time}`)}
          onChange={(chosen) => chosen && change({ time: chosen.format('HH:mm:ss') })}
        />
      </div>
      <div className="fenn-field-row" data-field="hours">
        <span className="fenn-field-label">{labels.basis}</span>
        <Radio.Group
          aria-label={labels.basis}
          value={hasHalfDays}
          options={[
            { value: true, label: formatMessage({ id: 'panel-time-basis-twelve' }) },
            { value: false, label: formatMessage({ id: 'panel-time-basis-twenty-four' }) },
          ]}
          onChange={({ target }) => chooseHours(Boolean(target.value))}
        />
      </div>
      <div className="fenn-field-row" data-kind="select" data-field="zone">
        <span className="fenn-field-label">{labels.zone}</span>
        <Select
          showSearch={{ optionFilterProp: 'label' }}
          aria-label={labels.zone}
          placeholder={formatMessage({ id: 'panel-time-zone-select' })}
          // Without any value, the field would go on showing a zone that was refused.
          value={timeZone || null}
          options={offeredZones
            .filter(Boolean)
            .map((value) => ({ value, label: (isChinese && TIME_ZONE_NAMES[value]) || value }))}
          onChange={(zone) => zone && change({ timeZone: zone })}
        />
      </div>
    </div>
  );
}
