// @vitest-environment happy-dom
import { cleanup, fireEvent, render } from '@testing-library/react';
import { ConfigProvider } from 'antd';
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { findLanguage, SHARED_LANGUAGES } from '../../../../kit/config/sharedDictionaries/languages';
import { PlanStrategyKind } from '../../../foundation/enums/schedule';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { SchedulePlan } from '../../../foundation/types/schedule';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { getMonthVisibleDays } from './calendarDates';
import { LeftCalendar } from './LeftCalendar';
import { type CalendarView, PlanCalendar } from './PlanCalendar';
import { listPlanEvents } from './planEvents';

afterEach(cleanup);

const plan: SchedulePlan = {
  id: 1,
  sn: 'A',
  screenId: 1,
  type: PlanStrategyKind.brightness,
  brightnessStrategy: { adjustMode: 1, startTime: '09:05:00', endTime: '17:30:00', brightness: 40 },
  startDate: '2030-03-31',
  repeat: { everyDays: 1 },
};
const DAY = new Date('2030-03-31T12:00:00Z');

async function showCalendar(view: CalendarView) {
  await setPageLanguage(LocaleId.enUS);
  const onEdit = vi.fn();
  function Page() {
    const [openId, setOpenId] = useState<string>();
    return (
      <PlanCalendar
        events={listPlanEvents([plan], getMonthVisibleDays(DAY))}
        date={DAY}
        view={view}
        now={DAY}
        onDateChange={() => {}}
        onViewChange={() => {}}
        openId={openId}
        setOpenId={setOpenId}
        onEditEventClick={onEdit}
        namePart={() => 'Left third'}
      />
    );
  }
  const { container } = render(<Page />, { wrapper: PageLanguageProvider });
  return { container, onEdit, entries: () => [...container.querySelectorAll('.plan-event')] };
}

test('a week begins on Sunday and shows each day once', async () => {
  const { container, entries } = await showCalendar('week');
  const heads = [...container.querySelectorAll('.day-heads > *')].map(({ textContent }) => textContent);
  expect(heads).toEqual(['Sun31', 'Mon01', 'Tue02', 'Wed03', 'Thu04', 'Fri05', 'Sat06']);
  expect(entries()).toHaveLength(7);
  expect(entries()[0]?.textContent).toContain('09:05');
});

test('the small calendar begins on Sunday in Chinese too', async () => {
  await setPageLanguage(LocaleId.zhCN);
  const filter = { brightness: true, relay: { checked: true, indeterminate: false, channelKeys: [] } };
  const { container } = render(
    <ConfigProvider locale={findLanguage(SHARED_LANGUAGES, LocaleId.zhCN).frameworkLocale}>
      <LeftCalendar date={DAY} onDateChange={() => {}} channels={[]} filter={filter} onFilterChange={() => {}} />
    </ConfigProvider>,
    { wrapper: PageLanguageProvider },
  );
  expect(container.querySelector('th')?.textContent).toBe('日');
});

test('one entry at a time shows its details', async () => {
  const { entries, onEdit } = await showCalendar('month');
  for (const entry of entries().slice(0, 2)) fireEvent.click(entry);
  const buttons = document.querySelectorAll('[data-command=edit-plan]');
  expect(buttons).toHaveLength(1);
  expect(document.querySelector('.plan-event-details')?.textContent).toContain('Left third');
  expect(document.querySelector('[data-command=delete-plan]')).toBeNull();
  fireEvent.click(buttons[0] as Element);
  expect(onEdit).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ date: '2030-04-01' }));
});

test('a second click on an entry closes its details, and a click into them does not', async () => {
  const { entries } = await showCalendar('week');
  const label = () => entries()[0]?.querySelector('span') ?? expect.unreachable();
  const details = () => document.querySelector('.ant-popover:not(.ant-popover-hidden) .plan-event-details');
  fireEvent.click(label());
  fireEvent.click(details() ?? expect.unreachable());
  expect(details()).not.toBeNull();
  fireEvent.click(label());
  expect(details()).toBeNull();
});
