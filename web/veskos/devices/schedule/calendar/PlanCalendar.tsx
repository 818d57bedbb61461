/*
 * Draws the runs of plans as a week with hours or as a month of days, and shows the details of one
 * run in a pop-up. The calendar groups its events by their date text and hands a view two
 * functions, one that finds the events of a day and one that draws an event. Both views draw
 * through the same cell, so one openId, held by the caller, decides which pop-up is open. The
 * dates carry the time of the device in their UTC fields, and days are counted in UTC.
 */
import { Popover } from 'antd';
import {
  type CSSProperties,
  type Dispatch,
  type SetStateAction,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { DAY_MS } from '../../../api/contract/led/planTimes';
import { PlanStrategyKind } from '../../../foundation/enums/schedule';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { getPlanLabel } from '../planRules';
import { formatDate, getMonthVisibleDays, getWeekDays, startOf, weekdayTextId } from './calendarDates';
import { placeEvents } from './placeEvents';
import type { PlanEvent } from './planEvents';
import './planCalendar.css';

export type CalendarView = 'week' | 'month';

interface EventCallbacks {
  onSelectEvent?(event: PlanEvent): void;
  onEditEventClick?(event: PlanEvent): void;
  onDeleteEventClick?(event: PlanEvent): void;
  /** Names the part of the wall that a plan is about. Gives nothing for the whole wall. */
  namePart?(plan: PlanEvent['plan']): string | undefined;
}

interface EventCellProps extends EventCallbacks {
  /** The entry whose details are shown. */
  openId: string | undefined;
  setOpenId: Dispatch<SetStateAction<string | undefined>>;
  /** Why nothing can be changed now. */
  obstacle?: string;
}

interface PlanCalendarProps extends EventCellProps {
  /** By day and time. */
  events: PlanEvent[];
  date: Date;
  view: CalendarView;
  /** The time by the clock of the device. */
  now: Date;
  onDateChange(date: Date): void;
  onViewChange(view: CalendarView): void;
}

interface ViewProps {
  days: readonly Date[];
  date: Date;
  now: Date;
  listEvents(day: Date): readonly PlanEvent[];
  drawEvent(event: PlanEvent, style?: CSSProperties): React.ReactNode;
  openWeek(day: Date): void;
}

const HOURS = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`);
/**
 * Has to write a day just as PlanEvent.date does, because this text is the key under which the
 * events of a day are found.
 */
const DATE = 'YYYY-MM-DD';
/** The height of an entry in a month with the space below it, as the style sheet has them. */
const ENTRY_PX = 21;
/**
 * Tells how far into its UTC day a time is. 06:00 is a quarter of the day and gives 25%.
 */
const toDayPercent = (date: Date) => `${((date.getTime() % DAY_MS) / DAY_MS) * 100}%`;

/** The calendar with what the plans of a screen do in a week or a month. */
export function PlanCalendar(props: PlanCalendarProps) {
  const { events, date, view, now, onDateChange, onViewChange, ...cell } = props;
  // Walks through the list once, so each day keeps the order by time that the list came in. The
  // week needs this order, as placeEvents looks only at the lanes filled so far.
  const byDay = useMemo(() => {
    const days = new Map<string, PlanEvent[]>();
    for (const event of events) {
      const day = days.get(event.date);
      if (day) day.push(event);
      else days.set(event.date, [event]);
    }
    return days;
  }, [events]);
  // These are two components, so React builds the other one anew on a change of view, and a month
  // measures its room again.
  const View = view === 'month' ? MonthView : WeekView;
  return (
    <View
      days={view === 'month' ? getMonthVisibleDays(date) : getWeekDays(date)}
      date={date}
      now={now}
      listEvents={(day) => byDay.get(formatDate(day, DATE)) ?? []}
      drawEvent={(event, style) => <PlanEventCell key={event.id} event={event} style={style} {...cell} />}
      openWeek={(day) => {
        onDateChange(day);
        onViewChange('week');
      }}
    />
  );
}

/** Six weeks of days. A day shows as many entries as fit, and leads to its week, where there is room for all. */
function MonthView({ days, date, now, listEvents, drawEvent, openWeek }: ViewProps) {
  const formatMessage = useFormatMessage();
  const list = useRef<HTMLUListElement>(null);
  // How many rows for entries a day has below its date. It starts at 1 before the first
  // measurement and is never set lower, however small the cells are.
  const [room, setRoom] = useState(1);
  // The first cell stands for all, so this counts on rows of one height. A cell of 105 px holds 5
  // rows of 21 px, and one goes to the date, which leaves room for 4.
  useLayoutEffect(() => {
    // The date takes as much as an entry.
    const measure = () =>
      setRoom(Math.max(1, Math.floor((list.current?.querySelector('li')?.clientHeight ?? 0) / ENTRY_PX) - 1));
    // An observer reports once as soon as it starts to watch, which gives the first measurement
    // without a call of its own.
    const observer = new ResizeObserver(measure);
    if (list.current) observer.observe(list.current);
    return () => observer.disconnect();
  }, []);
  return (
    <div className="plan-calendar month">
      <div className="day-heads">
        {days.slice(0, 7).map((day) => (
          <PlanMonthHeaderCell key={day.getTime()} date={day} />
        ))}
      </div>
      <ul ref={list}>
        {days.map((day) => {
          const events = listEvents(day);
          // The button for the rest takes a row itself, hence one entry less. With room for 4, a
          // day with 4 events shows them all, and one with 6 shows 3 and a button for the other 3.
          // With room for 1, two events leave only the button.
          const shown = events.length > room ? events.slice(0, room - 1) : events;
          return (
            <li
              key={day.getTime()}
              aria-current={isSameDay(day, now) ? 'date' : undefined}
              data-other-month={+startOf(day, 'month') !== +startOf(date, 'month')}
            >
              <button type="button" className="day" aria-label={formatDate(day, DATE)} onClick={() => openWeek(day)}>
                {formatDate(day, 'DD')}
              </button>
              {shown.map((event) => drawEvent(event))}
              {shown.length < events.length && (
                <button type="button" className="more" onClick={() => openWeek(day)}>
                  {formatMessage({ id: 'calendar-more-plan' }, { count: events.length - shown.length })}
                </button>
              )}
            </li>
          );
        })}
      </ul>
    </div>
  );
}

/** The days of a week with their hours. What lasts the whole day stands above them. */
function WeekView({ days, now, listEvents, drawEvent }: ViewProps) {
  // An event from 06:00 to 12:00 in the second of two lanes stands at top 25% and left 50%, with
  // height 25% and width 50%. Events that share the width have one lanes array, which placeEvents
  // may still lengthen for a later one, so its length is read only after the whole day is placed.
  // What lasts all day is filtered out first, or it would take a lane beside everything else.
  return (
    <div className="plan-calendar week">
      <div className="day-heads">
        {days.map((day) => (
          <div key={day.getTime()} aria-current={isSameDay(day, now) ? 'date' : undefined}>
            <PlanWeekHeaderCell date={day} />
            {listEvents(day)
              .filter(({ allDay }) => allDay)
              .map((event) => drawEvent(event))}
          </div>
        ))}
      </div>
      <div className="hours" aria-hidden>
        {HOURS.map((hour) => (
          <span key={hour}>{hour}</span>
        ))}
      </div>
      <ul>
        {days.map((day) => (
          <li key={day.getTime()} aria-label={formatDate(day, DATE)}>
            {placeEvents(listEvents(day).filter(({ allDay }) => !allDay)).map(({ event, lane, lanes }) =>
              drawEvent(event, {
                top: toDayPercent(event.start),
                height: `${((+event.end - +event.start) / DAY_MS) * 100}%`,
                left: `${(lane / lanes.length) * 100}%`,
                width: `${100 / lanes.length}%`,
              }),
            )}
            {isSameDay(day, now) && <hr style={{ top: toDayPercent(now) }} />}
          </li>
        ))}
      </ul>
    </div>
  );
}

/**
 * Compares the numbers of the UTC days, so both dates have to hold the time of the same clock. The
 * browser's own time as now could mark the wrong day.
 */
const isSameDay = (a: Date, b: Date) => Math.floor(+a / DAY_MS) === Math.floor(+b / DAY_MS);

export function PlanMonthHeaderCell({ date }: { date: Date }) {
  const formatMessage = useFormatMessage();
  return <span>{formatMessage({ id: weekdayTextId(date) })}</span>;
}

export function PlanWeekHeaderCell({ date }: { date: Date }) {
  const formatMessage = useFormatMessage();
  return (
    <>
      <span>{formatMessage({ id: weekdayTextId(date) })}</span>
      <strong>{formatDate(date, 'DD')}</strong>
    </>
  );
}

/** An entry of the calendar with its times. A click opens its pop-up, and closes that of any other. */
export function PlanEventCell({ event, style, ...cell }: EventCellProps & { event: PlanEvent; style?: CSSProperties }) {
  // What remains in callbacks goes on to the details. The pop-up clears openId only while it is
  // still its own: when a click on another entry has already set that one's id, the closing of
  // this one must not wipe it out.
  const { openId, setOpenId, obstacle, onSelectEvent, ...callbacks } = cell;
  const startTime = formatDate(event.start, 'HH:mm');
  const endTime = formatDate(event.end, 'HH:mm');
  // Only undefined hides the figure, so a brightness of 0 is still shown as 0%.
  const brightness = event.plan.brightnessStrategy?.brightness;
  const content = (
    <span>
      <time>{startTime}</time>
      {brightness !== undefined && <strong>{brightness}%</strong>}
      <span>{getPlanLabel(event.plan)}</span>
    </span>
  );
  return (
    <button
      type="button"
      className="plan-event"
      data-kind={event.plan.type === PlanStrategyKind.brightness ? 'brightness' : 'relay'}
      style={style}
      onClick={({ currentTarget, target }) => {
        // A click in the pop-up comes here too.
        if (target instanceof Node && !currentTarget.contains(target)) return;
        // The pop-up has closed itself by now if it was open, so only what is drawn says what the click is to do.
        setOpenId(openId === event.id ? undefined : event.id);
        // Runs for the click that closes the pop-up as well as for the one that opens it.
        onSelectEvent?.(event);
      }}
    >
      {openId === event.id ? (
        <Popover
          open
          trigger="click"
          onOpenChange={(isOpen) => !isOpen && setOpenId((open) => (open === event.id ? undefined : open))}
          content={
            <PlanEventDetails
              event={event}
              startTime={startTime}
              endTime={endTime}
              obstacle={obstacle}
              {...callbacks}
            />
          }
        >
          {content}
        </Popover>
      ) : (
        content
      )}
    </button>
  );
}

interface PlanEventDetailsProps extends EventCallbacks {
  event: PlanEvent;
  startTime: string;
  endTime: string;
  obstacle?: string;
}

function PlanEventDetails({ event, startTime, endTime, obstacle, ...callbacks }: PlanEventDetailsProps) {
  const formatMessage = useFormatMessage();
  const { brightnessStrategy } = event.plan;
  const part = callbacks.namePart?.(event.plan);
  // Makes what the two buttons have in common. Only undefined means that nothing is in the way, so
  // an obstacle with empty text disables them too. The click ends here and does not travel on to
  // the entry around the pop-up.
  const answer = (callback: (one: PlanEvent) => void) => ({
    disabled: obstacle !== undefined,
    title: obstacle,
    onClick: (click: { stopPropagation(): void }) => {
      click.stopPropagation();
      callback(event);
    },
  });
  return (
    <div className="plan-event-details">
      <strong>{getPlanLabel(event.plan)}</strong>
      {part && <span>{part}</span>}
      <span>
        {event.date} {startTime} – {endTime}
      </span>
      {brightnessStrategy?.brightness !== undefined && (
        <span>
          {formatMessage({ id: 'brightness' })} {brightnessStrategy.brightness}%
        </span>
      )}
      <footer>
        {callbacks.onEditEventClick && (
          <KitButton size="small" data-command="edit-plan" {...answer(callbacks.onEditEventClick)}>
            {formatMessage({ id: 'common-action-edit' })}
          </KitButton>
        )}
        {callbacks.onDeleteEventClick && (
          <KitButton size="small" danger data-command="delete-plan" {...answer(callbacks.onDeleteEventClick)}>
            {formatMessage({ id: 'common-delete' })}
          </KitButton>
        )}
      </footer>
    </div>
  );
}
