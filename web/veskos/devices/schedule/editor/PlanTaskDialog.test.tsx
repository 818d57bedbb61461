// @vitest-environment happy-dom

import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import type { ServiceReply } from '../../../api/client/serviceReply';
import { deletePlan, postPlan, putPlan } from '../../../api/endpoints/schedule';
import { putScreenColorDynamicRange } from '../../../api/endpoints/screenOutput';
import { endTerm } from '../../../api/stores/terms';
import { deviceManager } from '../../../device/core/DeviceManager';
import { BrightnessAdjustMode, PlanStrategyKind, RelayStrategyKind } from '../../../foundation/enums/schedule';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { SchedulePlan } from '../../../foundation/types/schedule';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { getPlanLabel } from '../planRules';
import type { WallSchedule } from '../useWallSchedule';
import { PlanTaskDialog } from './PlanTaskDialog';
import { findDraftFlaw, toDraft, toPlans } from './planDraft';

vi.mock('../../../api/endpoints/schedule');
vi.mock('../../../api/endpoints/screenOutput');
vi.mock('../../../foundation/logging/logger');

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  vi.clearAllMocks();
});

const { lightProbe, specifiedLight } = BrightnessAdjustMode;
const hours = { startTime: '08:00:00', endTime: '10:00:00' };
const base = { id: 1, sn: 'A', screenId: 1, startDate: '2030-01-01' };
const dimmer = (strategy: Partial<SchedulePlan['brightnessStrategy']>): SchedulePlan => ({
  ...base,
  type: PlanStrategyKind.brightness,
  brightnessStrategy: { adjustMode: specifiedLight, brightness: 40, ...hours, ...strategy },
});
const relay: SchedulePlan = {
  ...base,
  type: PlanStrategyKind.replay,
  relayStrategy: {
    multiCardId: 7,
    channelIndex: 2,
    controlMode: RelayStrategyKind.time,
    timeConfigs: [{ enableTime: '08:00:00', disEnableTime: '10:00:00' }],
  },
};

/** A wall without parts and relays, and with a light sensor on another of its devices only. */
const wall = {
  plans: [],
  sensors: [{ sn: 'B', id: 3 }],
  subScreens: [],
  channels: [],
  whole: { key: '', label: 'Wall', sn: 'A', screenId: 1 },
  namePart: () => undefined,
  now: new Date('2030-01-01T09:00:00Z'),
} as unknown as WallSchedule;

/** Has the device keep this plan alone. */
function keepPlan(plan: SchedulePlan): void {
  vi.spyOn(deviceManager, 'reloadSections').mockResolvedValue(true);
  vi.spyOn(deviceManager, 'getDeviceStoreByKey').mockReturnValue([plan]);
}

test.each([
  ['a sub-screen', dimmer({ subScreenId: 9 }), 'The bound sub-screen no longer exists.'],
  ['a relay', relay, 'The relay is invalid.'],
  ['a light sensor', dimmer({ adjustMode: lightProbe, lightSensorId: 3 }), 'The bound light sensor is invalid.'],
])('a plan whose device has lost %s is not saved for something else', async (_, plan, reason) => {
  await setPageLanguage(LocaleId.enUS);
  keepPlan(plan);
  const task = { kind: 'edit', plan, date: plan.startDate } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  expect((await page.findByRole('alert')).textContent).toBe(reason);
});

test('a plan for parts on several devices is offered only the light sensors that all of these have', async () => {
  await setPageLanguage(LocaleId.enUS);
  const subScreens = ['A', 'B'].map((sn) => ({ key: `${sn} 9`, label: sn, sn, screenId: 1, subScreenId: 9 }));
  const sensors = [
    { sn: 'A', id: 1, place: '1 (card 1)' },
    { sn: 'A', id: 3, place: '3 (card 1)' },
    { sn: 'B', id: 3, place: '2 (card 2)' },
  ] as unknown as WallSchedule['sensors'];
  const draft = { ...toDraft(dimmer({ adjustMode: lightProbe })), targets: subScreens.map(({ key }) => key) };
  render(
    <PlanTaskDialog
      task={{ kind: 'create', draft }}
      screen={{} as ScreenRecord}
      wall={{ ...wall, subScreens, sensors }}
      onClose={() => {}}
    />,
    { wrapper: PageLanguageProvider },
  );
  fireEvent.mouseDown(page.getByRole('combobox', { name: 'Light Sensor' }));
  const offered = [...document.querySelectorAll('.ant-select-item-option')].map(({ textContent }) => textContent);
  expect(offered).toEqual([expect.stringContaining('3 (card 1), 2 (card 2)')]);
});

test('a plan for the whole wall clashes with one that a former main device keeps', async () => {
  await setPageLanguage(LocaleId.enUS);
  const plans = [{ ...dimmer({}), sn: 'B', screenId: 4 }];
  const task = { kind: 'create', draft: toDraft(dimmer({})) } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={{ ...wall, plans }} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  expect((await page.findByRole('alert')).textContent).toBe('The strategy already exists. Please check.');
});

test('a new plan clashes with one that another console has just made', async () => {
  await setPageLanguage(LocaleId.enUS);
  keepPlan(dimmer({}));
  const task = { kind: 'create', draft: toDraft(dimmer({ brightness: 70 })) } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  expect((await page.findByRole('alert')).textContent).toBe('The strategy already exists. Please check.');
});

test.each([
  ['of yesterday', '2029-12-31', hours, 'All days of this schedule are over.'],
  [
    'whose hours are over today',
    '2030-01-01',
    { startTime: '07:00:00', endTime: '09:00:00' },
    'All days of this schedule are over.',
  ],
  ['that still lasts today', '2030-01-01', hours, undefined],
])('only a plan that still acts is saved: one %s', async (_, startDate, times, flaw) => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(postPlan).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply);
  // This one is over too, so it clashes with nothing any more.
  const plans = [{ ...dimmer({}), id: 5, startDate: '2029-12-30', repeat: { everyDays: 1, endDate: '2029-12-31' } }];
  const draft = toDraft({
    ...dimmer(times),
    startDate,
    ...(flaw ? {} : { startDate: '2029-12-30', repeat: { everyDays: 1 } }),
  });
  const onClose = vi.fn();
  render(
    <PlanTaskDialog
      task={{ kind: 'create', draft }}
      screen={{} as ScreenRecord}
      wall={{ ...wall, plans }}
      onClose={onClose}
    />,
    { wrapper: PageLanguageProvider },
  );
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  if (flaw) expect((await page.findByRole('alert')).textContent).toBe(flaw);
  else await expect.poll(() => onClose.mock.calls.length).toBe(1);
});

test('a time and a date that are typed in short are saved, though Save is clicked at once', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(postPlan).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply);
  const task = { kind: 'create', draft: toDraft(dimmer({})) } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  const fields = [
    [page.getByPlaceholderText('End Time'), '22:00'],
    [page.getByDisplayValue('2030-01-01'), '2030/2/1'],
  ] as const;
  for (const [field, typed] of fields) {
    act(() => field.focus());
    fireEvent.change(field, { target: { value: typed } });
    act(() => field.blur());
  }
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  await expect
    .poll(() => vi.mocked(postPlan).mock.lastCall?.[0][0])
    .toMatchObject({
      startDate: '2030-02-01',
      brightnessStrategy: { startTime: '08:00:00', endTime: '22:00:00' },
    });
});

test('a plan is not saved with the old time or date in place of a text that is none', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(postPlan).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply);
  const task = { kind: 'create', draft: toDraft(dimmer({})) } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  async function findFlawOf(field: HTMLElement, typed: string) {
    act(() => field.focus());
    fireEvent.change(field, { target: { value: typed } });
    act(() => field.blur());
    fireEvent.click(page.getByRole('button', { name: /Save/ }));
    return (await page.findByRole('alert')).textContent;
  }
  const [end, date] = [page.getByPlaceholderText('End Time'), page.getByDisplayValue('2030-01-01')];
  expect(await findFlawOf(end, '25:00')).toContain('Time');
  fireEvent.change(end, { target: { value: '22:00:00' } });
  expect(await findFlawOf(date, '2030-02-30')).toContain('Creation Date');
  expect(vi.mocked(postPlan).mock.calls).toHaveLength(0);
});

test('a plan whose answer is lost is read back, and HDR ends only once it is taken, on the whole wall by one request', async () => {
  await setPageLanguage(LocaleId.enUS);
  const reload = vi.spyOn(deviceManager, 'reloadSections').mockResolvedValue(true);
  const failure = { code: -1, message: '', data: '', isUnanswered: true } as const;
  vi.mocked(putScreenColorDynamicRange).mockImplementation(async (_body, device) =>
    device.sn === 'A' ? ({ code: 0, message: '', data: undefined } as ServiceReply) : failure,
  );
  vi.mocked(postPlan).mockResolvedValue(failure);
  const deviceList = ['A', 'B'].map((sn) => ({ sn, screenInfo: { screenId: 1 } }));
  const screen = { guid: 'wall', sn: 'A', screenId: 1, deviceList } as unknown as ScreenRecord;
  const task = { kind: 'create', draft: toDraft(dimmer({})) } as const;
  render(<PlanTaskDialog task={task} screen={screen} wall={{ ...wall, isHdr: true }} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('radio', { name: 'Turn on after disabling HDR' }));
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  await page.findByRole('alert');
  expect(postPlan).toHaveBeenCalledOnce();
  // The plans are read before the request and after it.
  expect(reload.mock.calls.map(([sn]) => sn)).toEqual(['A', 'A']);
  expect(putScreenColorDynamicRange).not.toHaveBeenCalled();

  vi.mocked(postPlan).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply);
  fireEvent.click(page.getByRole('button', { name: /Save/ }));
  // It first looks for the plan until the service can make it no more.
  await expect
    .poll(() => vi.mocked(putScreenColorDynamicRange).mock.calls.map(([, device]) => device.sn), { timeout: 20_000 })
    .toEqual(['A']);
});

test('a plan is saved though another device ends meanwhile', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.mocked(postPlan).mockImplementation(async () => {
    endTerm('another');
    return { code: 0, message: '', data: undefined } as ServiceReply;
  });
  const onClose = vi.fn();
  const task = { kind: 'create', draft: toDraft(dimmer({ brightness: 55 })) } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
});

/** Opens the dialog on a plan whose saves the service does not answer. Gives what closes the dialog. */
function openUnanswered(plan: SchedulePlan) {
  keepPlan(plan);
  const failure = { code: -1, message: '', data: '', isUnanswered: true } as const;
  vi.mocked(putPlan).mockResolvedValue(failure);
  const onClose = vi.fn();
  const task = { kind: 'edit', plan, date: plan.startDate } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  return onClose;
}

test('a save that a slow service makes after its answer was given up is taken for done at the next press', async () => {
  await setPageLanguage(LocaleId.enUS);
  const plan = dimmer({});
  const onClose = openUnanswered(plan);
  const brightness = page.getByRole('spinbutton', { name: 'Brightness' });
  fireEvent.change(brightness, { target: { value: '70' } });
  fireEvent.blur(brightness);
  fireEvent.click(page.getByRole('button', { name: 'Save' }));
  await page.findByRole('alert');
  const [made] = vi.mocked(putPlan).mock.lastCall?.[0] ?? [];
  keepPlan(made as SchedulePlan);
  fireEvent.click(page.getByRole('button', { name: /Save/ }));
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect([made?.brightnessStrategy?.brightness, vi.mocked(putPlan).mock.calls.length]).toEqual([70, 1]);
});

test('an edit that only takes something from a plan does not count as made while the device has the old plan', async () => {
  await setPageLanguage(LocaleId.enUS);
  const plan = { ...dimmer({}), repeat: { everyDays: 1, endDate: base.startDate } };
  const onClose = openUnanswered(plan);
  fireEvent.click(page.getByRole('button', { name: 'OK' }));
  fireEvent.click(await page.findByRole('button', { name: 'Save' }));
  await page.findByRole('alert');
  expect([vi.mocked(putPlan).mock.lastCall?.[0][0]?.repeat, onClose.mock.calls]).toEqual([undefined, []]);
});

test('a repeated plan of which only its first day is left can be edited', async () => {
  const plan = { ...dimmer({}), repeat: { everyDays: 1, endDate: base.startDate } };
  expect(await findDraftFlaw(toDraft(plan))).toBeUndefined();
});

test('a relay stays on through times that overlap or meet, and is not switched off at the end of the first', () => {
  const times = [
    ['14:00:00', '15:00:00'],
    ['08:00:00', '12:00:00'],
    ['09:00:00', '10:00:00'],
    ['12:00:00', '13:00:00'],
  ] as const;
  const [plan] = toPlans({ ...toDraft(relay), times }, [{ ...wall.whole, multiCardId: 7, channelIndex: 2 }]);
  expect(plan?.relayStrategy?.timeConfigs).toEqual([
    { enableTime: '08:00:00', disEnableTime: '13:00:00' },
    { enableTime: '14:00:00', disEnableTime: '15:00:00' },
  ]);
});

test('a plan that would act on no day is not saved', async () => {
  // The plan lasts from a Tuesday to a Saturday.
  const onMondays = { ...dimmer({}), repeat: { weekdays: [1], endDate: '2030-01-05' } };
  expect(await findDraftFlaw(toDraft(onMondays))).toBe('Please select the repeat days.');
  const onFridays = { ...onMondays, repeat: { ...onMondays.repeat, weekdays: [5] } };
  expect(await findDraftFlaw(toDraft(onFridays))).toBeUndefined();
});

test.each([
  ['edit', undefined, { exceptDates: ['2030-01-05'] }, { exceptDates: ['2030-01-05', '2030-01-08'] }],
  ['delete', undefined, { exceptDates: ['2030-01-05'] }, { exceptDates: ['2030-01-05', '2030-01-08'] }],
  ['edit', 'All Schedules', { endDate: '2030-01-05' }, { endDate: '2030-01-05' }],
  ['delete', 'This and Following Schedules', { endDate: '2030-01-05' }, { endDate: '2030-01-05' }],
] as const)('days that another console has taken from a plan stay free, case %#', async (kind, scope, taken, left) => {
  await setPageLanguage(LocaleId.enUS);
  const plan = { ...dimmer({}), repeat: { everyDays: 1 } };
  const now = { ...plan, repeat: { ...plan.repeat, ...taken } };
  vi.spyOn(deviceManager, 'reloadSections').mockImplementation(async () => {
    vi.spyOn(deviceManager, 'getDeviceStoreByKey').mockReturnValue([now]);
    return true;
  });
  vi.mocked(putPlan).mockResolvedValue({ code: 0, message: '', data: undefined } as ServiceReply);
  const onClose = vi.fn();
  const task = { kind, plan, date: '2030-01-08' } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  if (scope) fireEvent.click(page.getByRole('radio', { name: scope }));
  fireEvent.click(page.getByRole('button', { name: 'OK' }));
  if (kind === 'edit') fireEvent.click(await page.findByRole('button', { name: 'Save' }));
  await expect.poll(() => onClose).toHaveBeenCalled();
  expect(vi.mocked(putPlan).mock.lastCall?.[0][0]?.repeat).toEqual({ everyDays: 1, ...left });
});

test.each([
  ['edit', 'Save'],
  ['delete', 'OK'],
] as const)('a plan that has got the id of a deleted one is left alone by the task "%s"', async (kind, end) => {
  await setPageLanguage(LocaleId.enUS);
  const plan = dimmer({});
  keepPlan(dimmer({ brightness: 90 }));
  const task = { kind, plan, date: plan.startDate } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: end }));
  expect((await page.findByRole('alert')).textContent).toBe('This schedule has been deleted or replaced.');
  expect([putPlan, deletePlan].map((send) => vi.mocked(send).mock.calls)).toEqual([[], []]);
});

test('a plan that another console has deleted meanwhile counts as deleted', async () => {
  await setPageLanguage(LocaleId.enUS);
  vi.spyOn(deviceManager, 'reloadSections').mockResolvedValue(true);
  vi.spyOn(deviceManager, 'getDeviceStoreByKey').mockReturnValue([]);
  const [plan, onClose] = [dimmer({}), vi.fn()];
  const task = { kind: 'delete', plan, date: plan.startDate } as const;
  render(<PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={onClose} />, {
    wrapper: PageLanguageProvider,
  });
  fireEvent.click(page.getByRole('button', { name: 'OK' }));
  await expect.poll(() => onClose.mock.calls.length).toBe(1);
  expect(deletePlan).not.toHaveBeenCalled();
});

test('a day that is taken from a plan before the answer for another day leaves that free as well', async () => {
  await setPageLanguage(LocaleId.enUS);
  const plan = { ...dimmer({}), repeat: { everyDays: 1 } };
  let kept: SchedulePlan = plan;
  vi.spyOn(deviceManager, 'reloadSections').mockResolvedValue(true);
  vi.spyOn(deviceManager, 'getDeviceStoreByKey').mockImplementation(() => [kept]);
  const answers: (() => void)[] = [];
  vi.mocked(putPlan).mockImplementation(
    ([changed]) =>
      new Promise((resolve) => {
        answers.push(() => {
          kept = changed as SchedulePlan;
          resolve({ code: 0, message: '', data: undefined } as ServiceReply);
        });
      }),
  );
  for (const date of ['2030-01-05', '2030-01-08']) {
    const task = { kind: 'delete', plan, date } as const;
    const { unmount } = render(
      <PlanTaskDialog task={task} screen={{} as ScreenRecord} wall={wall} onClose={() => {}} />,
      { wrapper: PageLanguageProvider },
    );
    expect(page.getByText(getPlanLabel(plan))).toBeDefined();
    fireEvent.click(page.getByRole('button', { name: 'OK' }));
    unmount();
  }
  for (const at of [0, 1]) {
    await expect.poll(() => answers.length).toBeGreaterThan(at);
    answers[at]?.();
  }
  await expect.poll(() => kept.repeat?.exceptDates).toEqual(['2030-01-05', '2030-01-08']);
});
