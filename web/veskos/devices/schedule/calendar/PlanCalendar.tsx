import { Popover } from 'antd';
import { createContext, type Dispatch, type SetStateAction, useContext, useMemo } from 'react';
import { Calendar, type HeaderProps } from 'react-big-calendar';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { PlanStrategyKind } from '../../../foundation/enums/schedule';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { getPlanLabel } from '../planRules';
import { calendarLocalizer, formatDate, weekdayTextId } from './calendarDates';
import type { PlanEvent } from './planEvents';
import 'react-big-calendar/lib/css/react-big-calendar.css';
import './planCalendar.css';

export type CalendarView = 'week' | 'month';

interface EventCallbacks {
  onSelectEvent?(event: PlanEvent): void;
  onEditEventClick?(event: PlanEvent): void;
  onDeleteEventClick?(event: PlanEvent): void;
  /** Names the part of the wall that a plan is about. Gives nothing for the whole wall. */
  namePart?(plan: PlanEvent['plan']): string | undefined;
}

interface OpenEvent {
  openId: string | undefined;
  setOpenId: Dispatch<SetStateAction<string | undefined>>;
}

interface PlanCalendarProps extends EventCallbacks, OpenEvent {
  events: PlanEvent[];
  date: Date;
  view: CalendarView;
  /** The time by the clock of the device. */
  now: Date;
  onDateChange(date: Date): void;
  onViewChange(view: CalendarView): void;
  /** Why nothing can be changed now. */
  obstacle?: string;
}

/**
 * The properties of the calendar for its cells. They read them from here, since the control would make the cells anew
 * for other components.
 */
const EventContext = createContext<OpenEvent & EventCallbacks & { obstacle?: string }>({
  openId: undefined,
  setOpenId: () => {},
});

const VIEWS: CalendarView[] = ['week', 'month'];
const COMPONENTS = {
  event: PlanEventCell,
  month: { header: PlanMonthHeaderCell },
  week: { header: PlanWeekHeaderCell },
};
const markEvent = ({ plan }: PlanEvent) => ({
  className: plan.type === PlanStrategyKind.brightness ? 'brightness-plan' : 'relay-plan',
});

/** The calendar with what the plans of a screen do in a week or a month. */
export function PlanCalendar(props: PlanCalendarProps) {
  const { events, date, view, now, onDateChange, onViewChange, openId, setOpenId, obstacle } = props;
  const { onSelectEvent, onEditEventClick, onDeleteEventClick, namePart } = props;
  const formatMessage = useFormatMessage();
  const shared = useMemo(
    () => ({ openId, setOpenId, obstacle, onEditEventClick, onDeleteEventClick, namePart }),
    [openId, setOpenId, obstacle, onEditEventClick, onDeleteEventClick, namePart],
  );
  const messages = useMemo(
    () => ({ showMore: (count: number) => formatMessage({ id: 'calendar-more-plan' }, { count }) }),
    [formatMessage],
  );
  return (
    <EventContext value={shared}>
      <Calendar<PlanEvent>
        className="plan-calendar"
        localizer={calendarLocalizer}
        components={COMPONENTS}
        messages={messages}
        toolbar={false}
        views={VIEWS}
        events={events}
        date={date}
        view={view}
        getNow={() => now}
        eventPropGetter={markEvent}
        onNavigate={onDateChange}
        onView={(next) => onViewChange(next === 'month' ? 'month' : 'week')}
        // A click on a day leads to its week, where there is room for all its entries.
        onDrillDown={(day) => {
          onDateChange(day);
          onViewChange('week');
        }}
        onSelectEvent={(event, { currentTarget, target }) => {
          // A click in the pop-up of an entry comes here too.
          if (target instanceof Node && !currentTarget.contains(target)) return;
          // The pop-up has closed itself by now if it was open, so only what is drawn says what the click is to do.
          setOpenId(openId === event.id ? undefined : event.id);
          onSelectEvent?.(event);
        }}
        onKeyPressEvent={({ id }, press) => {
          if ((press as unknown as KeyboardEvent).key === 'Enter') setOpenId(id);
        }}
      />
    </EventContext>
  );
}

/** The role of the weekdays' names. The control calls their line a row, but not its cells the heads of columns. */
const COLUMN_HEAD = { role: 'columnheader' };

export function PlanMonthHeaderCell({ date }: Pick<HeaderProps, 'date'>) {
  const formatMessage = useFormatMessage();
  return <span {...COLUMN_HEAD}>{formatMessage({ id: weekdayTextId(date) })}</span>;
}

export function PlanWeekHeaderCell({ date }: Pick<HeaderProps, 'date'>) {
  const formatMessage = useFormatMessage();
  return (
    <>
      <span>{formatMessage({ id: weekdayTextId(date) })}</span>
      <strong>{formatDate(date, 'DD')}</strong>
    </>
  );
}

/** An entry of the calendar with its times. A click opens its pop-up, and closes that of any other. */
export function PlanEventCell({ event }: { event: PlanEvent }) {
  const { openId, setOpenId, obstacle, ...callbacks } = useContext(EventContext);
  const startTime = formatDate(event.start, 'HH:mm');
  const endTime = formatDate(event.end, 'HH:mm');
  const brightness = event.plan.brightnessStrategy?.brightness;
  const entry = (
    <span className="plan-event">
      <time>{startTime}</time>
      {brightness !== undefined && <strong>{brightness}%</strong>}
      <span>{getPlanLabel(event.plan)}</span>
    </span>
  );
  if (openId !== event.id) return entry;
  return (
    <Popover
      open
      trigger="click"
      onOpenChange={(isOpen) => !isOpen && setOpenId((open) => (open === event.id ? undefined : open))}
      content={<PlanEventDetails {...{ event, startTime, endTime, obstacle }} {...callbacks} />}
    >
      {entry}
    </Popover>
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
