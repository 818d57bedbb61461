import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { MAIN, select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
import { findUnseenChange, regionsOf } from '../../layers/actions/changeBegins';
import { useEditorStore } from '../../layers/layerEditorStore';
import { LayerAttributePanel } from '../../workspace/attributes/LayerAttributePanel';
import { selectByKey } from './selectByKey';

vi.mock('../../foundation/logging/logger');

afterEach(cleanup);

test('what is being typed for a layer goes to that one when a key of the desk selects the next', async () => {
  const { held } = await startLiveLayers();
  select('Keynote');
  const { container } = render(<LayerAttributePanel />);
  const pressKeyOf = (name: string) => act(() => selectByKey(shown(name)));
  const field = container.querySelector<HTMLInputElement>('#layer-x') ?? expect.unreachable();
  const before = shown('Presenter').window;
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '77' } });
  pressKeyOf('Keynote');
  expect(document.activeElement).toBe(field);

  pressKeyOf('Presenter');
  await untilSent();
  expect(useEditorStore.getState().selectedLayerData.map(({ general }) => general.name)).toEqual(['Presenter']);
  expect([held('Keynote')?.window.x, held('Presenter')?.window]).toEqual([77, before]);
});

test('what was typed before a TAKE is no later edit, though a key of the desk has the page leave the field only now', async () => {
  await startLiveLayers();
  select('Keynote');
  const { container } = render(<LayerAttributePanel />);
  // A browser names the event that it is handling.
  const name = (event: Event) => vi.stubGlobal('event', event);
  for (const type of ['keydown', 'focusout']) window.addEventListener(type, name, true);
  onTestFinished(() => {
    for (const type of ['keydown', 'focusout']) window.removeEventListener(type, name, true);
    vi.unstubAllGlobals();
  });
  const field = container.querySelector<HTMLInputElement>('#layer-x') ?? expect.unreachable();
  const hasChangedSince = (atMs: number) => findUnseenChange(regionsOf([MAIN]), atMs) !== undefined;
  const startMs = performance.now();
  act(() => field.focus());
  fireEvent.keyDown(field, { key: '7' });
  fireEvent.change(field, { target: { value: '77' } });
  const takeMs = performance.now();
  act(() => selectByKey(shown('Presenter')));
  await untilSent();
  expect([hasChangedSince(startMs), hasChangedSince(takeMs)]).toEqual([true, false]);
});
