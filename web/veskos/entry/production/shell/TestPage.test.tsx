import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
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
