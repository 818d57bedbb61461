import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { beginSession, listUntested, useBenchSession } from '../runner/benchSession';
import { type ProductionTest, productionTest } from '../runner/productionTest';
import { useTestRun } from '../runner/testRunner';
import { TestPage } from './TestPage';

afterEach(cleanup);

const make = (key: string, row: Partial<ProductionTest>) =>
  productionTest({ titleId: 'production-fan-name', stepIds: [], judge: 'test', run: async () => {}, key, ...row });

const open = async (...tests: ProductionTest[]) => {
  await setPageLanguage(LocaleId.enUS);
  return render(<TestPage tests={tests} sn="SN1" isInOrder runsOn />, { wrapper: PageLanguageProvider });
};
const press = (command: string) =>
  fireEvent.click(document.querySelector(`[data-command=${command}]`) ?? expect.unreachable());
const isRunning = () => useTestRun.getState().isRunning;

test('the question whether a run is to stop ends with that run', async () => {
  let finish = () => {};
  const run = () => new Promise<void>((resolve) => (finish = resolve));
  await open(make('ageing', { confirmsStop: true, run }));
  press('start-test');
  await expect.poll(() => document.querySelector('[data-command=stop-test]')).toBeTruthy();
  press('stop-test');
  expect(screen.queryByRole('dialog')).toBeTruthy();
  await act(async () => finish());
  await expect.poll(isRunning).toBe(false);
  press('start-test');
  await expect.poll(() => document.querySelector('[data-command=stop-test]')).toBeTruthy();
  expect(screen.queryByRole('dialog')).toBeNull();
  await act(async () => finish());
  await expect.poll(isRunning).toBe(false);
});

test('no further test starts by itself once the page is left, also while the last one is put back', async () => {
  const begun: string[] = [];
  let putBack = () => {};
  const first = make('first', {
    run: async ({ atEnd }) => atEnd(() => new Promise<void>((resolve) => (putBack = resolve))),
  });
  const second = make('second', { run: async () => void begun.push('second') });
  const { unmount } = await open(first, second);
  press('start-test');
  await expect.poll(() => useTestRun.getState().isEnding).toBe(true);
  unmount();
  putBack();
  await expect.poll(isRunning).toBe(false);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(begun).toEqual([]);
});

test('no further test starts by itself on a device that has gone meanwhile', async () => {
  const begun: string[] = [];
  let finish = () => {};
  const tests = [
    make('first', { run: () => new Promise<void>((resolve) => (finish = resolve)) }),
    make('second', { run: async () => void begun.push('second') }),
  ];
  await setPageLanguage(LocaleId.enUS);
  const draw = (obstacle?: string) => <TestPage tests={tests} sn="SN1" isInOrder runsOn obstacle={obstacle} />;
  const { rerender } = render(draw(), { wrapper: PageLanguageProvider });
  press('start-test');
  await expect.poll(isRunning).toBe(true);
  rerender(draw('The device is offline.'));
  await act(async () => finish());
  await expect.poll(isRunning).toBe(false);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(begun).toEqual([]);
});

test('a test whose connectors have gone can still be stopped', async () => {
  const [first, second] = [make('first', {}), make('second', { run: ({ wait }) => wait(60_000) })];
  await setPageLanguage(LocaleId.enUS);
  const draw = (tests: ProductionTest[]) => <TestPage tests={tests} sn="SN1" />;
  const { container, rerender } = render(draw([first, second]), { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector('[data-test=second]') ?? expect.unreachable());
  press('start-test');
  await expect.poll(isRunning).toBe(true);
  rerender(draw([first]));
  press('stop-test');
  await expect.poll(isRunning).toBe(false);
});

const choose = (key: string) => fireEvent.click(document.querySelector(`[data-test=${key}]`) ?? expect.unreachable());
const readMarks = () => [...document.querySelectorAll('.test-list .state')].map(({ textContent }) => textContent);
const answer = (label: string) => fireEvent.click(screen.getByRole('button', { name: label }));

/** A run of three tests, of which the second one finds a fault for as long as it is there. */
async function openRun() {
  const bench = { hasFault: false, begun: [] as string[] };
  const row = (key: string) =>
    make(key, {
      async run({ fail }) {
        bench.begun.push(key);
        if (key === 'second' && bench.hasFault) fail('Broken');
      },
    });
  const tests = [row('first'), row('second'), row('third')];
  await setPageLanguage(LocaleId.enUS);
  const draw = (sn: string) => <TestPage tests={tests} sn={sn} isInOrder runsOn />;
  await beginSession('A1');
  const { rerender } = render(draw('A1'), { wrapper: PageLanguageProvider });
  const scan = async (sn: string) => {
    await act(() => beginSession(sn));
    rerender(draw(sn));
  };
  return { bench, scan };
}

test('each device goes through the whole run, whichever test was open last, and so does one that is tested again', async () => {
  const { bench, scan } = await openRun();
  const passAll = ['Pass', 'Pass', 'Pass'];
  press('start-test');
  await expect.poll(readMarks).toEqual(passAll);
  await scan('B2');
  expect(readMarks()).toEqual(['Not Started', 'Not Started', 'Not Started']);
  for (const key of ['third', 'second']) {
    await expect.poll(isRunning).toBe(false);
    choose(key);
    bench.begun = [];
    press('start-test');
    await expect.poll(() => bench.begun).toEqual(['first', 'second', 'third']);
    await expect.poll(readMarks).toEqual(passAll);
  }
});

test('a device is not missing the tests of the one before, which the page still shows while it is being taken', async () => {
  await setPageLanguage(LocaleId.enUS);
  const [common, ofFirst] = [make('common', {}), make('ofFirst', {})];
  await beginSession('A1');
  const { rerender } = render(<TestPage tests={[common, ofFirst]} sn="A1" />, { wrapper: PageLanguageProvider });
  await act(() => beginSession('B2'));
  rerender(<TestPage tests={[common]} sn="B2" />);
  press('start-test');
  await expect.poll(readMarks).toEqual(['Pass']);
  expect(listUntested(useBenchSession.getState().results)).toEqual([]);
});

test('a run with a failure ends with that failure in view, counted before all that has passed', async () => {
  const { bench } = await openRun();
  bench.hasFault = true;
  press('start-test');
  await screen.findByRole('dialog');
  answer('Continue Test');
  await expect.poll(readMarks).toEqual(['Pass', 'Fail', 'Pass']);
  await expect.poll(() => document.querySelector('[data-test=second]')?.getAttribute('aria-current')).toBe('true');
  expect(document.querySelector('.test-view')?.textContent).toContain('Broken');
  expect(document.querySelector('.result-upload')?.textContent).toContain('A1: 1 × Fail · 2 × Pass');
});

test('what the operator has to judge cannot be passed by the second half of a double click', async () => {
  await open(make('look', { judge: 'operator', run: async () => {} }));
  press('start-test');
  press('start-test');
  const readPass = () => document.querySelector<HTMLButtonElement>('[data-command=pass-test]');
  await expect.poll(readPass).toBeTruthy();
  press('pass-test');
  // The button that was pressed stays where it was.
  expect(document.querySelector('.test-buttons button')?.getAttribute('data-command')).toBe('start-test');
  expect([isRunning(), readPass()?.disabled]).toEqual([true, true]);
  await expect.poll(() => readPass()?.disabled).toBe(false);
  press('pass-test');
  await expect.poll(() => useTestRun.getState().outcome).toBe('passed');
});
