// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { LayerSourceType } from '../../foundation/enums/source';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { KeyColourPicker } from './KeyColourPicker';

afterEach(cleanup);

type OnPick = ComponentProps<typeof KeyColourPicker>['onPick'];

/** Begins a pick, and gives the view to click on. */
function beginPick(onPick: OnPick) {
  setPageLanguage(LocaleId.enUS);
  const size = { width: 1920, height: 1080 };
  const picture = {
    sn: 'A',
    source: { sourceId: 1, sourceType: LayerSourceType.input },
    whole: size,
    area: { x: 0, y: 0, ...size },
  };
  const onEnd = vi.fn();
  render(
    <KeyColourPicker picture={picture} onPick={onPick} onEnd={onEnd} isKeyed onBegin={vi.fn()} onCancel={vi.fn()} />,
    {
      wrapper: PageLanguageProvider,
    },
  );
  fireEvent.click(screen.getByRole('button', { name: 'Pick' }));
  const [view = expect.unreachable()] = screen.getAllByRole('button');
  return { view, onEnd };
}

test('a refused pick goes on until a colour is taken', async () => {
  const { view, onEnd } = beginPick(vi.fn<OnPick>().mockResolvedValueOnce(false).mockResolvedValue(true));
  await act(async () => fireEvent.click(view));
  expect([screen.queryByRole('button', { name: 'Cancel' }) !== null, onEnd.mock.calls.length]).toEqual([true, 0]);
  await act(async () => fireEvent.click(view));
  expect([screen.queryByRole('button', { name: 'Pick' }) !== null, onEnd.mock.calls.length]).toEqual([true, 1]);
});

test('an answer counts no more after another click or a cancel', () => {
  const onPick = vi.fn<OnPick>(() => new Promise(() => {}));
  const { view } = beginPick(onPick);
  const listEnded = () => onPick.mock.calls.map(([, signal]) => signal.aborted);
  fireEvent.click(view);
  fireEvent.click(view);
  expect(listEnded()).toEqual([true, false]);
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }));
  expect(listEnded()).toEqual([true, true]);
});

test('the colour of the last click is taken, also when an earlier one was on its way to the device', async () => {
  const taken: ((isTaken: boolean) => void)[] = [];
  const onPick = vi.fn<OnPick>(() => new Promise((resolve) => taken.push(resolve)));
  const { view, onEnd } = beginPick(onPick);
  fireEvent.click(view);
  fireEvent.click(view);
  await act(async () => taken[0]?.(true));
  expect([onPick.mock.calls[1]?.[1].aborted, onEnd.mock.calls.length]).toEqual([false, 0]);
  await act(async () => taken[1]?.(true));
  expect(onEnd).toHaveBeenCalledOnce();
});

test('a click picks the pixel under the pointer, and at the far edge the last one', () => {
  const onPick = vi.fn<OnPick>(() => new Promise(() => {}));
  const { view } = beginPick(onPick);
  view.getBoundingClientRect = () => new DOMRect(10, 20, 3840, 2160);
  fireEvent.click(view, { clientX: 10 + 3839, clientY: 20 + 2159 });
  fireEvent.click(view, { clientX: 10 + 201, clientY: 20 });
  expect(onPick.mock.calls.map(([point]) => point)).toEqual([
    { x: 1919, y: 1079 },
    { x: 100, y: 0 },
  ]);
});
