import { Calendar } from 'react-big-calendar';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import {
  add,
  calendarLocalizer,
  getMonthVisibleDays,
} from '../../../web/veskos/devices/schedule/calendar/calendarDates';
import { listPlanEvents } from '../../../web/veskos/devices/schedule/calendar/planEvents';
import type { SchedulePlan } from '../../../web/veskos/foundation/types/schedule';

declare global {
  interface Window {
    /** Shows the bare calendar. Gives the functions that turn to the next month and take the calendar away. */
    showBareCalendar(plans: SchedulePlan[], firstMonth: string, months: number): { turn(): void; remove(): void };
  }
}

/** The calendar control as it comes lies over the page, with the same events, which are ready before it turns. */
window.showBareCalendar = (plans, firstMonth, months) => {
  const pages = Array.from({ length: months + 1 }, (_, month) => {
    const date = add(new Date(firstMonth), month, 'month');
    const events = listPlanEvents(plans, getMonthVisibleDays(date)).map((event) => ({
      ...event,
      title: event.plan.id,
    }));
    return { date, events };
  });
  const { width, height } = (document.querySelector('.plan-calendar') ?? document.body).getBoundingClientRect();
  const element = document.body.appendChild(document.createElement('div'));
  Object.assign(element.style, { position: 'fixed', inset: '0', width: `${width}px`, height: `${height}px` });
  const root = createRoot(element);
  let shown = 0;
  function draw(): void {
    const { date, events } = pages[shown] ?? { date: new Date(), events: [] };
    flushSync(() =>
      root.render(
        <Calendar
          localizer={calendarLocalizer}
          toolbar={false}
          view="month"
          views={['month']}
          date={date}
          events={events}
          onNavigate={() => {}}
          onView={() => {}}
        />,
      ),
    );
  }
  draw();
  return {
    turn() {
      shown++;
      draw();
    },
    remove() {
      root.unmount();
      element.remove();
    },
  };
};
