import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { select, shown, startLiveLayers, untilSent } from '../../../../tests/support/liveLayers';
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
