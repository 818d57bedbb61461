import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { findCommonDay, toDate, toDay, toDeviceTime } from '../../api/contract/led/planTimes';
import { BusyDeviceMask } from '../../device/busy/BusyDeviceMask';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { PlanStrategyKind } from '../../foundation/enums/schedule';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { Toolbar } from '../../foundation/ui/Toolbar';
import { useNow } from '../../foundation/ui/useNow';
import { stopAll } from '../../foundation/utils/stopAll';
import { useScreenStore } from '../../screens/stores/screenStore';
import { add, formatDate, getMonthVisibleDays, startOf } from './calendar/calendarDates';
import { LeftCalendar } from './calendar/LeftCalendar';
import { type CalendarView, PlanCalendar } from './calendar/PlanCalendar';
import { listPlanEvents, PLAN_FILTER_DEFAULT, passesFilter } from './calendar/planEvents';
import { type PlanTask, PlanTaskDialog } from './editor/PlanTaskDialog';
import { newDraft, toTargetKey } from './editor/planDraft';
import { PlanHistory } from './log/PlanHistory';
import { usePlanSettingPanels } from './settings/planSettingPanels';
import { followPlans, readSchedule, refreshLightSensors } from './startSchedule';
import { useWallSchedule } from './useWallSchedule';
import './schedule.css';

const TABS = ['plan', 'plan-guang-tan-tou', 'relay-config', 'plan-log-list', 'plan-log-history-chart'] as const;
const SETTINGS = { 'plan-guang-tan-tou': 'lightProbe', 'relay-config': 'relay' } as const satisfies Partial<
  Record<MessageId, string>
>;
const CLOCK_TICK_MS = 10_000;

/** The page on which LED walls are dimmed and switched by the calendar. */
export function PlanPage() {
  const formatMessage = useFormatMessage();
  const describeEmpty = useEmptyText();
  const current = useScreenStore(({ currentScreen }) => currentScreen);
  const allScreens = useScreenStore(({ allScreen }) => allScreen);
  const [wish, setWish] = useState<string>();
  // The page stays with the screen with which it has opened: a key of the desk may select another one during an edit.
  if (wish === undefined && current) setWish(current.guid);
  const screens = allScreens.filter(({ type, isSuperScreen }) => type === ScreenType.LED && !isSuperScreen);
  const screen = screens.find(({ guid }) => guid === wish) ?? screens[0];
  const snList = screen?.snList ?? [];

  const listDevices = useEffectEvent(() => snList);
  useEffect(
    () =>
      stopAll(
        followPlans(() => listDevices()),
        refreshLightSensors(() => listDevices()),
      ),
    [],
  );
  const snText = snList.join(' ');
  useEffect(() => readSchedule(snText ? snText.split(' ') : []), [snText]);

  if (!screen) return <NoSelectionView message={describeEmpty('plan-screen-empty')} />;
  return (
    <div className="plan-page">
      <PlanMain
        key={screen.guid}
        screen={screen}
        chooser={
          <SelectWithSuffix
            aria-label={formatMessage({ id: 'monitor-log-display-screen' })}
            value={screen.guid}
            options={screens.map(({ guid, name }) => ({ value: guid, label: name }))}
            onChange={(guid: string) => setWish(guid)}
          />
        }
      />
    </div>
  );
}

function PlanMain({ screen, chooser }: { screen: ScreenRecord; chooser: React.ReactNode }) {
  const formatMessage = useFormatMessage();
  const now = useDeviceNow(screen.sn);
  const [chosenDate, setDate] = useState<Date>();
  const date = chosenDate ?? now;
  const [view, setView] = useState<CalendarView>('month');
  const [filter, setFilter] = useState(PLAN_FILTER_DEFAULT);
  const [openId, setOpenId] = useState<string>();
  const [tab, setTab] = useState<(typeof TABS)[number]>('plan');
  const [task, setTask] = useState<PlanTask>();
  useProjectEnd(task && task.kind !== 'create' ? [task.plan.sn] : [], () => setTask(undefined));
  const today = formatDate(now, 'YYYY-MM-DD');

  const wall = useWallSchedule(screen, {
    now,
    plan({ sn, multiCardId }, index) {
      const targets = [toTargetKey({ sn, relayStrategy: { multiCardId, channelIndex: index } })];
      setTask({ kind: 'create', draft: { ...newDraft(today), type: PlanStrategyKind.replay, targets } });
    },
    /** The plan is edited by the next of its days. */
    edit(plan) {
      const day = findCommonDay([plan], toDay(today));
      setTask({ kind: 'edit', plan, date: day === undefined ? plan.startDate : toDate(day) });
    },
  });
  const panels = usePlanSettingPanels(tab in SETTINGS ? SETTINGS[tab as keyof typeof SETTINGS] : undefined);

  const { plans, obstacle } = wall;
  const first = startOf(date, view).getTime();
  const events = useMemo(() => {
    const from = new Date(first);
    const days =
      view === 'month' ? getMonthVisibleDays(from) : Array.from({ length: 7 }, (_, day) => add(from, day, 'day'));
    return listPlanEvents(
      plans.filter((plan) => passesFilter(plan, filter)),
      days,
    );
  }, [plans, filter, view, first]);

  const turn = (step: number) => {
    setOpenId(undefined);
    setDate(add(date, step, view));
  };
  const begin = (next: PlanTask) => {
    setOpenId(undefined);
    setTask(next);
  };
  const month = startOf(date, 'month');
  const weekEnd = add(startOf(date, 'week'), 6, 'day');
  const period =
    view === 'month'
      ? formatDate(month, 'YYYY-MM')
      : `${formatDate(startOf(date, 'week'), 'YYYY-MM-DD')} – ${formatDate(weekEnd, 'MM-DD')}`;

  return (
    <div className="plan-main">
      <aside>
        {/* While the devices of one wall are busy, another one can be chosen. */}
        <div className="screen">{chooser}</div>
        {tab === 'plan' && (
          <BusyDeviceMask snList={screen.snList} needLoadingIcon={false}>
            <LeftCalendar
              date={date}
              onDateChange={setDate}
              channels={wall.channels.map(({ channelIndex: index, ...channel }) => ({ ...channel, index }))}
              filter={filter}
              onFilterChange={setFilter}
            />
          </BusyDeviceMask>
        )}
      </aside>
      <div className="content">
        <Toolbar label={formatMessage({ id: 'plan' })}>
          <PanelRadioTabs
            tabArray={TABS}
            clickedIndex={TABS.indexOf(tab)}
            onClick={(index) => setTab(TABS[index] ?? 'plan')}
          />
          <span className="spring" />
          <KitButton
            type="primary"
            data-command="create-plan"
            disabled={obstacle !== undefined}
            title={obstacle}
            onClick={() => begin({ kind: 'create', draft: newDraft(today) })}
          >
            {formatMessage({ id: 'create-plan' })}
          </KitButton>
        </Toolbar>
        {/* The emergency stop of the relays is never covered, nor the way to it. */}
        <BusyDeviceMask snList={tab === 'relay-config' ? [] : screen.snList}>
          {tab === 'plan' && (
            <>
              <Toolbar label={formatMessage({ id: 'left-calendar-title' })}>
                <KitButton data-command="today" onClick={() => setDate(undefined)}>
                  {formatMessage({ id: 'today' })}
                </KitButton>
                <IconButton
                  icon="icon-arrow-left-s-line"
                  label={formatMessage({ id: 'plan-previous' })}
                  onClick={() => turn(-1)}
                />
                <strong className="period">{period}</strong>
                <IconButton
                  icon="icon-arrow-right-s-line"
                  data-command="next"
                  label={formatMessage({ id: 'plan-next' })}
                  onClick={() => turn(1)}
                />
                <span className="spring" />
                <PanelRadioTabs
                  tabArray={['calendar-toolbar-week', 'calendar-toolbar-month']}
                  clickedIndex={view === 'week' ? 0 : 1}
                  onClick={(index) => setView(index === 0 ? 'week' : 'month')}
                />
              </Toolbar>
              <PlanCalendar
                events={events}
                date={date}
                view={view}
                now={now}
                openId={openId}
                setOpenId={setOpenId}
                obstacle={obstacle}
                namePart={wall.namePart}
                onDateChange={setDate}
                onViewChange={setView}
                onEditEventClick={({ plan, date: day }) => begin({ kind: 'edit', plan, date: day })}
                onDeleteEventClick={({ plan, date: day }) => begin({ kind: 'delete', plan, date: day })}
              />
            </>
          )}
          {panels.length > 0 && (
            <div className="panels">
              {panels.map(({ key, component: Panel }) => (
                <Panel key={key} wall={wall} />
              ))}
            </div>
          )}
          {tab === 'plan-log-list' && <PlanHistory view="list" snList={screen.snList} now={now} obstacle={obstacle} />}
          {tab === 'plan-log-history-chart' && <PlanHistory view="chart" snList={screen.snList} now={now} />}
        </BusyDeviceMask>
      </div>
      {task && <PlanTaskDialog task={task} screen={screen} wall={wall} onClose={() => setTask(undefined)} />}
    </div>
  );
}

/** Gives the time by the clock of the device, by which the plans run, so that the calendar follows it. */
function useDeviceNow(sn: string): Date {
  const clock = useDeviceSection(sn, DeviceStoreKey.clockInfo);
  const aheadMs = useDeviceSection(sn, DeviceStoreKey.clockDiff) ?? 0;
  const nowMs = useNow(CLOCK_TICK_MS);
  const zone = clock?.time.zone ?? '';
  return useMemo(() => toDeviceTime(nowMs + aheadMs, zone), [nowMs, aheadMs, zone]);
}
