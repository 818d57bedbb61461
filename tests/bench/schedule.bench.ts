import { test } from 'vitest';
import { PlanStrategyKind } from '../../web/veskos/foundation/enums/schedule';
import type { SchedulePlan } from '../../web/veskos/foundation/types/schedule';
import { openPage } from '../support/operator';
import { compare } from './measure';

const SN = 'SIM25116A';
const PLANS = 500;
const TURNS = 6;
const FIRST_MONTH = '2030-01-01T00:00:00Z';

const clock = (minutes: number) =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}:00`;

const plans: SchedulePlan[] = Array.from({ length: PLANS }, (_, index) => ({
  id: 10_000 + index,
  sn: SN,
  screenId: 1,
  type: PlanStrategyKind.brightness,
  brightnessStrategy: { adjustMode: 1, startTime: clock(2 * index), endTime: clock(2 * index + 1), brightness: 80 },
  startDate: '2029-01-01',
  repeat: { everyDays: 1 },
}));

test('turning the calendar with 500 repeating plans', async () => {
  const { page, goTo, service } = await openPage('/device', { widthPx: 1920, heightPx: 1080 });
  service.happen(({ getDevice, machine }) => {
    const device = getDevice(SN);
    device.planList = plans;
    device.clockInfo = { offsetMs: Date.parse(FIRST_MONTH) - machine.now(), zone: 'UTC' };
  });
  await goTo('/plan');
  await page.waitForSelector('.plan-calendar .more');

  /** Turns to the next month, and waits until it is shown. */
  const turnOurs = () =>
    page.evaluate(async (turns) => {
      document.querySelector<HTMLElement>('[data-command=today]')?.click();
      const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      await painted();
      const startMs = performance.now();
      for (let turn = 0; turn < turns; turn++) {
        document.querySelector<HTMLElement>('[data-command=next]')?.click();
        await painted();
      }
      return (performance.now() - startMs) / turns;
    }, TURNS);
  /** The browser draws the same days and entries from their text. */
  const turnBare = () =>
    page.evaluate(async (turns) => {
      const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
      const calendar = document.querySelector('.plan-calendar') as HTMLElement;
      const bare = calendar.cloneNode(true) as HTMLElement;
      const { width, height } = calendar.getBoundingClientRect();
      Object.assign(bare.style, { position: 'fixed', inset: '0', width: `${width}px`, height: `${height}px` });
      const days = calendar.innerHTML;
      document.body.append(bare);
      await painted();
      const startMs = performance.now();
      for (let turn = 0; turn < turns; turn++) {
        bare.innerHTML = days;
        await painted();
      }
      const durationMs = (performance.now() - startMs) / turns;
      bare.remove();
      return durationMs;
    }, TURNS);
  await compare(
    'turning to the next month with 500 plans, against the browser drawing the same entries',
    5,
    turnOurs,
    turnBare,
  );
});
